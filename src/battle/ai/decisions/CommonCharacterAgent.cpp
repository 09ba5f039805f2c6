/*
 * Binds the names used in behaviour trees to C++ functions and runs one character's trees on top
 * of that binding. The Add... functions fill a vocabulary with enumerations and operations,
 * MakeVocabulary joins them, and Trees() parses the built-in trees against the result once for all
 * agents. An agent then keeps its own values in numbered slots, which SlotOf finds by field name.
 * The setters write those slots, so the trees read what the rest of the battle code has set. The
 * list of skills is the exception: it is shared by all agents.
 */
#include "battle/ai/decisions/CommonCharacterAgent.h"

#include "battle/ai/decisions/Action.h"
#include "battle/ai/decisions/AdamAgent.h"
#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/decisions/Function.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/ai/queries/AiUtensil.h"
#include "battle/ai/trees/TreeVocabulary.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

/// Trees name battle objects by their guids; one that is gone, or of another kind, arrives as null.
template <class Kind>
struct TreeArgument<Kind*>
{
    using Written = int;

    // Operations can ask for a typed pointer while the trees hold only an int, and the lookup
    // happens here. Since the result can be null, the table entries below test a chef that the
    // trees pass before they use it. The specialisation has to stand ahead of the tables, because
    // it must be declared before anything instantiates it.
    static Kind* From(TreeAgent& /*agent*/, int guid) { return AiExtension::Get<Kind>(guid); }
};

