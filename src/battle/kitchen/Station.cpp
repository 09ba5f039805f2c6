/*
 * Carries the part of a kitchen station's life that its kinds share: taking on a map record,
 * getting a physics box, stepping the work loop, going home between rounds and being released.
 * Reset fills mRecord and mLife, and the later calls read both, so it has to come first. Update
 * drives the chain CheckCanWork, CalcWorkSpeed, ExecuteWorkValue and WorkDone, virtual hooks by
 * which a derived station brings in its own work. Workers and their times lie in two parallel
 * vectors that must change together. The remaining methods decide what may be put here and then
 * hand over to AbstractContainer.
 */
#include "battle/kitchen/Station.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/StationFactory.h"
#include "battle/kitchen/StationUtensilData.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/MapRecords.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsCroushedData.h"
#include "battle/map/bodies/PhysicsGroundData.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/bodies/PhysicsPushBoxComponent.h"
#include "battle/map/bodies/PhysicsTakeBoxComponent.h"
#include "battle/map/movers/MoveComponent.h"
#include "battle/properties/PropertyData.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/IdList.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include <algorithm>
#include <charconv>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

// The tables list kinds as plain integers, hence the cast. An empty list accepts nothing.
template <class Kinds>
bool ListsKind(const Kinds& kinds, ContainerType type)
{
    return std::find(kinds.begin(), kinds.end(), static_cast<int>(type)) != kinds.end();
}

// A current value of 150 over an unbuffed 100 gives 1.5. An unbuffed 0 gives 1, which reads as no
// buff and avoids a division by zero.
FP BuffRatio(FP current, FP unbuffed)
{
    return unbuffed == 0 ? FP::One : current / unbuffed;
}

} // namespace

// The record is allocated once and lives as long as the station, so the getters that read it work
// even before the first Reset.
Station::Station(ContainerType type, InteractiveAuthority authority)
    : AbstractContainer(type), mRecord(std::make_unique<MapRecord>())
{
    SetInteractiveAuthority(authority);
}

Station::~Station() = default;

void Station::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::StationReset, resId);
    *mRecord = record;
    // Points at the station's own copy, so the caller's record need not outlive this call.
    mLife.record = mRecord.get();
    mLife.resId = resId;
    mLife.handle = static_cast<PlayerHandle>(record.playerhandle());
    mLife.row = StationUtensilData::GetStation(GetContainerType());
    mLife.kitchenRow = DataManager::Instance()->Get<RES::PB_StationKitchen>(static_cast<int>(GetContainerType()));
    // Rules() reads kitchenRow, so this has to follow the table lookup; before it, the default row
    // would answer.
    mLife.virtualType = static_cast<ContainerType>(Rules().virtual_container_type());

    AbstractContainer::Reset(static_cast<Team>(record.team()));
    SetWorking(Rules().working());
    CreateBox();
    mLife.attachPoint = MapRecords::Position(record.attachpoint());
    // Turns the local offset into a world point with the station's present position and angle, so
    // a later move leaves it stale until it is set again.
    mLife.attachPointPos = PhysicsHelper::TransformPoint(Position(), Angle(), mLife.attachPoint);
}

