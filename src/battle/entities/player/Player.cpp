/*
 * Builds up, resets and takes down a chef, and runs his step. Reset stores the slot and the
 * member, creates the body with its callbacks and the AI, and ends by asking for the Birth state;
 * Update then takes the input through movement, the work check and the state machine, in that
 * order. Release lets go of a pushed station before the base class is released, and Clear blanks
 * mChef, the movement queue and the states. Several getters fall back to defaults while a part is
 * missing.
 */
#include "battle/entities/player/Player.h"

#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/PlayerFactory.h"
#include "battle/entities/player/PlayerStateMachine.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/map/bodies/PhysicsCroushedData.h"
#include "battle/map/bodies/PhysicsGroundData.h"
#include "battle/map/movers/MoveComponent.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/properties/PlayerData.h"
#include "battle/properties/PropertyDataFactory.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include <fmt/core.h>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

constexpr FP BodyHeight = FP::Ratio(15, 10);
constexpr FP BodyRadius = FP::Ratio(4, 10);
constexpr FP BodyMass = 1;
constexpr FP BodyMaxSpeed = 15;
constexpr FPVector BodyCenter{0, FP::FP0_7, 0};
constexpr FP CrushedDeathRadius = BodyRadius - FP::EN1;

constexpr int FloatAnimator = 3;
constexpr int IntAnimator = 4;

float CameraYaw(const RES::PB_MapCamera& camera, Team team)
{
    switch (team)
    {
    case Team::TeamB:
        return camera.teamb_roty();
    case Team::TeamC:
        return camera.teamc_roty();
    case Team::TeamD:
        return camera.teamd_roty();
    default:
        return camera.teama_roty();
    }
}

} // namespace

Player::Player(ContainerType type)
    : Character(type), mHighlight(*this), mStateMachine(std::make_unique<PlayerStateMachine>(*this))
{
    SetInteractiveAuthority(InteractiveAuthority::All);
}

// Defined here because the header only declares PlayerStateMachine, and unique_ptr needs the whole
// type to delete it.
Player::~Player() = default;

void Player::Reset(const PB_MapPlayer* pbPlayer, RoomPlayer* roomPlayer)
{
    EvolutionManager::LogTrack(TraceId::PlayerReset);
    // Both are stored first because later steps read them: CreateBody takes the position from the
    // slot. GetInitY in turn needs the team that the inner Reset is given.
    mChef.slot = pbPlayer;
    mChef.member = roomPlayer;
    Reset(roomPlayer->GetTeam());
    mHighlight.options = HighlightOptions::FromTables();
    mPotentialIds = roomPlayer->PotentialIds;

    CreateBody();
    SetNavigateComponent(std::make_shared<NavigateComponent>(this));
    SetAngle(GetInitY());
    StartMonitors();

    SetAIComponent(std::make_shared<PlayerAiComponent>(this));
    AIComponent()->Init();
    // Comes last, so that the body, the monitors and the AI are there when the first state is
    // asked for.
    Transition2State(PlayerStateType::Birth);
}

void Player::ResetPropertyData()
{
    SetData(PropertyDataFactory::Get(PropGroup::PlayerProp, GetTeam(), this));
}

void Player::CreateBody()
{
    const auto body = std::make_shared<PhysicsCharacterComponent>(GetGuid());
    SetPhysicsComponent(body);
    // The callbacks hold the bare this, so the body must not report anything once the chef is
    // gone.
    body->SetCollisionEnter([this](int guid) { OnCollisionEnterCallback(guid); });
    body->SetCollisionStay([this](int guid, FPVector point, FPVector normal)
                           { OnCollisionStayCallback(guid, point, normal); });
    body->SetCollisionExit([this](int guid) { OnCollisionExitCallback(guid); });
    body->SetPositionUpdatedCallback([this](FPVector position, FP angle)
                                     { OnPositionUpdateCallBack(position, angle); });
    body->IsNeedLateUpdate = true;

    body->Initialize(MapRecords::Position(mChef.slot->pos()), BodyHeight, BodyRadius, BodyMass, BodyCenter);
    body->SetMaxSpeed(BodyMaxSpeed);
    body->AddPhysicsData(std::make_unique<PhysicsGroundData>());
    body->AddPhysicsData(std::make_unique<PhysicsCroushedData>(CrushedDeathRadius));
    body->SetOnDeath([this](DeathTriggerType type) { OnDeath(type); });
}

