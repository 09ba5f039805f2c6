/*
 * Ticks the computer chefs once per battle step and then judges, from step numbers noted per chef,
 * who has gone silent, got stuck or stands idle. Init sets the waiting time, InitCache then builds
 * the records of chefs and teams, and Update drives everything after that until Clear. Trees
 * report useful work and claims, and player commands arrive as events; the watches compare those
 * notes with the current step and respond by changing a robot's work areas or lifting its
 * restrictions. The queries for trees read the same records, so a changed note alters the trees'
 * choices as well as the watches.
 */
#include "battle/ai/decisions/AiManager.h"

#include "battle/ai/decisions/Action.h"
#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/ai/queries/AiGuessOrderData.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/StepListener.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "core/PooledList.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace brigade
{

namespace
{

/// How long the watches wait before they act.
constexpr int WatchSeconds = 10;

/// A robot that has stood idle for so long looks for what keeps it from its work.
constexpr int IdleSeconds = 19;

/// It also stands idle while it only steps out of other chefs' way, which takes it no further than this.
constexpr int IdleRadius = 3;

/// How many steps a chef's claim on a source food lasts at most.
constexpr int SourceFoodClaimFrames = 300;

/// A robot's tree hears of every second time that it is found stuck.
constexpr int DetectionsPerStuckEvent = 2;

template <class Value>
void AddOnce(std::vector<Value>& list, const Value& value)
{
    if (std::ranges::count(list, value) == 0)
        list.push_back(value);
}

int CurrentStep()
{
    return EngineBattle::Instance()->StepCountClient();
}

// 0 stands for a chef without a component. IsInSameWorkArea takes 0 as no limit, whereas StandsIn
// can never match it.
int WorkAreaOf(const AbstractMoveable& chef)
{
    return chef.AIComponent() ? chef.AIComponent()->CurrentWorkArea() : 0;
}

// Areas are bit masks and one common bit is enough: a cell with mask 6 lies in area 2. A point
// without a cell lies in no area.
bool StandsIn(const AbstractMoveable& object, int workArea)
{
    const Grid* const cell = AiExtension::CellAt(object.Position());
    return cell && (cell->WorkAreaMask() & workArea) != 0;
}

} // namespace

bool AiManager::Init()
{
    Action::Clear();
    Condition::Clear();
    // At 30 steps a second this gives 300 steps. Clear sets it to 0, which keeps the watches off
    // until the next Init.
    mCheckBehaviorThreshold = GameRoom::Instance()->FramesPerSecond * WatchSeconds;
    return true;
}

void AiManager::InitCache()
{
    InitAiTeamMate();
    PolyPathFindingManager::Instance()->GetTableArea(mTableAreas);
    PolyPathFindingManager::Instance()->GetExchangeTable(mExchangeTableCatch);
    // Needs the groups that GetExchangeTable has just filled in; with none, the teams would get no
    // exchange tables.
    SwitchPathExchange(0);
    InitWorkAreas();
    mServes = EventManager.Subscribe(EventToLogic::EVT_PLAYER_SERVE, ListenInStep<&AiManager::OnPlayerServe>(this));
    mCommands = LogicEventManager.Subscribe(EventToLogic::EVT_PLAYER_OPTION, Listen<&AiManager::OnPlayerOption>(this));
}

void AiManager::InitWorkAreas()
{
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        // The component is used unchecked, so each chef in the registry must have one by now, a
        // human's chef included.
        AiComponent& component = *chef->AIComponent();
        const int area = component.CurrentStandInWorkArea();
        component.SetBornWorkArea(area);
        component.SetCurrentWorkArea(area);
        // Two chefs born in the same area leave one entry. With fewer than two entries, the
        // methods that move or widen a robot's area do nothing.
        AddOnce(RecordOf(chef->GetTeam()).workAreas, area);
    }
}

void AiManager::OnPlayerServe(Team team, Food* food, bool accepted)
{
    AiGuessOrderData::OnPlayerServer(team, food, accepted);
}

void AiManager::StartAi()
{
    mStarted = true;
    // A component whose registration is still pending sits only in the second list. Null places
    // come from components that were destroyed since the last update.
    for (const auto* components : {&mAiComponents, &mWaitToAddAiComponents})
    {
        for (AiComponent* component : *components)
        {
            if (component)
                component->SetAiEnable(true);
        }
    }
}

