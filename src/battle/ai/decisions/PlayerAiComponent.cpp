/*
 * Runs a chef's behaviour tree and turns what happens in the battle into events for it. Init
 * starts the agent and the subscriptions for robots only, and Fire does nothing without an agent.
 * Update normally ticks the tree first, then fires the skill events requested by flag, offers a
 * queued guide command and lets the idle chances drift with the score. Pot warnings, deaths and
 * contacts do not wait for Update: their callbacks fire at once. A robot's round reset brings the
 * idle chances back to the personality's table values.
 */
#include "battle/ai/decisions/PlayerAiComponent.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"
#include "battle/ai/decisions/Function.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/ai/queries/AiGuessOrderData.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/StepListener.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>
#include <limits>

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// More steps than this lie between two offers of a guide command.
constexpr int GuideCommandGap = 10;

/// A lasting contact is dealt with once in so many reports.
constexpr int CollisionReports = 3;

/// So many times in a row a chef steps aside to where he already stands.
constexpr int MostRetreatsInPlace = 30;

/// In degrees from the chef's facing; a contact beyond it is behind the chef.
constexpr int WidestCollisionAngle = 120;

/// How many quarters of a unit a chef looks to the side for a place to retreat to.
constexpr int RetreatProbes = 4;

bool IsWalking(const Player& chef)
{
    return chef.GetNavigateComponent() && chef.GetNavigateComponent()->IsNavigating();
}

} // namespace

// Members are initialised in the order of their declaration, so mIqLevel has to stay above
// mPersonality, which is read from it.
PlayerAiComponent::PlayerAiComponent(Player* player)
    : AiComponent(player), mPlayer(player),
      mIqLevel(player->GetRoomPlayer()->IqLevel != 0 ? player->GetRoomPlayer()->IqLevel : 1),
      mPersonality(RobotPersonality::OfLevel(mIqLevel))
{
    ResetIdleProbabilities();
}

// Defaulted here because the header only declares AiGuessOrderData, and unique_ptr needs the
// complete type to delete it.
PlayerAiComponent::~PlayerAiComponent() = default;

PlayerAiComponent* PlayerAiComponent::Of(const AbstractMoveable* moveable)
{
    return moveable && moveable->AIComponent() ? moveable->AIComponent()->AsPlayerAi() : nullptr;
}

bool PlayerAiComponent::IsRobot() const
{
    return AiTrusteeship() || (mPlayer->GetRoomPlayer() && mPlayer->GetRoomPlayer()->IsRobot);
}

int PlayerAiComponent::CurrentStandInWorkArea() const
{
    const Grid* const cell = AiExtension::CellAt(mPlayer->Position());
    return cell ? cell->WorkAreaMask() : 0;
}

bool PlayerAiComponent::Init()
{
    if (!IsRobot())
        return false;

    const bool loaded = StartAgent(COMMON_CHARACTER_BEHAVIOR_TREE);
    mAgent->SetSkill(static_cast<TalentSkillType>(mPlayer->GetSkillIdKey()), SkillIqLevel());

    const RES::PB_BattleInfo* const battle = EngineBattle::Instance()->DataStage();
    if (battle && DataManager::Instance()->Has<RES::PB_Stage>(battle->id()))
    {
        const auto& stage = *DataManager::Instance()->Get<RES::PB_Stage>(battle->id());
        mAgent->SetStageThresholds(stage.dirty_plate_count(), stage.source_food_count());
    }

    mPotWarnings =
        LogicEventManager.Subscribe(EventToLogic::EVT_FOOD_WARNING, Listen<&PlayerAiComponent::OnPotWarning>(this));
    mRebirths =
        EventManager.Subscribe(EventToView::EVT_PLAYER_REBORN, ListenInStep<&PlayerAiComponent::OnPlayerReborn>(this));
    mGuessOrderData = std::make_unique<AiGuessOrderData>(mPlayer);
    AiManager::Instance()->AddAiComponent(this);
    SetAiEnable(false);
    return loaded;
}

void PlayerAiComponent::CleanupPlayer()
{
    AiComponent::CleanupPlayer();
    mCollisionFrameCount = 0;
    mGuessOrderData.reset();
    mPotWarnings.Cancel();
    mRebirths.Cancel();
}

