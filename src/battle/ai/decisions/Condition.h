#pragma once

#include "battle/ai/decisions/IdleType.h"
#include "battle/ai/queries/AiFilters.h"
#include "battle/types/ContainerType.h"
#include "battle/types/ElementGroup.h"
#include "battle/types/EntityType.h"
#include "battle/types/KitchenUtensilState.h"
#include "battle/types/PlayerStateType.h"
#include "battle/types/TalentSkillType.h"
#include "fixedpoint/FPVector.h"

#include <span>
#include <string_view>

namespace brigade
{

class AbstractMoveable;

/// The kinds of state that a chef can be asked for.
enum class AI_BuffType : int
{
    None = 0,
    Buff = 1,
    Debuff = 2
};

/// The yes-or-no tests of the behaviour trees. An int that names an object is its guid. A missing chef, a missing
/// object or one of the wrong kind makes a test false. Those marked "traced" feed the state hash: only the step may
/// ask them.
class Condition
{
public:
    /// The id of the state that marks an order which the princess favours.
    static constexpr int PRINCESS_ORDER = 35;

    /// The id of the bubble skill's missile.
    static constexpr std::string_view MISSILE_BUBBLE = "Bubble";

    /// Traces the start of a battle; the tests keep nothing.
    static void Clear();

    // Targets, places and states

    /// Traced.
    static bool CheckTargetExist(int target);

    /// Knows foods and containers.
    static bool CheckTargetTypeIs(int guid, EntityType type);

    /// A cooker, not a plate.
    static bool CheckTargetIsUtensil(int guid);

    /// A station that cooks without a utensil, such as an oven.
    static bool CheckTargetCooksItself(int guid);

    static bool CheckTargetPlateTypeIs(int guid, AI_PlateType type);
    static bool CheckTargetIsRobot(AbstractMoveable* target);
    static bool CheckTargetContainerIsEmpty(int container);

    /// Whether the outermost holder is such a container; NoType stands for any.
    static bool CheckRootType(int guid, ContainerType type);

    static bool CheckAreaType(AbstractMoveable* player, int target, AI_AreaType area);

    /// Whether the chef's work areas contain the target's, or the other way round. Traced.
    static bool CheckIsInSameWorkArea(AbstractMoveable* player, int target);

    /// False for a chef and for what a chef carries. Traced.
    static bool CheckCanReachTarget(AbstractMoveable* player, int target);

    /// Whether the chef can reach any such station of its side. Traced.
    static bool CheckCanReachTargetContainer(AbstractMoveable* player, ContainerType type);

    /// A chopping board counts as working while somebody works at it.
    static bool CheckWorkingStateIs(int target, KitchenUtensilState state);

    /// Whether a cooker stands where it cooks, or is a station that cooks by itself.
    static bool CheckUtensilOnCookerStation(AbstractMoveable* player, int cooker);

    /// Whether a point is set and lies on walkable floor.
    static bool CheckPointValid(FPVector point);

    // Foods and orders

    static bool CheckIsSourceFood(int food);

    /// Only raw foods have a group.
    static bool CheckFoodElementGroup(int food, ElementGroup group);

    /// Whether a food that is no longer raw must still be cut.
    static bool CheckFoodNeedCut(AbstractMoveable* player, int food);

    /// Whether food waits to be cut on a board at which nobody works.
    static bool CheckChoppingBoardNeedCut(AbstractMoveable* player, int board);

    static bool CheckElementIsNeededByOrder(AbstractMoveable* player, int food);

    /// Whether the food completes an order, and no earlier order could still grow from it.
    static bool CheckFoodCanServe(AbstractMoveable* player, int food);

    static bool CheckFoodIsLuckCatOrderFood(AbstractMoveable* player, int food);

    /// Whether the princess favours the first order that the food completes. Traced.
    static bool CheckFoodOrderIsPrincessOrder(AbstractMoveable* player, int food);

    static bool CheckCanTakeASourceFoodFromTarget(int target, int element);

    /// Whether two foods can be put together, and an order wants that.
    static bool CheckElementCanMix(AbstractMoveable* player, int food, int secondFood);

    /// Whether adding the food to the container's would make something that no order still needs.
    static bool CheckCanMakeExcessFood(AbstractMoveable* player, int container, int food);

    /// Whether the container takes the content, and nothing is wasted by that.
    static bool CheckCanPutTo(AbstractMoveable* player, int content, int container);

    static bool CheckCanPickUpTarget(AbstractMoveable* player, int target);
    static bool CheckHaveOrder(AbstractMoveable* player);
    static bool CheckHasOrderLeftTimeLessThan(AbstractMoveable* player, int milliseconds);

    /// Whether some order has less than that fraction of its time left.
    static bool CheckHasOrderLeftTimeXTimesLeftThanOrderTime(AbstractMoveable* player, int numerator, int denominator);

    /// Whether some order has waited longer than that.
    static bool CheckHasOrderTimeBiggerThan(AbstractMoveable* player, int milliseconds);

    /// Whether the handicap lets the chef serve, and a customer table would pay for it. Traced.
    static bool CheckCanServe(AbstractMoveable* player);

    /// Whether the team mate needs a plate, cannot reach one, and could be handed one.
    static bool CheckNeedPassPlate(AbstractMoveable* player);

    /// Whether a slot machine is free and the team can pay.
    static bool CheckCanShakeSlotMachine(AbstractMoveable* player);

    /// The price of one pull; 0 in other fight modes.
    static int SlotMachineCost();

    // The chef's state and skills: all traced

    static bool CheckPlayerState(AbstractMoveable* player, PlayerStateType state);
    static bool CheckPlayerHasBuffType(int player, AI_BuffType type);
    static bool CheckPlayerHasStateInst(int player, std::string_view stateId);
    static bool CheckIsSkillInCd(int player);

    /// Whether one of the skills blows bubbles, and a bubble is flying.
    static bool CheckNeedDealBubble(std::span<const TalentSkillType> skills);

    /// Draws from the team's random stream whether the chef wanders now.
    static bool CheckPlayerNeedIdle(AbstractMoveable* player, IdleType type);

    // Ways and directions

    /// Whether the chef could dash that far ahead without meeting a station or leaving the floor.
    static bool CheckHasDistance(AbstractMoveable* player, int distance);

    /// Whether the straight line to a target passes no food of the chef's team.
    static bool CheckNoAllyFoodInPath(AbstractMoveable* player, int target);

    /// The same for utensils.
    static bool CheckNoAllyUtensilInPath(AbstractMoveable* player, int target);

    /// Whether no team mate stands in the next stretch of the chef's way.
    static bool CheckNoTeamMateInPath(AbstractMoveable* player, int distance);

    /// Whether the chef faces the target, within about six degrees.
    static bool CheckTargetIsInFront(int player, int target);
};

} // namespace brigade