void AiManager::Update(FP /*deltaTime*/, int frameCount)
{
    // Positions change from step to step, so the answers about reachable stations must not outlive
    // one.
    mFrameReachableCache.clear();
    ApplyRegistrations();

    // The index starts at -1, so with three components the extra tick goes to 0, 1, 2 and then 0
    // again. The comparison with the current size also catches a list that has shrunk.
    if (++mUpdateIndex >= std::ssize(mAiComponents))
        mUpdateIndex = 0;
    // No null check is needed here: ApplyRegistrations has just removed the empty places and
    // nothing has been ticked since.
    if (!mAiComponents.empty())
        mAiComponents[mUpdateIndex]->Update();

    // By reference: the place of a component that is destroyed meanwhile turns null.
    for (AiComponent* const& component : mAiComponents)
    {
        if (component)
            component->Update();
        // Tested again because the component's own tick may have destroyed it. The reference stays
        // valid since the list grows only in ApplyRegistrations; additions made during a tick wait
        // in another list.
        if (component && component->IsRobot() && component->AsPlayerAi())
            WatchRobot(*component->AsPlayerAi());
    }

    for (TeamRecord& team : mTeams)
        team.blackBoard.Update();
    // Set last, so the trees ticked above still measured their waits with the number from the
    // previous update.
    UpdateFrameCount(frameCount);
}

void AiManager::UpdateFrameCount(int frame)
{
    TreeAgent::SetFrameCounter(frame);
}

void AiManager::RoundReset()
{
    // The chefs' records and the watches' counters carry on across rounds.
    for (TeamRecord& team : mTeams)
        team.blackBoard.Clear();
}

void AiManager::Clear()
{
    UpdateFrameCount(-1);
    CommonCharacterAgent::gPlayerSkills.clear();

    mAiComponents.clear();
    mWaitToAddAiComponents.clear();
    mWaitToRemoveAiComponents.clear();
    mUpdateIndex = -1;
    mStarted = false;
    mCheckBehaviorThreshold = 0;

    mChefs.clear();
    for (TeamRecord& team : mTeams)
    {
        team.workAreas.clear();
        team.sharedAreaFrames.reset();
        team.exchangeTables.clear();
        team.blackBoard.Clear();
    }
    mProcessCookerWarningPlayer.clear();

    mTableAreas.clear();
    mExchangeTableCatch.clear();
    mPathGroupIndex = 0;
    mFrameReachableCache.clear();
    PolyPathFindingManager::Instance()->OnDestroy();

    mServes.Cancel();
    mCommands.Cancel();
}

void AiManager::AddAiComponent(AiComponent* component)
{
    // Taking the component out of the opposite list lets the later request win and keeps the two
    // waiting lists disjoint.
    std::erase(mWaitToRemoveAiComponents, component);
    AddOnce(mWaitToAddAiComponents, component);
}

void AiManager::RemoveAiComponent(AiComponent* component)
{
    std::erase(mWaitToAddAiComponents, component);
    AddOnce(mWaitToRemoveAiComponents, component);
}

void AiManager::ForgetAiComponent(AiComponent* component)
{
    std::erase(mWaitToAddAiComponents, component);
    std::erase(mWaitToRemoveAiComponents, component);
    // The place is emptied rather than erased, because Update may be walking this list. The next
    // ApplyRegistrations drops it.
    std::replace(mAiComponents.begin(), mAiComponents.end(), component, static_cast<AiComponent*>(nullptr));
}

void AiManager::ApplyRegistrations()
{
    // A component that is already active keeps its place in the ticking order.
    for (AiComponent* component : mWaitToAddAiComponents)
        AddOnce(mAiComponents, component);
    std::erase_if(mAiComponents,
                  [&](AiComponent* it) { return !it || std::ranges::count(mWaitToRemoveAiComponents, it) > 0; });
    mWaitToAddAiComponents.clear();
    mWaitToRemoveAiComponents.clear();
}

void AiManager::InitAiTeamMate()
{
    const std::span<Player* const> chefs = MoveableManager::Instance()->GetAllPlayers();
    for (const Player* chef : chefs)
    {
        ChefRecord& record = mChefs[chef->GetGuid()];
        // Only mate and enemies are rebuilt; the step numbers and flags of the watches survive a
        // repeated call.
        record.mate = nullptr;
        record.enemies.clear();
        // Walking backwards while overwriting the mate leaves the earliest other chef of the team:
        // among 1, 2 and 3 in one team, chef 3 ends up with 1.
        for (auto other = chefs.rbegin(); other != chefs.rend(); ++other)
        {
            if ((*other)->GetTeam() != chef->GetTeam())
                record.enemies.push_back(*other);
            else if (*other != chef)
                record.mate = *other;
        }
    }
}