namespace
{

// An agent ends with its owner, so an operation that is added "for the owner" always gets one. A parameter without a
// name is one that the trees pass and nothing reads.
using Chef = AbstractMoveable*;
using Guids = std::vector<int>;

// Registers each enumeration under its C++ name, with its enumerators as pairs of text and number.
// The text comes from the enumerator itself, so renaming one in C++ also renames it for the trees.
void AddEnumerations(TreeVocabulary& words)
{
// clang-format off
#define M(member) {#member, static_cast<int>(Enum::member)}
// The braces give each line its own scope, so that Enum can stand for a different type every time
// and M can cast through it. M(Exchange) in the first line becomes {"Exchange",
// static_cast<int>(AI_AreaType::Exchange)}.
#define ENUM(Name, ...) { using Enum = Name; words.AddEnum<Name>(#Name, {__VA_ARGS__}); }
    ENUM(AI_AreaType, M(None), M(Exchange), M(Normal), M(Customer))
    ENUM(AI_BuffType, M(None), M(Buff), M(Debuff))
    ENUM(AI_CampType, M(None), M(Ally), M(Enemy), M(Neutral), M(Ally_Neutral))
    ENUM(AI_EmptyType, M(None), M(Empty), M(Full))
    ENUM(AI_PlateType, M(None), M(Clean), M(Dirty))
    ENUM(AI_ReachableType, M(None), M(Can), M(Canot))
    ENUM(ContainerType, M(Bin), M(ChoppingBoard), M(Convey), M(CustomerTable), M(FoodBasket), M(FoodSlotMachine),
         M(LuckyCat), M(PlateTable), M(Player), M(Sink), M(Table))
    ENUM(ElementGroup, M(Vegetable), M(Seafood), M(Meat), M(Other))
    ENUM(EntityType, M(Food), M(Table), M(FoodBox), M(Convey), M(Plate), M(ChoppingBoard), M(Player),
         M(FoodSteamer), M(FishingRod), M(HugeFood))
    ENUM(FightMode, M(ScoreRace), M(CustomerRace), M(LiveRace), M(Endless), M(SlotMachine), M(Pve))
    ENUM(IdleMainType, M(GameStart), M(PickUp), M(CutFinish), M(MixInPlate), M(PutToCooker), M(None))
    ENUM(IdleType, M(GameStart), M(PickUpFood), M(PickUpPlate), M(PickUpCooker), M(CutFinish), M(MixInPlate),
         M(PutToCooker))
    ENUM(KitchenUtensilState, M(Idle), M(Working), M(Stop), M(Complete), M(Warning), M(OverCooked))
    ENUM(PlayerStateType, M(Cut), M(Fishing))
    ENUM(TalentSkillType, M(Sprint), M(WaterGun), M(Rope), M(Potatochips), M(FreeWind), M(EquipmentUpgrades),
         M(Sandstorm), M(StealingPoints), M(Bat), M(Dancing), M(Ink), M(Jellyfish), M(Cowboy), M(Catpaw), M(Refused),
         M(Knife), M(Overload), M(Icechain), M(Thor), M(Wolf), M(Princess), M(Broccoli), M(GenerateFood))
#undef ENUM
#undef M
    // clang-format on
}

// The operations are tables, one to a line.
// clang-format off

void AddArithmeticAndLists(TreeVocabulary& words)
{
    using States = std::vector<KitchenUtensilState>;
    using Types = std::vector<ContainerType>;

    // The unary plus turns a lambda without captures into a plain function pointer, the same form
    // as the entries that give the address of a named function. Its parameter list is therefore
    // the signature that the trees have to match.
    words.Add("CalcAdd", +[](int a, int b) { return a + b; });
    words.Add("CalcSub", +[](int a, int b) { return a - b; });
    words.Add("CalcMut", +[](int a, int b) { return a * b; });
    // Fails whatever the state of the battle, so a tree can use it to force a branch to fail.
    words.Add("False", +[] { return TreeStatus::Failure; });
    // Accepts its three arguments and drops them, so trees that contain it still parse and run
    // without any output.
    words.Add("Print", +[](int, std::string_view, int) {});
    words.Add("GetIntArrayCount", +[](const Guids& list) { return static_cast<int>(list.size()); });
    words.Add("DoSortByFoodElementCount", &AiFood::SortFoodArrayByElementCountAscending);
    // Appends through the reference without looking for duplicates: a state added twice is in the
    // list twice. A tree that fills the same list again has to clear it first, or the earlier
    // states still count. The list of container types works the same way.
    words.Add("AddKitchenUtensilState", +[](States& list, KitchenUtensilState state) { list.push_back(state); });
    words.Add("ClearKitchenUtensilStateList", +[](States& list) { list.clear(); });
    words.Add("AddContainerType", +[](Types& list, ContainerType type) { list.push_back(type); });
    words.Add("ClearContainerList", +[](Types& list) { list.clear(); });
}

// Two kinds of entry are mixed here. With Add, the trees pass every argument, including the chef
// if there is one; with AddForOwner, the first parameter is the agent's own character. Changing an
// entry from one to the other changes the arguments that its calls in the trees must have.
void AddConditions(TreeVocabulary& words)
{
    // Targets and places
    words.Add("CheckTargetExist", &Condition::CheckTargetExist);
    words.Add("CheckTargetTypeIs", &Condition::CheckTargetTypeIs);
    words.Add("CheckTargetIsUtensil", &Condition::CheckTargetIsUtensil);
    words.Add("CheckTargetCooksItself", &Condition::CheckTargetCooksItself);
    words.Add("CheckTargetPlateTypeIs", &Condition::CheckTargetPlateTypeIs);
    words.Add("CheckTargetContainerIsEmpty", &Condition::CheckTargetContainerIsEmpty);
    words.Add("CheckRootIs", &Condition::CheckRootType);
    words.Add("CheckWorkingStateIs", &Condition::CheckWorkingStateIs);
    words.Add("CheckUtensilOnCookerStation", &Condition::CheckUtensilOnCookerStation);
    words.Add("CheckPointAvalible", &Condition::CheckPointValid);
    words.AddForOwner("CheckAreaType", &Condition::CheckAreaType);
    words.AddForOwner("CheckCanReachTarget", &Condition::CheckCanReachTarget);
    words.AddForOwner("CheckCanReachTargetContainer", &Condition::CheckCanReachTargetContainer);
    // The trees pass a number ahead of the target that is not used. It has to stay in the
    // parameter list, or the target would be read from the wrong position.
    words.AddForOwner("CheckCanPickUp", +[](Chef chef, int, int target)
        { return Condition::CheckCanPickUpTarget(chef, target); });

    // Foods
    words.Add("CheckIsSourceFood", &Condition::CheckIsSourceFood);
    words.Add("CheckFoodElementGroup", &Condition::CheckFoodElementGroup);
    words.Add("CheckFoodNeedCut", &Condition::CheckFoodNeedCut);
    words.Add("CheckChoppingBoardNeedCut", &Condition::CheckChoppingBoardNeedCut);
    words.Add("CheckCanTakeASourceFoodFromTarget", &Condition::CheckCanTakeASourceFoodFromTarget);
    words.Add("CheckCanPutTo", &Condition::CheckCanPutTo);
    // The chef comes from the trees and may be null. The && then answers false before the query is
    // called, and the next two entries do the same.
    words.Add("CheckFoodCanMixInTargetContainer", +[](Chef chef, int container, int food)
        { return chef && AiTool::CheckFoodCanMixInTargetContainer(chef, container, food); });
    words.Add("CheckIsFoodActionStation", +[](Chef chef, int food, int station, int order)
        { return chef && AiStation::CheckIsFoodActionStation(chef, food, station, order); });
    words.Add("CheckNeedAction", +[](Chef chef, int element, int order)
        { return chef && AiTool::CheckNeedAction(chef, element, order); });
    words.AddForOwner("CheckElementCanMix", &Condition::CheckElementCanMix);
    words.AddForOwner("CheckCanMakeExcessFood", &Condition::CheckCanMakeExcessFood);
    words.AddForOwner("CheckCookerCanDishUpByPlate", &AiUtensil::CheckCookerCanDishUpByPlate);
    words.AddForOwner("CheckNeedPassPlate", &Condition::CheckNeedPassPlate);
    words.AddForOwner("CheckCleanPlatesAreBuried", &AiPlate::CheckCleanPlatesAreBuried);

    // Orders
    words.Add("CheckCanServe", &Condition::CheckCanServe);
    words.Add("CheckFoodOrderIsPrincessOrder", &Condition::CheckFoodOrderIsPrincessOrder);
    words.Add("CheckHasOrderLeftTimeLessThan", &Condition::CheckHasOrderLeftTimeLessThan);
    words.Add("CheckHasOrderTimeBiggerThan", &Condition::CheckHasOrderTimeBiggerThan);
    // The trees give the chef last and the condition wants it first, so the lambda reorders the
    // arguments. Numerator and denominator keep their order; both are ints, so the compiler would
    // not notice if they were exchanged.
    words.Add("CheckHasOrderLeftTimeXTimesLeftThanOrderTime", +[](int numerator, int denominator, Chef chef)
        { return Condition::CheckHasOrderLeftTimeXTimesLeftThanOrderTime(chef, numerator, denominator); });
    words.AddForOwner("CheckHaveOrder", &Condition::CheckHaveOrder);
    words.AddForOwner("CheckElementIsNeededByOrder", &Condition::CheckElementIsNeededByOrder);
    words.AddForOwner("CheckFoodCanServe", &Condition::CheckFoodCanServe);
    words.AddForOwner("CheckFoodIsLuckCatOrderFood", +[](Chef chef, int, int food)
        { return Condition::CheckFoodIsLuckCatOrderFood(chef, food); });
    words.AddForOwner("CheckCanShakeSlotMachine", &Condition::CheckCanShakeSlotMachine);

    // Chefs and skills
    words.Add("CheckIsRobot", &Condition::CheckTargetIsRobot);
    words.Add("CheckPlayerInState", &Condition::CheckPlayerState);
    words.Add("CheckPlayerHasBuffType", &Condition::CheckPlayerHasBuffType);
    words.Add("CheckPlayerHasStateInst", &Condition::CheckPlayerHasStateInst);
    // Passes the skill list that all agents share and not the skill of one chef, so the answer can
    // change when SetSkill is called for another agent.
    words.Add("CheckNeedDealBubble", +[]
        { return Condition::CheckNeedDealBubble(CommonCharacterAgent::gPlayerSkills); });
    words.Add("CheckNoAllyFoodInPath", &Condition::CheckNoAllyFoodInPath);
    words.Add("CheckNoAllyUtensilInPath", &Condition::CheckNoAllyUtensilInPath);
    words.AddForOwner("CheckNoTeamMateInPath", &Condition::CheckNoTeamMateInPath);
    words.AddForOwner("CheckHasDistance", &Condition::CheckHasDistance);
    words.AddForOwner("CheckIsSkillInCD", &Condition::CheckIsSkillInCd);
    // Calls a method on the chef without a null test, which holds only because the entry is added
    // for the owner.
    words.AddForOwner("CheckFitSkillCondition", +[](Chef chef) { return chef->CheckReleaseCondition(false); });
    words.AddForOwner("CheckPlayerNeedIdle", &Condition::CheckPlayerNeedIdle);
    words.AddForOwner("CheckHasLongRested", +[](Chef chef) { return AiManager::Instance()->HasLongRested(chef); });
    words.AddForOwner("CheckHasLongStoodIdle", +[](Chef chef)
        { return AiManager::Instance()->HasLongStoodIdle(chef); });
    words.AddForOwner("CheckHasHumanMate", +[](Chef chef) { return AiManager::Instance()->HasHumanMate(chef); });
}

// The quoted name is what a tree has to write and the function beside it is what runs; the two
// need not be spelled alike. Changing a quoted name means changing the trees that use it too.
void AddActions(TreeVocabulary& words)
{
    words.AddForOwner("GoToPoint", &Action::GotoPoint);
    words.AddForOwner("GotoStation", &Action::GotoStation);
    words.AddForOwner("GotoTarget", &Action::GotoTarget);
    words.AddForOwner("StopMove", &Action::StopMove);
    words.AddForOwner("DoLookAtTarget", &Action::LookAtTarget);
    words.AddForOwner("SetRotation", &Action::SetRotation);
    words.AddForOwner("PickUpSourceFood", &Action::PickUpSourceFood);
    words.AddForOwner("PickUpTarget", &Action::PickUpTarget);
    words.AddForOwner("PutDown", &Action::PutDown);
    words.AddForOwner("Pour", &Action::Pour);
    words.AddForOwner("Mix", &Action::Mix);
    words.AddForOwner("DishUp", &Action::DishUp);
    words.AddForOwner("Serve", &Action::Serve);
    words.AddForOwner("Cut", &Action::Cut);
    // As with CheckCanPickUp, the number before the target is accepted and dropped.
    words.AddForOwner("DoCutHugeFood", +[](Player* chef, int, int target)
        { return Action::CutHugeFood(chef, target); });
    words.AddForOwner("Fishing", &Action::Fishing);
    words.AddForOwner("ShakeSlotMachine", &Action::ShakeSlotMachine);
    words.AddForOwner("DoClickButton", &Action::ClickButton);
    words.AddForOwner("DoCastSkill", &Action::CastSkill);
    words.AddForOwner("TriggerSkill", &Action::TriggerSkill);
    words.AddForOwner("CallDealSkillInfluence", &Action::TriggerDealSkillInfluence);
    words.AddForOwner("DeaAwoidlBubble", &Action::DealDodgeBubble);
    words.AddForOwner("SetAvoidThroStation", &Action::SetAvoidThorStation);
    words.AddForOwner("Idle", &Action::Idle);
    words.AddForOwner("StopIdle", &Action::StopIdle);
    // Added without the owner, unlike its neighbours, so whatever the function takes is passed by
    // the trees.
    words.Add("WaitPlayerReborn", &Action::WaitPlayerReborn);
    words.AddForOwner("ResetToBegining", +[](Chef chef) { chef->AIComponent()->Reset(); });

    // Notes for the AI manager
    words.AddForOwner("RecordAiDoSomething", +[](Player* chef)
        { AiManager::Instance()->RecordPlayerDoSomething(chef); });
    // Takes the chef as a bare guid, because the manager wants numbers here. The trees name the
    // cooker last and the manager takes it first; as both are ints, a wrong order would compile
    // and record the wrong pair. The entry that ends the warning swaps them in the same way.
    words.AddForOwner("BeginProcessPotWarning", +[](int chef, int cooker)
        { AiManager::Instance()->RecordProcessCookerWarningPlayerStart(cooker, chef); });
    words.AddForOwner("EndProcessPotWarning", +[](int chef, int cooker)
        { AiManager::Instance()->RecordProcessCookerWarningPlayerFinish(cooker, chef); });
    // Here the chef is passed on as a Player and comes first, so the order of the arguments does
    // not change, unlike in the two entries above.
    words.AddForOwner("BeginTakeSourceFood", +[](Player* chef, int element)
        { AiManager::Instance()->RecordPlayerTakeSourceFoodBegin(chef, element); });
    words.AddForOwner("EndTakeSourceFood", +[](Player* chef, int element)
        { AiManager::Instance()->RecordPlayerTakeSourceFoodEnd(chef, element); });

    // The keeper of the bonfires
    words.Add("DealClick", &AdamAgent::DealClick);
    words.Add("GetBornFires", &AdamAgent::GetBornFires);
    words.Add("GetPutBonFireIdleTime", &AdamAgent::GetPutBonFireIdleTime);
    words.Add("GetPutBonFireDelta", &AdamAgent::GetPutBonFireDelta);
}

void AddStationQueries(TreeVocabulary& words)
{
    using Area = AI_AreaType;
    using Camp = AI_CampType;
    using Empty = AI_EmptyType;
    using Reach = AI_ReachableType;
    using Types = std::span<const ContainerType>;

    // The braces pack the four choices into one filter by position: empty, area, reach, camp. The
    // entries below follow the same order, so a new one must keep it too. Without a chef the
    // answer is 0, the value that also stands for no object.
    words.Add("GetStation", +[](Chef chef, ContainerType type, Empty empty, Area area, Reach reach, Camp camp)
        { return chef ? AiStation::GetStation(chef, type, {empty, area, reach, camp}) : 0; });
    words.Add("GetCookingStations",
        +[](Chef chef, Empty empty, std::span<const KitchenUtensilState> states, Types types, Guids& found)
        {
            // Emptied before the chef is tested, so that a null chef leaves an empty list and not
            // the finds of an earlier call.
            found.clear();
            if (chef)
                AiStation::GetCookingStations(chef, empty, states, types, found);
        });
    words.Add("GetAEmptyTable", &Function::GetAEmptyStationCanPutTo);
    words.Add("GetRandomEmptyTable", &Function::GetRandomEmptyTable);
    // Answers 0 without searching, so a tree that asks for such a table is told that there is
    // none.
    words.Add("GetTableNoThroInfluence", +[] { return 0; });
    words.AddForOwner("GetStations", +[](Chef chef, Empty empty, Area area, Reach reach, Camp camp, Guids& found)
        { AiStation::GetStations(chef, {empty, area, reach, camp}, found); });
    words.AddForOwner("GetTable", +[](Chef chef, Empty empty, Area area, Reach reach, Camp camp)
        { return AiStation::GetTable(chef, {empty, area, reach, camp}); });
    words.AddForOwner("GetTables", +[](Chef chef, Empty empty, Area area, Reach reach, Camp camp, Guids& found)
        { AiStation::GetTables(chef, {empty, area, reach, camp}, found); });
    // The trees write the working flag between reach and camp, but it is not part of the filter
    // and goes after it as an argument of its own.
    words.AddForOwner("GetChoppingBoard", +[](Chef chef, Empty empty, Area area, Reach reach, bool working, Camp camp)
        { return AiStation::GetChoppingBoard(chef, {empty, area, reach, camp}, working); });
    // The int between camp and the list is not used; it only keeps the list in the position where
    // the trees pass it.
    words.AddForOwner("GetChoppingBoards",
        +[](Chef chef, Empty empty, Area area, Reach reach, Camp camp, int, Guids& found)
        { AiStation::GetChoppingBoards(chef, {empty, area, reach, camp}, found); });
    words.AddForOwner("GetATableCanPutTargetFood", &AiStation::GetATableCanPutTargetFood);
    words.AddForOwner("GetATableWhitchContainsSorceFood", &AiStation::GetATableWhichContainsSourceFood);
    words.AddForOwner("GetAFoodBoxWhichCanGetElement", &AiStation::GetAFoodBoxWhichCanGetElement);
    words.AddForOwner("GetIntermediateStation", &AiStation::GetFoodActionTool);
    words.AddForOwner("GetEmptyElementActionTool", &AiStation::GetElementActionTool);
    words.AddForOwner("GetCookerEmptyCookStation", &AiUtensil::GetCookerEmptyCookStation);
    words.AddForOwner("GetCookerCanDishUpToServe", &AiUtensil::GetCookerCanDishUpToServe);
    words.AddForOwner("GetAUtensilNeedDishUp", &AiUtensil::GetAUtensilNeedDishUp);

    // These leave out what chefs carry.
    words.AddForOwner("GetContainers",
        +[](Chef chef, Types types, Empty empty, Area area, Reach reach, Camp camp, Guids& found)
        { AiTool::GetContainers(chef, types, {empty, area, reach, camp, false}, found); });
    // The fifth value of the filter, false, is what leaves out carried things. The station queries
    // above give four values and so keep the default of that member.
    words.AddForOwner("GetPlate", +[](Chef chef, AI_PlateType type, Empty empty, Area area, Reach reach, Camp camp)
        { return AiPlate::GetPlate(chef, type, {empty, area, reach, camp, false}); });
    words.AddForOwner("GetPlates",
        +[](Chef chef, AI_PlateType type, Empty empty, Area area, Reach reach, Camp camp, Guids& found)
        { AiPlate::GetPlates(chef, type, {empty, area, reach, camp, false}, found); });
}

// Entries that return a guid or an id use 0 for no result, and those that find several things
// write them into a list that the tree passes in.
void AddOtherQueries(TreeVocabulary& words)
{
    // Objects
    words.Add("GetParent", &Function::GetParent);
    words.Add("GetRoot", &Function::GetRoot);
    words.Add("GetTopContent", &Function::GetTopContent);
    words.Add("GetDistanceXZ", &Function::GetDistanceXz);

    // Foods
    words.Add("GetElementIdInContainer", +[](int container) { return AiTool::GetFoodIdInContainer(container); });
    words.Add("GetFoodFromTargetTableBySourceFoodId", &Function::GetFoodFromTargetTableBySourceFoodId);
    words.Add("GetFoodCanMixInTargetContainer", +[](Chef chef, int container)
        { return chef ? AiTool::GetFoodCanMixInTargetContainer(chef, container) : 0; });
    words.Add("GetUselessFoodInPlate", &Function::GetUselessFoodInPlate);
    // Drops the unused number and hands on only the list, which the function fills.
    words.AddForOwner("GetUselessFood", +[](Chef chef, int, Guids& found) { Function::GetUselessFood(chef, found); });
    words.AddForOwner("GetUselessFoodOnStation", +[](Chef chef, int)
        { return Function::GetUselessFoodOnStation(chef); });
    // The trees give camp, area, reach, while the filter declares area, reach, camp. Designated
    // initialisers must follow the order of declaration, so the names show which value goes where,
    // and a member that is not named keeps its default.
    words.AddForOwner("GetAllFood",
        +[](Chef chef, int, AI_CampType camp, AI_AreaType area, AI_ReachableType reach, Guids& found)
        { AiFood::GetAllFood(chef, {.area = area, .reach = reach, .camp = camp}, std::nullopt, found); });
    words.AddForOwner("GetAFoodOnConver", &AiStation::GetAFoodOnConvey);
    words.AddForOwner("GetFightForConveyFood", &AiFood::GetFightForConveyFood);
    words.AddForOwner("GetContainerCanMixTargetFood", &AiTool::GetContainerCanMixTargetFood);

    // Orders
    words.Add("GetOrderCount", +[](Chef chef)
        { return chef ? static_cast<int>(AiOrder::GetOrderList(chef).size()) : 0; });
    words.Add("GetFoodTragetOrder", +[](Chef chef, int food)
        {
            // Null has two causes here, a missing chef or a food without a target order, and both
            // reach the tree as order 0.
            const Order* const order = chef ? AiOrder::GetTargetOrder(chef, food) : nullptr;
            return order ? order->OrderId() : 0;
        });
    words.AddForOwner("GetSourceFoodCurrentOrderNeeded", +[](Chef chef, std::vector<int>& elementAndOrder)
        {
            // Makes exactly two zeroed entries before both are passed by reference; indexing an
            // empty vector would be undefined. The element ends up at index 0 and the order at
            // index 1, and whatever an earlier call left in the list is gone.
            elementAndOrder.assign(2, 0);
            return SuccessIf(AiOrder::GetSourceFoodCurrentOrderNeeded(chef, elementAndOrder[0], elementAndOrder[1]));
        });

    // Chefs and the stage
    words.Add("GetTeamMate", &AiTool::GetTeamMate);
    // The score belongs to the team, so any chef of that team gives the same number. A null chef
    // gives 0, which a team that has not scored may also have.
    words.Add("GetTeamScore", +[](Chef chef) { return chef ? TeamManager::Instance()->GetScore(chef->GetTeam()) : 0; });
    words.Add("GetFightMode", +[] { return LogicStageManager::Instance()->BattleMode(); });
    words.Add("GetStageElapsedTime", &Function::GetStageElapsedTime);
    words.AddForOwner("GetEnemy", &AiTool::GetEnemy);
    words.AddForOwner("GetIdleTime", &Function::GetIdleTime);
    // Asks for the owner as a Player, and an owner of another kind arrives as null, hence the test
    // and the 0. The division is done in fixed point and only its result becomes an int: a length
    // of 3000 gives 3.
    words.AddForOwner("GetSkillLength", +[](Player* chef)
        { return chef ? (chef->GetSkillLength() / FP(1000)).AsInt() : 0; });
}

// clang-format on

TreeVocabulary MakeVocabulary()
{
    // The enumerations go in ahead of the operations whose parameters use them. An operation added
    // to one of the five tables needs no further step here, but a new table has to be called
    // before the return.
    TreeVocabulary words;
    AddEnumerations(words);
    AddArithmeticAndLists(words);
    AddConditions(words);
    AddActions(words);
    AddStationQueries(words);
    AddOtherQueries(words);
    return words;
}

} // namespace