// The player handle picks the class of box: Push and Take get their own and count as movable, and
// the rest get the plain kinematic one. Reset must have set the handle and the record before.
void Station::CreateBox()
{
    std::shared_ptr<PhysicsBoxComponent> box;
    if (mLife.handle == PlayerHandle::Push)
        box = std::make_shared<PhysicsPushBoxComponent>(GetGuid());
    else if (mLife.handle == PlayerHandle::Take)
        box = std::make_shared<PhysicsTakeBoxComponent>(GetGuid());
    else
        box = std::make_shared<PhysicsBoxComponent>(GetGuid());
    const bool movable = mLife.handle == PlayerHandle::Push || mLife.handle == PlayerHandle::Take;

    // A plain pointer for quick access; it does not keep the box alive, the shared pointer handed
    // to SetPhysicsComponent does.
    mLife.box = box.get();
    // Has to precede Initialize, which is given IsWalkAble().
    SetIsWalkAble(mLife.handle == PlayerHandle::Take);
    SetPhysicsComponent(box);
    box->SetPositionUpdatedCallback([this](FPVector position, FP angle) { OnPositionUpdateCallBack(position, angle); });
    box->Initialize(mRecord->pos(), mRecord->dtm(), movable ? EnumGroup::MoveStation : EnumGroup::Kinematic, true,
                    IsWalkAble());
    // A fixed station gets no ground data, no crush data and no death callback, so OnDeath is not
    // reached through its box.
    if (!movable)
        return;

    box->AddPhysicsData(std::make_unique<PhysicsGroundData>());
    // The crush width is 0.4 less than the box's: a box 1 wide gives 0.6.
    box->AddPhysicsData(std::make_unique<PhysicsCroushedData>(box->Size().X - FP::Ratio(4, 10)));
    box->SetOnDeath([this](DeathTriggerType type) { OnDeath(type); });
}

void Station::ResetPropertyData()
{
    SetData(PropertyDataFactory::Get(PropGroup::StationProp, GetTeam(), this));
}

void Station::Rebuild()
{
    // A non-zero resource id tells the view what to build; a station of the map is named by its
    // path index instead.
    if (mLife.resId != 0)
    {
        DispatchEvent(EventToView::EVT_STATION_CUSTOM_NEW, GetGuid(), GetTeam(), GetStationType(), mLife.resId);
        return;
    }
    DispatchEvent(EventToView::EVT_STATION_NEW, GetGuid(), GetTeam(), GetStationType(), IdList(mRecord->pathindex()));
}

void Station::Rebuild2()
{
    SyncPositionRotation();
    // Just the inactive state is sent; for an active box the view hears nothing here.
    if (mLife.box && !mLife.box->GetActive())
        DispatchEvent(EventToView::EVT_SYNC_PHYSICS_ACTIVE, GetGuid(), false);
    AbstractContainer::Rebuild2();
}

void Station::Update(FP deltaTime)
{
    AbstractContainer::Update(deltaTime);
    if (CheckCanWork())
    {
        const FP speed = CalcWorkSpeed(deltaTime);
        // The speed is tested first, so a step without progress never reaches ExecuteWorkValue and
        // cannot finish the work.
        if (speed > 0 && ExecuteWorkValue(speed))
            WorkDone();
    }
    // Runs in each step in which a pushable station is not welded to a chef, not just once after
    // he lets go.
    if (mLife.handle == PlayerHandle::Push && !mLife.joint)
        SettleAfterPush();
}

// Contents are sent home before ClearContent, because afterwards there would be nothing left to
// find them by. A station that cannot be moved is done once it is empty.
void Station::RoundReset()
{
    // What lies in a bin is thrown away.
    if (GetContainerType() != ContainerType::Bin)
        SendHomeFrom(*this);
    ClearContent();
    if (!EnableMoved())
        return;

    SetPosition(Home());
    // A carrier's turn is added to the map's angle: 90 on the map and a carrier turned by 90 give
    // 180.
    SetAngle(MapRecords::Angle(mRecord->pos()) + (mLife.carrier ? mLife.carrier->Turned() : 0));
    SettleAtHome();
    if (MoveComponent* const mover = GetMoveComponent())
        mover->RoundReset();
}

// Computed afresh on each call, since a carrier may have moved since the last one.
FPVector Station::Home() const
{
    const FPVector place = MapRecords::Position(mRecord->pos());
    return mLife.carrier ? mLife.carrier->Carried(place) : place;
}

void Station::JoinRunningBattle()
{
    // Remembered so that Release takes out of the grid just those boxes that were put in here. The
    // box must exist, so Reset comes first.
    mLife.joinedRunningBattle = true;
    LatticeManager::Instance()->UpdatePhyComGrid(*mLife.box);
}