Player* AiManager::GetTeamMate(int actorId) const
{
    const ChefRecord* const record = mChefs.Find(actorId);
    return record ? record->mate : nullptr;
}

std::span<Player* const> AiManager::GetEnemy(int actorId) const
{
    const ChefRecord* const record = mChefs.Find(actorId);
    return record ? record->enemies : std::span<Player* const>();
}

BlackBoard& AiManager::GetBlackBoard(Team team)
{
    return RecordOf(team).blackBoard;
}

AiManager::TeamRecord& AiManager::RecordOf(Team team)
{
    // The cast is sound because this overload runs on a manager that is not const.
    return const_cast<TeamRecord&>(std::as_const(*this).RecordOf(team));
}

const AiManager::TeamRecord& AiManager::RecordOf(Team team) const
{
    const auto index = static_cast<size_t>(team);
    // A team outside the table shares record 0, so 7 ends there, and so does a negative value,
    // which turns huge as size_t.
    return mTeams[index < TeamCount ? index : 0];
}

void AiManager::WatchRobot(PlayerAiComponent& robot)
{
    Player& chef = *robot.GetPlayer();
    Player* const mate = GetTeamMate(chef.GetGuid());
    // Robots are watched only beside a mate who has a player component too, since these watches
    // compare the two.
    if (mCheckBehaviorThreshold <= 0 || !PlayerAiComponent::Of(mate))
        return;

    WatchIdling(chef);
    const int silence = CurrentStep() - mChefs[mate->GetGuid()].lastOptionFrame;
    // Fires at each multiple, so with a threshold of 300 at 300, 600 and 900 steps of silence. The
    // first test keeps out 0, which is a multiple as well.
    if (silence >= mCheckBehaviorThreshold && silence % mCheckBehaviorThreshold == 0)
        OnPlayerHangup(mate);

    const Grid* const mateCell = AiExtension::CellAt(mate->Position());
    const Grid* const ownCell = AiExtension::CellAt(chef.Position());
    // Without both cells the shared-area and progress counters are left as they are for this step.
    if (!mateCell || !ownCell)
        return;
    WatchSharedArea(chef, *mate, mateCell->WorkAreaMask() == ownCell->WorkAreaMask());
    WatchProgress(robot);
}

void AiManager::WatchSharedArea(Player& robot, Player& mate, bool sameArea)
{
    // The very first step of a battle is not counted.
    std::optional<int>& frames = RecordOf(robot.GetTeam()).sharedAreaFrames;
    // The first call turns none into 0, later ones add 1 while the area is shared, and one step
    // apart starts again from 0. With a threshold of 300 the call that reaches 301 sends the robot
    // away.
    frames = sameArea && frames ? *frames + 1 : 0;
    if (*frames > mCheckBehaviorThreshold)
    {
        OnPlayerEnterRobotWorkArea(&mate);
        frames = 0;
    }
}

void AiManager::WatchProgress(PlayerAiComponent& robot)
{
    ChefRecord& record = mChefs[robot.GetPlayer()->GetGuid()];
    const int step = CurrentStep();
    // A robot without any useful work so far is never found stuck. With a threshold of 300 and its
    // last work at step 1000, it is found at 1301 and, if still idle, again at 1602.
    if (!record.lastWorkFrame || step - *record.lastWorkFrame <= mCheckBehaviorThreshold)
    {
        // After real work the restrictions stay lifted for the rest of the wait. A robot that
        // remains stuck is found again in the very step in which they would expire, so they
        // continue without a gap.
        if (step - record.liftFrame > mCheckBehaviorThreshold)
            record.restrictionsLifted = false;
        return;
    }

    // Counting the detection as work starts a new wait. It also makes this number equal to
    // liftFrame, which is how IsStuck knows that no real work has followed.
    record.lastWorkFrame = step;
    record.restrictionsLifted = true;
    record.liftFrame = step;
    // Useful work does not reset the count, so the two detections need not follow each other
    // directly.
    if (++record.stupidCount >= DetectionsPerStuckEvent)
    {
        record.stupidCount = 0;
        robot.OnAiStupid();
    }
}