// The base class gets the shared trees first, and the first agent of all therefore pays for
// parsing them. Looking up the slot throws if the trees have no number called gotoTargetGuid, so
// such an agent is never created.
CommonCharacterAgent::CommonCharacterAgent(int owner) : TreeAgent(Trees()), mGotoTargetSlot(SlotOf("gotoTargetGuid"))
{
    // Written in the body because Field returns a reference into the storage of the base class,
    // which has to exist by then. Operations added for the owner depend on this guid.
    Field("owner") = owner;
}

const TreeLibrary& CommonCharacterAgent::Trees()
{
    // Both statics are built once, at the first call, and the language makes that hold for several
    // threads too. The vocabulary comes first because Parse needs it; as statics are destroyed in
    // reverse order, it also outlives the library. If Parse throws, the next call parses again
    // with the vocabulary that already exists.
    static const TreeVocabulary vocabulary = MakeVocabulary();
    static const TreeLibrary library = TreeLibrary::Parse(vocabulary, BuiltInTreeFields(), BuiltInTrees());
    return library;
}

void CommonCharacterAgent::SetEnabled(bool enabled)
{
    // The text has to match the name of the field letter for letter, or SlotOf throws. The bool is
    // stored as 1 or 0.
    Field("aiEnabele") = enabled;
}