void Station::Release()
{
    // Makes a second call harmless: a station that is no longer alive is not taken apart or handed
    // to the factory again.
    if (!IsAlive())
        return;

    EvolutionManager::LogTrack(TraceId::StationRelease);
    EndPushForGood();
    // WorkStop may take the chef out of the list, which is why the visit goes backwards.
    ForEachWorkerLastFirst([](Player* player) { player->WorkStop(); });
    // Done before the base class releases, as mLife.box does not own the box it points to.
    if (mLife.joinedRunningBattle)
        LatticeManager::Instance()->PhyComRemoveFromGrid(*mLife.box);
    AbstractContainer::Release();
    StationFactory::Put(this);
}

void Station::Clear()
{
    EvolutionManager::LogTrack(TraceId::StationClear);
    // Drops the weld, the carrier and the table rows in one go. PbMapStation() turns null, but
    // mRecord keeps its old contents until the next Reset.
    mLife = {};
    mRestrictHandler.clear();
    ClearWorkers();
    AbstractContainer::Clear();
}

const std::string& Station::GetStationId() const
{
    return mRecord->stationid();
}

// The whole id has to be a number: "12" gives 12, while "12a" stops short of the end and gives
// nothing. So do an empty id and one too large for an int.
std::optional<int> Station::StationNumber() const
{
    const std::string& id = GetStationId();
    int number = 0;
    const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
    return error == std::errc() && end == id.data() + id.size() ? std::optional(number) : std::nullopt;
}

const std::string& Station::Key() const
{
    return mRecord->key();
}

int Station::ElementId() const
{
    return mRecord->elementid();
}

void Station::SetIsMoveStation(bool isMoveStation)
{
    // Changes just the station's copy. Reset overwrites the whole record, so this must be called
    // after it.
    mRecord->set_ismovestation(isMoveStation);
}

// Never null: without a table row the default message stands in, whose lists are empty, so that
// such a station accepts no utensil.
const RES::PB_StationKitchen& Station::Rules() const
{
    return mLife.kitchenRow ? *mLife.kitchenRow : RES::PB_StationKitchen::default_instance();
}

bool Station::TryBeginWork(Player* /*player*/, bool /*valid*/)
{
    return false;
}

void Station::StopWork(Player* player)
{
    const auto found = std::ranges::find(mWorkingPlayers, player);
    if (found == mWorkingPlayers.end())
        return;
    // The time goes first, because its index is worked out from the iterator that the next erase
    // invalidates.
    mWorkingTimes.erase(mWorkingTimes.begin() + (found - mWorkingPlayers.begin()));
    mWorkingPlayers.erase(found);
}

bool Station::HasWorkingPlayer(const Player* player) const
{
    return std::ranges::find(mWorkingPlayers, player) != mWorkingPlayers.end();
}

FP Station::CalcWorkSpeed(FP /*deltaTime*/)
{
    return 0;
}

// The base version finishes at the first step with a positive speed; work that takes longer must
// be summed up in an override.
bool Station::ExecuteWorkValue(FP speed)
{
    EvolutionManager::LogTrack(TraceId::StationExecuteWork, speed);
    return true;
}

void Station::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::StationWorkDone);
    // The event carries the team of the last worker in the list, or the station's own if nobody
    // was working.
    Team team = GetTeam();
    for (size_t i = 0; i < mWorkingPlayers.size(); ++i)
    {
        team = mWorkingPlayers[i]->GetTeam();
        mWorkingPlayers[i]->WorkEnd();
    }
    ClearWorkers();
    DispatchEvent(EventToView::EVT_STATION_WORK_DONE, GetGuid(), team);
}

void Station::AddWorker(Player* player)
{
    // He may have been pushed here from where he was working.
    player->WorkStop();
    mWorkingPlayers.push_back(player);
    // Pushed together with the chef, so that both vectors give him the same index.
    mWorkingTimes.push_back(0);
}