void AiManager::WatchIdling(const Player& robot)
{
    ChefRecord& record = mChefs[robot.GetGuid()];
    // The distance is taken from where the idling began, not from the previous step, so small
    // moves add up: four steps of 1 in one direction restart the time, while stepping to and fro
    // does not.
    if (robot.HasContent() || robot.OperationStation() || robot.CheckInState(PlayerStateType::Death) ||
        FPVector::Distance(robot.Position(), record.idlePlace) > IdleRadius)
    {
        record.idlePlace = robot.Position();
        record.idleSinceFrame = CurrentStep();
    }
}

void AiManager::OnPlayerOption(Player* player)
{
    // Must be measured before the new command overwrites the step of the last one, or no silence
    // would ever show.
    const int silence = CurrentStep() - mChefs[player->GetGuid()].lastOptionFrame;
    if (mCheckBehaviorThreshold > 0 && silence > mCheckBehaviorThreshold)
        OnPlayerExitHangup(player);
    mChefs[player->GetGuid()].lastOptionFrame = CurrentStep();
}

// Null unless the player is human and the mate a robot. The handlers below therefore leave the
// areas alone in a team of two humans or two robots.
Player* AiManager::RobotMateOfHuman(Player& player) const
{
    Player* const mate = GetTeamMate(player.GetGuid());
    return !Condition::CheckTargetIsRobot(&player) && Condition::CheckTargetIsRobot(mate) ? mate : nullptr;
}

void AiManager::OnPlayerHangup(Player* player)
{
    if (Player* const robot = RobotMateOfHuman(*player))
        ExpandRobotWorkAreaToAllArea(player, robot);
    // The flag is set whether or not there is a robot mate to take over.
    mChefs[player->GetGuid()].hangup = true;
}

void AiManager::OnPlayerExitHangup(Player* player)
{
    if (Player* const robot = RobotMateOfHuman(*player))
        GotoOtherWorkArea(player, robot);
    mChefs[player->GetGuid()].hangup = false;
}

void AiManager::OnPlayerEnterRobotWorkArea(Player* player)
{
    if (Player* const robot = RobotMateOfHuman(*player))
        GotoOtherWorkArea(player, robot);
}

void AiManager::ExpandRobotWorkAreaToAllArea(Player* player, Player* robot)
{
    const std::vector<int>& areas = RecordOf(player->GetTeam()).workAreas;
    if (areas.size() < 2)
        return;
    // The masks are joined bit by bit: a robot in area 1 with team areas 1 and 2 ends with 3,
    // which matches cells of both.
    for (const int area : areas)
        robot->AIComponent()->SetCurrentWorkArea(WorkAreaOf(*robot) | area);
}

void AiManager::GotoOtherWorkArea(Player* player, Player* robot)
{
    const std::vector<int>& areas = RecordOf(player->GetTeam()).workAreas;
    if (areas.size() < 2)
        return;

    // The areas are distinct, so one of the first two is free.
    const int taken = player->AIComponent()->CurrentStandInWorkArea();
    // Replaces the mask, which also ends an earlier widening. With areas 1 and 2, a player
    // standing in 1 sends the robot to 2; a player standing in 2 or elsewhere sends it to 1.
    robot->AIComponent()->SetCurrentWorkArea(areas[0] != taken ? areas[0] : areas[1]);
}

bool AiManager::IsHangup(const Player* player) const
{
    const ChefRecord* const record = mChefs.Find(AiExtension::GuidOf(player));
    return record && record->hangup;
}

bool AiManager::IsmRemovePlayerRestrictions(const AbstractMoveable* player) const
{
    const ChefRecord* const record = mChefs.Find(AiExtension::GuidOf(player));
    return record && record->restrictionsLifted;
}

bool AiManager::HasLongRested(const AbstractMoveable* player) const
{
    const ChefRecord* const record = mChefs.Find(AiExtension::GuidOf(player));
    if (!record)
        return false;

    const int lastWork = record->lastWorkFrame.value_or(0);
    // A stuck robot must be asked for separately, because finding it moved lastWorkFrame and would
    // make it look busy. Otherwise the later event counts: at step 1000, work at 650 and a command
    // at 720 give 280 steps, too few for a threshold of 300.
    return record->IsStuck() || CurrentStep() - std::max(lastWork, record->lastOptionFrame) > mCheckBehaviorThreshold;
}

bool AiManager::HasLongStoodIdle(const AbstractMoveable* player) const
{
    const ChefRecord* const record = mChefs.Find(AiExtension::GuidOf(player));
    if (!record)
        return false;

    // Nobody watches a player's chef until a robot takes over.
    const int since = std::max(record->idleSinceFrame, record->lastOptionFrame);
    return CurrentStep() - since > GameRoom::Instance()->FramesPerSecond * IdleSeconds;
}