void Player::RoundReset()
{
    Station::SendHomeFrom(*this);
    ClearContent();
    DispatchEvent(EventToView::EVT_BATTLE_ROUND_RESET, GetGuid());
    AIComponent()->OnRoundReset();
    Data()->RemoveAllState();
    SetPosition(RebornPosition());
    GetPhysicsComponent()->ClearData();
    GetPhysicsComponent()->AwaitGround();
    EvolutionManager::LogTrack(TraceId::PlayerRoundReset);
    mStateMachine->Reset();
    OnStopPush(); // the push state may have been refused
    ExitState(PlayerStateType::Run);
}

void Player::Rebuild()
{
    DispatchEvent(EventToView::EVT_PLAYER_NEW, GetGuid(), GetTeam(), PlayerId());
}

void Player::Rebuild2()
{
    ForcePlace();
    DispatchEvent(EventToView::EVT_SYNC_SCALE, GetGuid(), mChef.scale);
    Character::Rebuild2();
    mStateMachine->EnterCurrentState();
}

void Player::AfterInit()
{
    // The key names a mover, so the movers must exist by now. A missing one is only logged, and
    // RebornPosition then gives the zero vector.
    const std::string& key = mChef.slot->bindpointkey();
    if (!key.empty() && !RebornCarrier())
        Debugger::LogError("Chef {0} returns to the kitchen's corner: no mover has the key '{1}'", mChef.slot->key(),
                           key);
}

void Player::Update(FP deltaTime)
{
    Character::Update(deltaTime);
    if (!IsAlive())
        return;
    // Called even while one of the two flags below stops the chef, but not for a dead one.
    UpdateAxisMove();

    if (mChef.stopPlayerUpdate)
        return EvolutionManager::LogTrack(TraceId::PlayerSkipStopped, GetGuid());
    if (mChef.roundWin)
        return EvolutionManager::LogTrack(TraceId::PlayerSkipRoundWin, GetGuid());
    // Movement and the work check come first, so the states are updated after a chef who has
    // turned away has stopped his work.
    CheckPlayerMove();
    CheckWorkStation();
    mStateMachine->Update(deltaTime);
}

void Player::Release()
{
    EvolutionManager::LogTrack(TraceId::PlayerRelease);

    // The weld must go before either body does.
    OnStopPush();
    Character::Release();
    PlayerFactory::Put(this);
}

void Player::Clear()
{
    EvolutionManager::LogTrack(TraceId::PlayerClear);
    // This drops the pointers to stations without telling them, so a push has to be ended before,
    // as Release does. The state machine is destroyed afterwards and finds no slot, member or
    // station here.
    mChef = {};
    mMoves.Clear();
    mStateMachine->Destroy();
    mPotentialIds.clear();
    Character::Clear();
}

std::string Player::ToString() const
{
    // The names are indexed by the value of Team and must keep its order; a value outside the
    // five, a negative one too, prints a question mark.
    constexpr std::array<std::string_view, 5> teams = {"NoTeam", "TeamA", "TeamB", "TeamC", "TeamD"};
    const auto team = static_cast<size_t>(GetTeam());
    return fmt::format("PlayerController:{0}, Team:{1}", GetGuid(), team < teams.size() ? teams[team] : "?");
}

uint64_t Player::PlayerId() const
{
    return mChef.member ? mChef.member->playerId : 0;
}

PlayerData* Player::GetPlayerData() const
{
    // The cast is not checked; it relies on ResetPropertyData, which sets data of the group
    // PlayerProp.
    return static_cast<PlayerData*>(Data());
}

PlayerAiComponent* Player::GetPlayerAiComponent() const
{
    return AIComponent() ? AIComponent()->AsPlayerAi() : nullptr;
}

