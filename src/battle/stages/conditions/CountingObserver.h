#pragma once

#include "battle/stages/conditions/OverObserver.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace brigade
{

class Order;

/// Counts one kind of event of its team: all of them, or the most that fall within a window of time.
class CountingObserver final : public OverObserver
{
public:
    explicit CountingObserver(const OverCondition& condition);

    void Start() override;

private:
    void OnTeamEvent(Team team);
    void RecipeExpire(Order* order);
    void OnPlayerDeathHandle(int guid);
    void OnToBin(Team team);
    void OnTip(int tip, Team team);
    void GetFoodSource(Team team, int foodGuid, int time);
    void CutFood(uint64_t playerId, int time);
    void CookFood(int containerGuid, int time);
    void WashPlate(Team team, int time);
    void FinishOrder(Team team, bool inOrder, int time, int formulaId);

    bool IsTargetFood(int guid) const;
    void CountAt(int time);

    std::optional<int> mWindow;      ///< in milliseconds, both ends included
    std::vector<int> mTimes;         ///< of the events inside the window
    std::vector<int> mTargetFoodIds; ///< the raw foods whose taking counts
};

} // namespace brigade