bool AiManager::HasHumanMate(const AbstractMoveable* player) const
{
    const Player* const mate = GetTeamMate(AiExtension::GuidOf(player));
    return mate && mate->GetRoomPlayer() && !mate->GetRoomPlayer()->IsRobot;
}

bool AiManager::IsInSameWorkArea(const AbstractMoveable* player, const AbstractMoveable* station) const
{
    const int area = WorkAreaOf(*player);
    return area == 0 || IsmRemovePlayerRestrictions(player) || StandsIn(*station, area);
}

bool AiManager::IsInSelfWorkArea(const AbstractMoveable* player) const
{
    // Unlike the test for a station, this has no exception for mask 0: such a chef is outside its
    // area unless its restrictions are lifted.
    return IsmRemovePlayerRestrictions(player) || StandsIn(*player, WorkAreaOf(*player));
}

void AiManager::RecordPlayerDoSomething(const Player* player)
{
    // This first note also starts the stuck watch for a robot, which ignores chefs without one.
    if (player)
        mChefs[player->GetGuid()].lastWorkFrame = CurrentStep();
}

void AiManager::RecordProcessCookerWarningPlayerStart(int cookerId, int player)
{
    // Each cooker has one handler, and a later chef replaces the earlier. One chef may handle
    // several cookers.
    mProcessCookerWarningPlayer[cookerId] = player;
}

void AiManager::RecordProcessCookerWarningPlayerFinish(int cookerId, int player)
{
    const int* const handler = mProcessCookerWarningPlayer.Find(cookerId);
    // Compared with the current handler, so that a chef who finishes late does not wipe the claim
    // of its successor.
    if (handler && *handler == player)
        mProcessCookerWarningPlayer.Remove(cookerId);
}

bool AiManager::HasProcessCookerWarningPlayer(int cookerId) const
{
    return mProcessCookerWarningPlayer.Contains(cookerId);
}

bool AiManager::IsProcessingCookerWarning(const Player* player) const
{
    return std::any_of(mProcessCookerWarningPlayer.begin(), mProcessCookerWarningPlayer.end(),
                       [&](const auto& entry) { return entry.second == player->GetGuid(); });
}

void AiManager::RecordPlayerTakeSourceFoodBegin(const Player* player, int element)
{
    // The key is made from the chef's guid, so a chef holds one such claim at a time and a new
    // element replaces the old.
    GetBlackBoard(player->GetTeam())
        .SetValue(AiBlackBoardKey::GetTakeSourceFoodKeyStr(player->GetGuid()), element, SourceFoodClaimFrames, 0);
}

void AiManager::RecordPlayerTakeSourceFoodEnd(const Player* player, int /*element*/)
{
    GetBlackBoard(player->GetTeam()).SetValue(AiBlackBoardKey::GetTakeSourceFoodKeyStr(player->GetGuid()), 0);
}

void AiManager::DropClaims(const Player& player)
{
    // The cookers are collected first, because removing entries inside the loop would disturb the
    // map being walked.
    PooledList<int> cookers;
    for (const auto& [cooker, handler] : mProcessCookerWarningPlayer)
        if (handler == player.GetGuid())
            cookers.push_back(cooker);
    for (const int cooker : cookers)
        mProcessCookerWarningPlayer.Remove(cooker);
    RecordPlayerTakeSourceFoodEnd(&player, 0);
}

void AiManager::SwitchPathExchange(int index)
{
    for (TeamRecord& team : mTeams)
        team.exchangeTables.clear();
    if (mExchangeTableCatch.empty())
        return;
    // With three groups, index 4 selects group 1. The check above keeps the division from meeting
    // a size of 0.
    for (AbstractContainer* table : mExchangeTableCatch[static_cast<size_t>(index) % mExchangeTableCatch.size()])
        RecordOf(table->GetTeam()).exchangeTables.push_back(table);
}

void AiManager::SwitchPathGroup(bool move)
{
    if (move)
        SwitchPathExchange(++mPathGroupIndex);
}

std::span<AbstractContainer* const> AiManager::GetTeamExchangeTables(Team team) const
{
    return RecordOf(team).exchangeTables;
}

bool AiManager::CheckCanReach(AbstractMoveable* player, Station* station)
{
    if (!player || !station)
        return false;
    for (const ReachAnswer& answer : mFrameReachableCache)
    {
        if (answer.station == station && answer.player == player)
            return answer.reachable;
    }

    const bool reachable = ComputeCanReach(*player, *station);
    // Only answers from inside the step are stored, since the list is cleared at the start of
    // Update and not between outside questions. An outside question may still read an answer
    // already stored.
    if (SimulationScope::IsActive())
        mFrameReachableCache.push_back({player, station, reachable});
    return reachable;
}

