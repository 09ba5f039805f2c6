#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/DeathTriggerType.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "data/BattleStatistics.h"
#include "fixedpoint/FP.h"

#include <vector>

namespace brigade
{

/// Which of a player's totals an observer is shown.
enum class OBRecordType : int
{
    COOK = 0,
    CUT = 1,
    ORDER = 2
};

/// An order that a player served.
struct OrderInfo
{
    int formulaId = 0;
    FP tipValue;
    FP score;
};

/// A customer won in a customer race.
struct WinCustomer
{
    static constexpr int AllElements = -1;

    Team team = Team::NoTeam;
    int round = 0;
    int currRoundTime = 0;     ///< seconds since the race began
    int currRoundLeftTime = 0; ///< seconds left of the round
    int elementCount = 0;      ///< how many elements of the order the team revealed, or AllElements
};

/// The uses of a chef's current skill, each as the seconds that were left on the stage clock.
struct SkillTimes
{
    int id = 0;
    std::vector<int> castTimes;
    std::vector<int> hitTimes;
};

/// What a player put into bins.
struct PourContentInfo
{
    int totalCount = 0;
    int overCookFoodCount = 0;
};

/// What is recorded of a player.
struct PlayerRecord
{
    // Cooking.
    OrderedMap<int, int> getFoodInBox; ///< by element
    OrderedMap<int, int> useCooker;    ///< by utensil row
    OrderedMap<int, int> useStation;   ///< by station type
    OrderedMap<int, IdAndCount> chops; ///< by source element: its food type and the count
    std::vector<int> chopFinishTimes;  ///< stage times, as are the other lists of times
    std::vector<int> washPlateTimes;
    int cookingCredits = 0; ///< elements put in to cook, and work done on the foods that the player took first
    int takeSourceFood = 0;
    int chopFood = 0;
    int mixFood = 0;
    int takeCookFood = 0;
    PourContentInfo pour;

    // Serving.
    std::vector<OrderInfo> finishedOrders;
    std::vector<int> finishOrderTimes;
    std::vector<WinCustomer> winCustomers;
    int score = 0;
    int ordersInLastMinute = 0;
    int scoreInLastMinute = 0;
    int robToServe = 0;
    int goldenCoins = 0;
    int luckyCatOrders = 0;
    int orderNeedPlate = 0;
    int errorOrders = 0;

    // Skills and deaths.
    SkillTimes skill;
    OrderedMap<DeathTriggerType, int> deaths;
    int stepOnBananaPeel = 0;
    int stepOnHoney = 0;
    int skillChopChargeValue = 0;
    int skillSendChargeValue = 0;

    // Presence, in seconds.
    std::vector<int> offlinePeriods;
    std::vector<int> hangUpPeriods;
    int aiTrusteeshipTime = 0;
    int noOperationTime = 0;
    int quickChats = 0; ///< a count
};

/// What is recorded under a chef's guid.
struct ChefRecord
{
    int putDirtyPlates = 0;
    int takeCleanPlates = 0;
    OrderedMap<ContainerType, int> failedToPut;
    OrderedMap<ContainerType, int> failedToTake;
};

/// What is recorded of a team.
struct TeamRecord
{
    int orderOverTime = 0;
    int overCook = 0;
    int scoreCatchUp = 0;
    int robBehaviour = 0;
};

} // namespace brigade