void PlayerAiComponent::EndTrustedActions()
{
    // A chef runs on in the direction that a robot gave him last.
    mStrayed.Stop(*mPlayer);
    // Taking the state out also clears it, so the next wandering finds no old start time. A
    // wandering chef is stopped even if no navigation is under way.
    const bool wanders = std::exchange(mWander, {}).startTime.has_value();
    if (wanders || IsWalking(*mPlayer))
        mPlayer->GetNavigateComponent()->Stop();
    AiManager::Instance()->DropClaims(*mPlayer);
}

void PlayerAiComponent::SetAiEnable(bool enable)
{
    if (enable == AiEnable())
        return;
    AiComponent::SetAiEnable(enable);
    PublishSwitches();
}

void PlayerAiComponent::SetTutorialAiEnable(bool enable)
{
    if (enable == TutorialAiEnable())
        return;
    AiComponent::SetTutorialAiEnable(enable);
    PublishSwitches();
}

void PlayerAiComponent::PublishSwitches()
{
    if (mAgent)
        mAgent->SetEnabled(AiEnable() && TutorialAiEnable());
}

void PlayerAiComponent::SetGotoTargetId(int target)
{
    if (mAgent)
        mAgent->SetGotoTarget(target);
}

void PlayerAiComponent::OnRoundReset()
{
    if (!IsRobot())
        return;

    // In place: a round reset runs in a step, which must not allocate.
    if (mGuessOrderData)
        *mGuessOrderData = AiGuessOrderData(mPlayer);
    mGameStartIdle = false;
    mCollisionFrameCount = 0;
    ResetIdleProbabilities();
    Reset();
}

void PlayerAiComponent::Update()
{
    const auto agent = mAgent;
    if (!agent || !IsRobot())
        return;

    // The strayed walker is asked only while the chef may walk. When it returns true the tree
    // misses this tick, but the events and corrections below still run.
    const bool mayWalk = AiEnable() && TutorialAiEnable() && mPlayer->CheckCanMove();
    if (!mayWalk || !mStrayed.Update(*mPlayer, EngineBattle::Instance()->StepCountClient()))
        agent->Tick();
    FireSkillEvents();
    OfferGuideCommand();
    if (mGuessOrderData)
        mGuessOrderData->Update();
    CorrectIdleProbabilities();
}

bool PlayerAiComponent::Fire(const TreeEvent& event)
{
    const auto agent = mAgent;
    return agent && agent->FireEvent(event);
}

// Comes after the tick, so a flag raised by the tree is served in the same Update. The flag falls
// even if no tree takes the event; unlike a guide command, it is not offered again.
void PlayerAiComponent::FireSkillEvents()
{
    if (mTriggerCallSkill)
    {
        Fire({"event_cask_skill"});
        mTriggerCallSkill = false;
    }
    if (mTriggerDealSkillInfluence)
    {
        Fire({"event_on_skill_influence", {0, SkillIqLevel()}});
        mTriggerDealSkillInfluence = false;
    }
}

void PlayerAiComponent::OfferGuideCommand()
{
    if (mGuidCommands.empty())
        return;
    const int step = EngineBattle::Instance()->StepCountClient();
    // The gap counts from the last offer, taken or not: after one at step 100 the next comes at
    // step 111 at the earliest. A refused command stays at the front and holds back those behind
    // it.
    if (step - mLastExecuteEventFrame <= GuideCommandGap)
        return;

    // A copy: the tutorial may hear what the chef does, and queue another command.
    mLastExecuteEventFrame = step;
    if (Fire(TreeEvent(mGuidCommands.front())))
        mGuidCommands.erase(mGuidCommands.begin());
}

void PlayerAiComponent::GuideCommandMoveToStationClick(int targetTable)
{
    mGuidCommands.push_back({"event_on_guideCommand_MoveToStationClick", {targetTable}});
}

void PlayerAiComponent::GuideCommandMoveToPosition(FPVector2 position)
{
    mGuidCommands.push_back({"event_on_guideCommand_MoveToPosition", {FPVector(position.X, 0, position.Y)}});
}

void PlayerAiComponent::GuideCommandReleaseSkill(int degree)
{
    mGuidCommands.push_back({"event_on_guideCommand_ReleaseSkill", {degree}});
}