bool AiManager::ComputeCanReach(AbstractMoveable& player, Station& station) const
{
    // Path, area and blocking are judged for the outermost holder, since that is what the chef has
    // to walk to.
    const AbstractMoveable* const root = station.GetRoot();
    return PolyPathFindingManager::Instance()->CheckCanReachTarget(root->GetGuid(), &player) &&
           IsInSameWorkArea(&player, root) && !IsBlockedByIdler(player, *root);
}

bool AiManager::IsBlockedByIdler(AbstractMoveable& player, const AbstractMoveable& station) const
{
    // On maps with platforms a ride would pass for being stuck.
    const PolyPathFindingManager& paths = *PolyPathFindingManager::Instance();
    const ChefRecord* const record = mChefs.Find(player.GetGuid());
    // Records are created only for players' guids, so finding one is what makes the cast to Player
    // valid. It must stay the first test.
    if (!record || !static_cast<Player&>(player).HasContent() || paths.Links().HasLinks())
        return false;

    // With a threshold of 300 this holds from 151 steps after the lift until the next detection
    // renews liftFrame, and then it pauses again.
    const bool isLongStuck = record->IsStuck() && CurrentStep() - record->liftFrame > mCheckBehaviorThreshold / 2;
    Player* const mate = record->mate;
    if (!isLongStuck || Condition::CheckTargetIsRobot(mate) || !HasLongRested(mate))
        return false;

    const auto isTaken = [&](FPVector2 place)
    { return FPVector2::Distance(mate->Position().ToXZ(), place) < mate->Radius(); };
    const auto places = paths.GetReachPos(station.GetGuid(), &player);
    // The test for empty is needed because all_of is true for an empty list, which would make a
    // station without places count as blocked.
    return !places.empty() && std::ranges::all_of(places, isTaken);
}

void AiManager::GetPlayerTables(AbstractMoveable* player, std::vector<AbstractContainer*>& tables) const
{
    // Cleared before the null check, so a missing player yields an empty list and not the caller's
    // old entries.
    tables.clear();
    if (player)
        PolyPathFindingManager::Instance()->GetTables(player, tables);
}

void AiManager::KeepIfNearer(Nearest& nearest, AbstractMoveable* candidate, AbstractMoveable* player)
{
    Station* const root = As<Station>(candidate->GetRoot());
    // Also stops a root that is not a station, since As then gives null and CheckCanReach answers
    // false. The lines below rely on it.
    if (!CheckCanReach(player, root))
        return;
    const FP distance = FPVector::DistanceSq(root->Position(), player->Position());
    // Squared distances give the same order without a square root. The strict comparison keeps the
    // earlier of equals: of 9, 4 and 4 the second candidate wins.
    if (distance < nearest.distance)
        nearest = {candidate->GetGuid(), distance};
}

void AiManager::MovementFiltrate(std::vector<AbstractMoveable*>& moves, Player* player) const
{
    const PolyPathFindingManager& paths = *PolyPathFindingManager::Instance();
    PooledList<const PathPolygon*> areas;
    paths.GetTablePoly(player, areas);

    const auto inArea = [&](AbstractMoveable* object)
    {
        return std::ranges::any_of(areas,
                                   [&](const PathPolygon* area)
                                   {
                                       const auto* const tables = mTableAreas.Find(area);
                                       return tables && std::ranges::count(*tables, object->GetRoot()) > 0;
                                   });
    };
    // The area is tested first, so the path finder is asked only about objects that lie in one of
    // the chef's table areas.
    const auto approachable = [&](AbstractMoveable* object)
    { return inArea(object) && !paths.GetReachPos(object->GetRoot()->GetGuid(), player).empty(); };

    // Must come first, because both tests dereference the objects.
    std::erase(moves, nullptr);
    if (std::ranges::any_of(moves, approachable))
    {
        // Only this case turns the order around: if A and C of A, B, C can be approached, the list
        // becomes C, A. Objects merely in the area are kept in order and used only when none can
        // be approached.
        std::erase_if(moves, std::not_fn(approachable));
        std::reverse(moves.begin(), moves.end());
    }
    else if (std::ranges::any_of(moves, inArea))
        std::erase_if(moves, std::not_fn(inArea));
}

} // namespace brigade
