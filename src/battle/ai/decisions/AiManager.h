#pragma once

#include "battle/ai/decisions/BlackBoard.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"
#include "events/Subscription.h"
#include "fixedpoint/FPVector.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class AiComponent;
class Food;
class PathPolygon;
class Player;
class PlayerAiComponent;
class Station;

/// Runs the computer chefs inside the battle step. It ticks their components, watches for team mates who stop playing
/// and for robots that get nothing done, and keeps the records and caches that trees and queries share. All counters
/// are in steps.
class AiManager : public Singleton<AiManager>
{
public:
    // Life of a battle

    /// Starts the watches. Called when a battle is set up and again when it begins; always true.
    bool Init();

    /// Records the teams, table areas and work areas, once the chefs, the stations and the path finder exist.
    void InitCache();

    /// Switches on every component, those that still wait to become active included.
    void StartAi();

    /// Whether the battle has begun for computer chefs.
    bool HasStarted() const { return mStarted; }

    /// One step of all components. One of them, in turn, is ticked twice.
    void Update(FP deltaTime, int frameCount);

    /// Sets the counter that the trees' waits measure.
    void UpdateFrameCount(int frame);

    /// Empties the black boards.
    void RoundReset();

    /// Forgets the battle, and has the path finder forget it.
    void Clear() override;

    // Registration: it takes effect with the next update, and of two requests for one component the later wins

    void AddAiComponent(AiComponent* component);
    void RemoveAiComponent(AiComponent* component);

    /// Drops a component at once, because it is being destroyed.
    void ForgetAiComponent(AiComponent* component);

    // Teams

    /// Records who is whose team mate and enemy.
    void InitAiTeamMate();

    /// The other chef of a chef's team, or null.
    Player* GetTeamMate(int actorId) const;

    /// The chefs of all other teams, in reverse registry order.
    std::span<Player* const> GetEnemy(int actorId) const;

    /// The notes of a team's computer chefs.
    BlackBoard& GetBlackBoard(Team team);

    // Watches and work areas

    /// A seat's commands are about to run: its human is playing.
    void OnPlayerOption(Player* player);

    /// A chef has been silent for too long: its robot mate takes on all the team's work areas.
    void OnPlayerHangup(Player* player);

    /// A chef plays again: its robot mate moves to another work area.
    void OnPlayerExitHangup(Player* player);

    /// A human has stood in the robot's work area for too long: the robot moves to another.
    void OnPlayerEnterRobotWorkArea(Player* player);

    /// Lets a robot work in all areas of the player's team.
    void ExpandRobotWorkAreaToAllArea(Player* player, Player* robot);

    /// Sends a robot to the first area of the team in which the player does not stand.
    void GotoOtherWorkArea(Player* player, Player* robot);

    /// Whether a chef has been silent for too long.
    bool IsHangup(const Player* player) const;

    /// Whether a stuck robot is, for a while, free of its work area and of its limit of orders.
    bool IsmRemovePlayerRestrictions(const AbstractMoveable* player) const;

    /// Whether a chef has done no useful work, and got no command, for as long as the watches wait.
    bool HasLongRested(const AbstractMoveable* player) const;

    /// Whether a robot has stood in one place for so long, without work and with empty hands, that it finds no job.
    bool HasLongStoodIdle(const AbstractMoveable* player) const;

    /// Whether a chef's team mate is a player, even one for whom a robot stands in.
    bool HasHumanMate(const AbstractMoveable* player) const;

    /// Whether a station stands where the chef may work.
    bool IsInSameWorkArea(const AbstractMoveable* player, const AbstractMoveable* station) const;

    /// Whether the chef itself stands in its work area.
    bool IsInSelfWorkArea(const AbstractMoveable* player) const;

    // Records of the trees

    /// The chef has done useful work, so it is not stuck.
    void RecordPlayerDoSomething(const Player* player);

    /// A chef sets out to save the food in a cooker.
    void RecordProcessCookerWarningPlayerStart(int cookerId, int player);

    /// It is done with that; nothing happens when another chef has taken over.
    void RecordProcessCookerWarningPlayerFinish(int cookerId, int player);

    /// Whether somebody is saving that cooker.
    bool HasProcessCookerWarningPlayer(int cookerId) const;

    /// Whether the chef is saving some cooker.
    bool IsProcessingCookerWarning(const Player* player) const;

    /// Notes on the team's black board, for 300 steps at most, that a chef is fetching an element.
    void RecordPlayerTakeSourceFoodBegin(const Player* player, int element);

    /// Takes that note back.
    void RecordPlayerTakeSourceFoodEnd(const Player* player, int element);