void CommonCharacterAgent::SetSkill(TalentSkillType skill, int iqLevel)
{
    // These two values belong to this agent alone, while the list below is common to all. The
    // search keeps each skill single: two chefs with Sprint leave one entry. Giving a chef another
    // skill adds the new one and leaves the old one in the list.
    Field("playerSkillId") = static_cast<int>(skill);
    Field("playerSkillIqLevel") = iqLevel;
    if (std::find(gPlayerSkills.begin(), gPlayerSkills.end(), skill) == gPlayerSkills.end())
        gPlayerSkills.push_back(skill);
}

void CommonCharacterAgent::SetStageThresholds(int dirtyPlates, int sourceFoods)
{
    // Both thresholds are stored per agent, so a stage has to set them on each agent that should
    // follow them.
    Field("stageDirtyPlateThreshold") = dirtyPlates;
    Field("stageSourceFoodThreshold") = sourceFoods;
}

// Depends only on the shared library and not on an agent, so it can be static and run while an
// agent is still being constructed. The slot it finds is valid for all agents, which is why the
// constructor can keep one.
int CommonCharacterAgent::SlotOf(std::string_view name)
{
    const TreeVariable* const field = Trees().FindField(name);
    // A field that holds an object is refused like an unknown one, because callers use the slot
    // with Number. The name is copied into a string since a string_view cannot be appended to a
    // string with + here.
    if (!field || field->type->IsObject())
        throw std::invalid_argument("The trees have no number " + std::string(name));
    return field->slot;
}

} // namespace brigade