// Looks at the lowest score among the other teams. With 100 points against 180 and 250 the gap is
// 80, which passes a limit of 50 but not one of 80. Without another team the huge start value
// remains.
bool PlayerAiComponent::CanServe() const
{
    const TeamManager& teams = *TeamManager::Instance();
    // Wider than int, since the largest int less a negative score would overflow.
    int64_t lowest = std::numeric_limits<int>::max();
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (chef->GetTeam() != mPlayer->GetTeam())
            lowest = std::min<int64_t>(lowest, teams.GetScore(chef->GetTeam()));
    }
    return lowest - teams.GetScore(mPlayer->GetTeam()) > mPersonality.serveWhenBehindBy;
}

RobotPersonality::Idle PlayerAiComponent::GetIdleProbability(IdleType type) const
{
    const auto index = static_cast<size_t>(type);
    return {mIdleProbability[index], mPersonality.idles[index].milliSeconds};
}

// Measures against the best other team, whereas CanServe takes the weakest: 300 points against 180
// and 250 are a lead of 50. The best starts at 0, so without opponents the lead is the team's own
// score.
FP PlayerAiComponent::GetScoreRangeCorrection(int& difference) const
{
    const TeamManager& teams = *TeamManager::Instance();
    int best = 0;
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (chef->GetTeam() != mPlayer->GetTeam())
            best = std::max(best, teams.GetScore(chef->GetTeam()));
    }
    difference = teams.GetScore(mPlayer->GetTeam()) - best;
    return mPersonality.CorrectionFactor(difference);
}

void PlayerAiComponent::CorrectIdleProbabilities()
{
    const int now = Function::GetStageElapsedTime();
    if (now - mLastProbabilityCorrectTime <= mPersonality.correctionInterval)
        return;

    int lead = 0;
    const FP factor = GetScoreRangeCorrection(lead);
    mLastProbabilityCorrectTime = now;
    // The step is a share of the table's chance, not of the current one, and the steps add up.
    // With a table chance of 2000 and a factor of 0.1, the chance goes 2000, 2200, 2400 and stops
    // at 10000; a negative factor lowers it to 0 at most.
    for (size_t i = 0; i < mIdleProbability.size(); ++i)
    {
        const FP corrected = mIdleProbability[i] + mPersonality.idles[i].probability * factor;
        mIdleProbability[i] = FPMath::Clamp(corrected, FP::Zero, FP(RobotPersonality::Certain));
    }
}

void PlayerAiComponent::ResetIdleProbabilities()
{
    for (size_t i = 0; i < mIdleProbability.size(); ++i)
        mIdleProbability[i] = mPersonality.idles[i].probability;
}

// Every robot's component subscribes, but whichever runs first chooses for the whole team. Once
// the manager knows a chef for the cooker, the later ones return.
void PlayerAiComponent::OnPotWarning(Team team, Food* food)
{
    AbstractContainer* const cooker = food ? food->Parent() : nullptr;
    if (team != mPlayer->GetTeam() || !cooker || cooker->Is<UtensilPlate>())
        return;

    AiManager& manager = *AiManager::Instance();
    AbstractMoveable* const root = food->GetRoot();
    if (root->Is<Player>() || cooker->WorkingState() != KitchenUtensilState::Warning ||
        manager.HasProcessCookerWarningPlayer(cooker->GetGuid()))
        return;

    // Remains this component when no candidate qualifies, which is why reach is checked once more
    // before the event is fired. Of two equally near chefs the first in the list wins.
    PlayerAiComponent* chosen = this;
    FP nearest = FP::MaxValue;
    for (Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        PlayerAiComponent* const candidate = Of(chef);
        if (chef->GetTeam() != team || !candidate || !candidate->Agent() || !candidate->AiEnable())
            continue;
        const FP distance = FPVector::DistanceSq(root->Position(), chef->Position());
        if (distance < nearest && manager.CheckCanReach(chef, As<Station>(root)))
        {
            chosen = candidate;
            nearest = distance;
        }
    }
    if (manager.CheckCanReach(chosen->mPlayer, As<Station>(root)))
        chosen->Fire({"event_pot_warning", {cooker->GetGuid()}});
}

void PlayerAiComponent::OnPlayerReborn(int /*guid*/, FPVector /*position*/)
{
    Reset();
}