PhysicsCharacterComponent* Player::GetPhysicsCharacterComponent() const
{
    return static_cast<PhysicsCharacterComponent*>(GetPhysicsComponent());
}

FPVector Player::RebornPosition() const
{
    if (!mChef.slot)
        return {};
    if (mChef.slot->bindpointkey().empty())
        return MapRecords::Position(mChef.slot->pos());
    const AbstractMoveable* const carrier = RebornCarrier();
    // Read anew on each call, so the place follows a carrier that moves.
    return carrier ? carrier->Position() : FPVector::Zero;
}

const AbstractMoveable* Player::RebornCarrier() const
{
    if (!mChef.slot || mChef.slot->bindpointkey().empty())
        return nullptr;
    const auto& movers = MoveComponentManager::Instance()->AllMoveComponentDict();
    MoveComponent* const* const mover = movers.Find(mChef.slot->bindpointkey());
    return mover ? (*mover)->BindMoveable() : nullptr;
}

FP Player::GetInitY() const
{
    const auto* camera = DataManager::Instance()->Get<RES::PB_MapCamera>(GameRoom::Instance()->StageId);
    const float yaw = camera ? CameraYaw(*camera, GetTeam()) : 0.0F;
    // Half a turn from the camera's own direction makes the chef look towards it: a yaw of 0 gives
    // 180. A yaw of 270 gives 450, which is not brought below 360 here.
    return FP::FromFloat(yaw + 180.0F);
}

FP Player::Radius() const
{
    const PhysicsCharacterComponent* const body = GetPhysicsCharacterComponent();
    // Until CreateBody has run, the answer is the radius that it will use.
    return body ? body->Radius() : BodyRadius;
}

FP Player::Height() const
{
    const PhysicsCharacterComponent* const body = GetPhysicsCharacterComponent();
    return body ? body->Height() : BodyHeight;
}

int Player::PhysicsGroup() const
{
    return GetPhysicsComponent() ? static_cast<int>(GetPhysicsComponent()->LayerGroup()) : 0;
}

void Player::SetPhysicsGroup(int group)
{
    if (PhysicsComponent* const body = GetPhysicsComponent())
        body->SetLayerGroup(static_cast<EnumGroup>(group));
}

std::span<const int> Player::GetContactGroundIDs() const
{
    const std::vector<int>* const grounds =
        GetPhysicsComponent() ? GetPhysicsComponent()->GetContactGroundIDs() : nullptr;
    // The span points into the body's own list, so it is valid only as long as that list is
    // unchanged.
    return grounds ? std::span<const int>(*grounds) : std::span<const int>();
}

void Player::SetScale(FPVector scale)
{
    // Kept so that Rebuild2 can send it to the view again.
    mChef.scale = scale;
    DispatchEvent(EventToView::EVT_SYNC_SCALE, GetGuid(), scale);
}

void Player::AdjustModelScale(float value)
{
    SetScale(FPVector(FP::FromFloat(value)));
}

void Player::ShowPlayerPing(int playerGuid, int stationGuid)
{
    DispatchEvent(EventToView::EVT_SHOW_PING_EFFECT, playerGuid, stationGuid);
}

void Player::PlayAnimator(std::string_view name, int animatorType, int arg)
{
    // Type 3 goes on to the float form, which sends it, and type 4 goes from there to this form,
    // which sends it. As neither type is passed back, the two forms cannot call each other
    // endlessly.
    if (animatorType == FloatAnimator)
        PlayAnimator(name, animatorType, static_cast<float>(arg));
    else
        DispatchEvent(EventToView::EVT_PLAYER_PLAY_ANIMATION_INT, GetGuid(), name, animatorType, arg);
}

void Player::PlayAnimator(std::string_view name, int animatorType, float arg)
{
    if (animatorType != IntAnimator)
    {
        DispatchEvent(EventToView::EVT_PLAYER_PLAY_ANIMATION_FLOAT, GetGuid(), name, animatorType, arg);
        return;
    }
    // The int is traced. Through FP, a float out of range becomes the same one on every processor.
    PlayAnimator(name, animatorType, FP::FromFloat(std::trunc(arg)).AsInt());
}

} // namespace brigade