void Station::ClearWorkers()
{
    mWorkingPlayers.clear();
    mWorkingTimes.clear();
}

void Station::EndWorkStates(PlayerStateType state)
{
    ForEachWorkerLastFirst([&](Player* player) { player->StopWorkState(state, PlayerStateData::EndWork); });
}

// Counts the chef's time up to his chop period. The speed event goes out on each call, even for a
// chef who is not among the workers and therefore gets no chop.
std::optional<FP> Station::Chop(Player* player)
{
    const FP period = player->Data()->GetPropertyValue(CPropType::PlayerChopTimePeriod) * 1000;
    DispatchEvent(EventToView::EVT_SYNC_SPEED, player->GetGuid(), GetGuid(), period);

    const auto found = std::ranges::find(mWorkingPlayers, player);
    if (found == mWorkingPlayers.end())
        return std::nullopt;

    // The test comes before the step is added, so the first chop falls one step after a full period.
    FP& time = mWorkingTimes[found - mWorkingPlayers.begin()];
    // With a period of 300 and a frame of 100, the calls see 0, 100, 200 and 300, so the fourth
    // one chops.
    const bool due = time >= period;
    // Subtracting instead of zeroing keeps the excess. With a period of 250 and a frame of 100, 50
    // is left over, and later chops come after two and three calls in turn, 2.5 on average.
    if (due)
        time -= period;
    time += EngineBattle::Instance()->FrameLength();
    return due ? std::optional(player->CalculateChopValue()) : std::nullopt;
}

void Station::RecordFinishedChop(const Food& food, std::span<Player* const> chefs)
{
    if (food.ElementDbs().empty())
        return;

    // The first element alone decides the source and type that are recorded.
    const RES::PB_Element& element = *food.ElementDbs().front();
    const FoodTrack& track = *food.GetFoodTrack();
    GameInfoRecorder::Instance()->FinishChopFood(element.food_source(), element.food_type(), track.CutterIds(), chefs);
    GameInfoRecorder::Instance()->FinishChopFood(track.InitPlayerId());
}

FP Station::GetCookingSpeed(const AbstractMoveable* /*content*/) const
{
    return 0;
}

FP Station::GetDefaultCookingSpeed(const AbstractMoveable* /*content*/) const
{
    return 0;
}

FP Station::GetAttribute(AppendAttributeType type, AbstractMoveable* content)
{
    // The property names lag one stage behind: the way to the warning uses the BeforeWarning
    // properties, the way from there to overcooked uses the Warning ones.
    switch (type)
    {
    case AppendAttributeType::CookingSpeed:
        return GetCookingSpeed(content) / 1000;
    case AppendAttributeType::ToWarningSpeed:
        return Data()->GetPropertyValue(CPropType::StationBeforeWarningSpeed);
    case AppendAttributeType::ToWarningValue:
        return Data()->GetPropertyValue(CPropType::StationBeforeWarningValue);
    case AppendAttributeType::ToOverSpeed:
        return Data()->GetPropertyValue(CPropType::StationWarningSpeed);
    case AppendAttributeType::ToOverValue:
        return Data()->GetPropertyValue(CPropType::StationWarningValue);
    case AppendAttributeType::ExtraWarningValue:
        return Data()->GetPropertyValue(CPropType::StationExtraWarningValue);
    }
    return 0;
}

FP Station::GetAttributeRatio(AppendAttributeType type) const
{
    // If both speeds are 0, as in the base class, the ratio is 1.
    if (type == AppendAttributeType::CookingSpeed)
        return BuffRatio(GetCookingSpeed(GetTopContent()), GetDefaultCookingSpeed(GetTopContent()));
    if (type != AppendAttributeType::ToWarningSpeed && type != AppendAttributeType::ToOverSpeed)
        return 1;

    const CPropType speed = type == AppendAttributeType::ToOverSpeed ? CPropType::StationWarningSpeed
                                                                     : CPropType::StationBeforeWarningSpeed;
    return BuffRatio(Data()->GetPropertyValue(speed), Data()->GetDefaultPropertyValue(speed));
}

