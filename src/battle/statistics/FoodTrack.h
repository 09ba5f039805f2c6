#pragma once

#include "battle/types/KitchenUtensilState.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"

#include <cstdint>
#include <span>
#include <vector>

namespace RES
{
class PB_ElementsModel;
}

namespace brigade
{

class AbstractContainer;
class Food;
class Player;

/// A count for each player id.
using PlayerCounts = OrderedMap<uint64_t, int>;

/// The history of a food: who took, cut, stole, passed, mixed and dished it, and the histories of all that was mixed
/// into it. It is part of the simulation: it draws, and end conditions hear its events. Taken with
/// `ClassPoolManager::Get<FoodTrack>()`; a handler is the guid of whoever acts, and counts only when that is a chef.
class FoodTrack
{
public:
    FoodTrack();

    /// Makes this the history of a food that has an element model.
    void SetBindFood(Food* food);

    /// Forgets everything, and goes back to the pool together with the merged histories.
    void Reset();

    /// The food is about to take another element model: credits a chop or a mix.
    void Rebind(Food* food, const RES::PB_ElementsModel* db, int handler);

    /// Takes over the history of a food that was mixed in; the caller detaches it from that food.
    void MixOtherFood(Food* otherFood, int handler);

    /// The food has moved into a container, which a chef may be holding.
    void ChangeParent(AbstractContainer* parent);

    /// The food is about to move into a container: credits taking it out when it is cooked.
    void PutTo(Food* food, AbstractContainer* container, int handler);

    /// A chef holds the food now: credits a first take, a steal or a pass.
    void SetCurrPlayer(Player* player);

    /// A chef has received the food, or a container that holds it.
    void PlayerPickUpFood(Food* food, Player* player);

    /// Notes a player who cuts the food.
    void AddCutter(uint64_t playerId);

    /// Credits a finished chop to the handler, or else to a cutter drawn from the food team's random stream.
    void RecorderChopFood(Food* food, int handler);

    /// Whether the food has finished cooking since this history last looked at it.
    bool CheckCookingDone(Food* food) const;

    /// How many of this history and the merged ones were stolen.
    int GetRobCount() const;

    /// Each adds one kind of credit, of this history and the merged ones, to the counts.
    void StatisticsTakeSourceFoods(PlayerCounts& counts) const { AddCredits(Work::TakeSource, counts); }
    void StatisticsChopFoods(PlayerCounts& counts) const { AddCredits(Work::Chop, counts); }
    void StatisticsMixFoods(PlayerCounts& counts) const { AddCredits(Work::Mix, counts); }
    void StatisticsTakeCookFoods(PlayerCounts& counts) const { AddCredits(Work::TakeCooked, counts); }
    void StatisticsPassCookFoods(PlayerCounts& counts) const { AddCredits(Work::Pass, counts); }

    /// The player who first took the food; 0 while nobody has.
    uint64_t InitPlayerId() const { return mState.initPlayerId; }

    /// The players who took it from another team.
    std::span<const uint64_t> RobberIds() const { return mState.robberIds; }

    /// The players who cut it, in the order in which they began.
    std::span<const uint64_t> CutterIds() const { return mState.cutterIds; }

    /// The histories of what was mixed in; they hold no further ones.
    std::span<FoodTrack* const> OldFoodTracks() const { return mState.oldFoodTracks; }

private:
    enum class Work
    {
        TakeSource,
        Chop,
        Mix,
        TakeCooked,
        Pass
    };

    struct Credit
    {
        uint64_t playerId;
        Work work;
    };

    /// Who holds the food, since its element model last changed.
    struct BindPeriod
    {
        uint64_t playerId = 0;
        Team team = Team::NoTeam;
        bool passCredited = false;
    };

    struct State
    {
        int foodId = 0;
        KitchenUtensilState foodWorkingState = KitchenUtensilState::Idle; ///< when it was last looked at
        uint64_t initPlayerId = 0;
        Team ownTeam = Team::NoTeam;
        BindPeriod bind;
        std::vector<uint64_t> robberIds;
        std::vector<uint64_t> cutterIds;
        std::vector<Credit> credits;
        std::vector<FoodTrack*> oldFoodTracks;
    };

    bool IsBindSameFood(Food* food) const;
    void CheckPlayerInitId(int handler);
    void CheckOwnPlayerId(uint64_t playerId, Team team);
    void CheckBindPlayerId(uint64_t playerId, Team team);
    void CheckTakeCookFood(Food* food, int handler);
    void RecorderTakeSourceFood(uint64_t playerId, Team team);
    void RecorderMixFood(int handler);
    uint64_t DrawCutter(Team team) const;
    void AddCredits(Work work, PlayerCounts& counts) const;

    State mState;
};

} // namespace brigade