    /// Takes back whatever a chef has claimed: the cookers, and the element.
    void DropClaims(const Player& player);

    // The kitchen

    /// Makes a group of exchange tables current; the index wraps around.
    void SwitchPathExchange(int index);

    /// Goes on to the next group, if `move`.
    void SwitchPathGroup(bool move);

    /// The exchange tables of the current group that belong to a team; empty for none.
    std::span<AbstractContainer* const> GetTeamExchangeTables(Team team) const;

    /// Whether a path leads to the station and the chef may work there; false for no station. The answer stands until
    /// the next update. A question from outside the step is not cached.
    bool CheckCanReach(AbstractMoveable* player, Station* station);
    /// The same, computed afresh.
    bool ComputeCanReach(AbstractMoveable& player, Station& station) const;

    /// Fills the list with the stations of the table areas in which the chef stands.
    void GetPlayerTables(AbstractMoveable* player, std::vector<AbstractContainer*>& tables) const;

    /// The guid of the first of the nearest objects whose root the chef can reach, or 0. Takes any list of pointers to
    /// battle objects.
    template <class List>
    int FilterTarget(const List& containers, AbstractMoveable* player)
    {
        Nearest nearest;
        for (auto* const candidate : containers)
            KeepIfNearer(nearest, candidate, player);
        return nearest.guid;
    }

    /// Narrows the list to what the chef can get at in its table areas; keeps all when nothing qualifies.
    void MovementFiltrate(std::vector<AbstractMoveable*>& moves, Player* player) const;

private:
    static constexpr size_t TeamCount = 5;

    struct Nearest
    {
        int guid = 0;
        FP distance = 2147483647;
    };

    /// What is known of one chef.
    struct ChefRecord
    {
        Player* mate = nullptr;
        std::vector<Player*> enemies;
        int lastOptionFrame = 0;
        bool hangup = false;
        std::optional<int> lastWorkFrame; ///< none before its first useful work
        int stupidCount = 0;
        bool restrictionsLifted = false;
        int liftFrame = 0;
        FPVector idlePlace; ///< where it stands without work, and since when
        int idleSinceFrame = 0;

        /// Whether it was found stuck and has done no useful work since. Finding it counts as work.
        bool IsStuck() const { return restrictionsLifted && lastWorkFrame == liftFrame; }
    };

    /// What is known of one team.
    struct TeamRecord
    {
        std::vector<int> workAreas; ///< the distinct masks where its chefs were born
        std::optional<int> sharedAreaFrames;
        std::vector<AbstractContainer*> exchangeTables;
        BlackBoard blackBoard;
    };

    struct ReachAnswer
    {
        const AbstractMoveable* player;
        const Station* station;
        bool reachable;
    };

    void ApplyRegistrations();
    void InitWorkAreas();
    void OnPlayerServe(Team team, Food* food, bool accepted);
    void WatchRobot(PlayerAiComponent& robot);
    void WatchSharedArea(Player& robot, Player& mate, bool sameArea);
    void WatchProgress(PlayerAiComponent& robot);
    void WatchIdling(const Player& robot);
    Player* RobotMateOfHuman(Player& player) const;
    /// Whether a robot has long been stuck with full hands, and an idle player stands where one gets at the station.
    bool IsBlockedByIdler(AbstractMoveable& player, const AbstractMoveable& station) const;
    void KeepIfNearer(Nearest& nearest, AbstractMoveable* candidate, AbstractMoveable* player);
    TeamRecord& RecordOf(Team team);
    const TeamRecord& RecordOf(Team team) const;

    std::vector<AiComponent*> mAiComponents; ///< in the order of ticking; null for one that was destroyed
    std::vector<AiComponent*> mWaitToAddAiComponents;
    std::vector<AiComponent*> mWaitToRemoveAiComponents;
    int mUpdateIndex = -1;
    bool mStarted = false;
    int mCheckBehaviorThreshold = 300; ///< how long the watches wait; 0 for no watch

    OrderedMap<int, ChefRecord> mChefs; ///< by guid
    std::array<TeamRecord, TeamCount> mTeams;
    OrderedMap<int, int> mProcessCookerWarningPlayer; ///< cooker to chef

    OrderedMap<const PathPolygon*, std::vector<AbstractContainer*>> mTableAreas;
    std::vector<std::vector<AbstractContainer*>> mExchangeTableCatch;
    int mPathGroupIndex = 0;
    std::vector<ReachAnswer> mFrameReachableCache;

    Subscription mServes;
    Subscription mCommands;
};

} // namespace brigade