FP Station::GetCookProgress() const
{
    const Food* const food = As<Food>(GetTopContent());
    return food ? food->GetCookProgress() : 0;
}

bool Station::CanPut(AbstractMoveable* content, int /*handler*/)
{
    // A station that itself sits on a parent takes nothing, and an occupied one takes more only if
    // CheckMultiContainer allows it.
    if (Parent() || (HasContent() && !CheckMultiContainer()))
        return false;
    return CanPutUtensil(As<Utensil>(content));
}

bool Station::CanPutUtensil(const Utensil* utensil) const
{
    if (!utensil)
        return true;
    if (!ListsKind(Rules().contents(), utensil->GetContainerType()))
        return false;

    // A team's utensil on a neutral station has to pass two lists, contents and sitting_contents.
    // A neutral utensil, or any on a team's station, needs just the first.
    const bool leftOnNeutralGround = GetTeam() == Team::NoTeam && utensil->GetTeam() != Team::NoTeam;
    return !leftOnNeutralGround || ListsKind(Rules().sitting_contents(), utensil->GetContainerType());
}

// Unlike CanPut, this does not ask whether the station is occupied, since a swap expects that.
bool Station::CanExchange(AbstractMoveable* content, int handler)
{
    return CheckBothTeams(content, handler) && CanPutUtensil(As<Utensil>(content)) &&
           AbstractContainer::CanExchange(content, handler);
}

bool Station::CheckEmpty() const
{
    const Utensil* const utensil = As<Utensil>(GetTopContent());
    return !HasContent() || (utensil && utensil->CheckEmpty());
}

// A barred chef is treated as if he were of another team, whatever team he is really in.
bool Station::CheckSameTeam(AbstractMoveable* other, int handler)
{
    return !HasRestrictHandler(handler) && AbstractContainer::CheckSameTeam(other, handler);
}

bool Station::CheckInsideSameTeam(AbstractMoveable* other, int handler)
{
    return !HasRestrictHandler(handler) && AbstractContainer::CheckInsideSameTeam(other, handler);
}

bool Station::HasInsideContent(ContainerType type) const
{
    if (!ListsKind(Rules().contents(), type))
        return false;

    // Goes down from one top content to the next, so a container inside a utensil is found too.
    // The first thing that is no container ends the walk.
    for (auto* inner = As<AbstractContainer>(GetTopContent()); inner;
         inner = As<AbstractContainer>(inner->GetTopContent()))
    {
        if (inner->GetContainerType() == type)
            return true;
    }
    return false;
}

bool Station::HasFilledContainerOnTop() const
{
    const auto* const top = As<AbstractContainer>(GetTopContent());
    return top && top->HasContent();
}

void Station::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::StationPutContent, handler, top);
    AbstractContainer::PutContent(content, handler, top);
    GameInfoRecorder::Instance()->UseAutomaticStation(this, handler, content);
}

void Station::PutMoveContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::StationPutMoveContent, handler);
    // Goes through the virtual PutContent, so a derived station's override and the recording apply
    // to conveyors as well.
    PutContent(content, handler, true);
}

void Station::RemoveRestrictHandler(int handler)
{
    // Erases a single entry, so a chef barred twice stays barred after one call. An unknown
    // handler changes nothing.
    if (const auto found = std::ranges::find(mRestrictHandler, handler); found != mRestrictHandler.end())
        mRestrictHandler.erase(found);
}

bool Station::HasRestrictHandler(int handler) const
{
    return std::ranges::find(mRestrictHandler, handler) != mRestrictHandler.end();
}

} // namespace brigade