void PlayerAiComponent::OnPlayerDie()
{
    Fire({"event_die"});
    if (NavigateComponent* const navigation = mPlayer->GetNavigateComponent())
        navigation->Stop();
}

void PlayerAiComponent::OnAiStupid()
{
    if (AiEnable())
        Fire({"event_ai_stupid"});
}

void PlayerAiComponent::PlayerCollisionEnter(Player* /*other*/)
{
    mCollisionFrameCount = CollisionReports;
    mRetreatsInPlace = 0;
}

// Counting down from 3, the reports leave 2, 1 and 0, so the third is dealt with, then the sixth.
// After an exit the counter is 0, and a report without a new enter would be dealt with at once.
void PlayerAiComponent::PlayerCollisionStay(Player* other, FPVector /*position*/, FPVector normal)
{
    if (--mCollisionFrameCount > 0)
        return;
    mCollisionFrameCount = CollisionReports;
    DealPlayerCollision(*other, normal);
}

void PlayerAiComponent::PlayerCollisionExit(Player* /*other*/)
{
    mCollisionFrameCount = 0;
}

void PlayerAiComponent::DealPlayerCollision(Player& other, FPVector normal)
{
    if (!mAgent || mPlayer->CheckInState(PlayerStateType::Cut, PlayerStateType::Fishing))
        return;
    if (FPMath::GetDegree(mPlayer->Direction(), normal) > WidestCollisionAngle || !GivesWayTo(other))
        return;

    const FPVector retreat = GetRetreatPos(other);
    if (retreat == FPVector::Zero)
        return;

    // Each event begins his work anew. One who already stands aside would never get to it beside an idle player.
    const bool isThere = FPVector::Distance(mPlayer->Position(), retreat) <= mPlayer->Radius() / 2;
    // The 30th retreat in a row to the same spot still fires, the 31st does not. A retreat to
    // another place sets the count back to 0.
    mRetreatsInPlace = isThere ? mRetreatsInPlace + 1 : 0;
    if (mRetreatsInPlace <= MostRetreatsInPlace)
        Fire({"event_on_collision", {other.GetGuid(), retreat}});
}

// A chef without an agent counts as human, and robots give way to humans. Between robots an idle
// one yields; a busy one yields only while walking, to a chef who stands or who is seeing to a
// cooker warning. Two walking robots without such an errand both keep their course.
bool PlayerAiComponent::GivesWayTo(Player& other) const
{
    const bool otherIsHuman = !other.AIComponent() || !other.AIComponent()->Agent();
    if (otherIsHuman || mPlayer->CheckInState(PlayerStateType::Idle))
        return true;
    return IsWalking(*mPlayer) && (!IsWalking(other) || AiManager::Instance()->IsProcessingCookerWarning(&other));
}

FPVector PlayerAiComponent::GetRetreatPos(Player& other) const
{
    // A free cell beside the other chef; the zero vector for none.
    const FPVector facing = other.Direction();
    const FPVector towardsUs = (mPlayer->Position() - other.Position()).Normalized();
    // Points sideways from the other chef's facing, to the side where this chef stands. If he
    // faces (0, 0, 1) and this chef is towards (1, 0, 0), the inner cross product has Y = -1, Down
    // is taken, and the side is (1, 0, 0).
    const FPVector side =
        FPVector::Cross(facing, FPVector::Cross(towardsUs, facing).Y > 0 ? FPVector::Up : FPVector::Down);
    const Grid* const otherCell = AiExtension::CellAtFloorOf(other.Position());
    const Grid* const ownCell = AiExtension::CellAtFloorOf(mPlayer->Position());

    for (int probe = 1; probe <= RetreatProbes; ++probe)
    {
        // The probes lie 0.25, 0.5, 0.75 and 1 unit from the other chef. The first cell that is
        // not walkable ends the search, so no place beyond an obstacle is chosen.
        const Grid* const cell = AiExtension::CellAtFloorOf(other.Position() + side * FP::Half / FP::Two * FP(probe));
        if (!AiExtension::IsWalkable(cell))
            break;
        if (cell != otherCell && cell != ownCell)
            return {cell->GetPos().X, 0, cell->GetPos().Y};
    }
    return FPVector::Zero;
}

} // namespace brigade
