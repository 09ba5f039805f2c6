/*
 * Answers the conditions of a chart from the present state of the battle, from the events counted
 * by TutorialEventCounter, or from the scripts. Each call reads its chart arguments by index,
 * looks up the chef or station they name, and tests it; a chef or station that is not found gives
 * false. WaiteForSeconds also keeps a timer for each step id between calls, and Clear drops those
 * timers along with the counted events.
 */
#include "tutorial/TutorialCondition.h"

#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationCooker.h"
#include "battle/kitchen/stations/StationPlateTable.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/map/LatticeManager.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "platform/animation/CameraPath.h"
#include "platform/scene/SceneManager.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialEventCounter.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialManager.h"

#include <algorithm>

namespace brigade
{

namespace
{

Player* ChefOf(const ChartArguments& args)
{
    return TutorialHelper::GetPlayer(args.Int(0));
}

/// What the chef of the first argument holds, when it is a T.
template <class T>
T* HeldBy(const ChartArguments& args)
{
    const Player* const chef = ChefOf(args);
    return chef ? As<T>(chef->GetBottomContent()) : nullptr;
}

bool HoldsPlate(const ChartArguments& args, PlateState state)
{
    const UtensilPlate* const plate = HeldBy<UtensilPlate>(args);
    return plate && plate->GetPlateState() == state;
}

/// The station whose bounds cover a place, which need not be the first one of that cell.
Station* StationCovering(const ChartArguments& args, int i)
{
    return LatticeManager::Instance()->GetStationAtPoint(
        TutorialHelper::Vector2To3(TutorialHelper::ParseFPVector2_10(args, i)));
}

bool HasAllElements(const Food& food, const std::vector<int>& ids)
{
    // Each id has to occur at least once, and other elements do not matter. Ids 5, 5 are met by a
    // single 5, and an empty list by any food.
    return std::ranges::all_of(ids, [&](int id) { return std::ranges::count(food.ElementIds(), id) > 0; });
}

} // namespace

void TutorialCondition::Clear()
{
    sTimers.clear();
    TutorialEventCounter::ClearEvent();
}

bool TutorialCondition::WaiteForSeconds(const std::string& stepId, FP dt, Args args)
{
    // The first call for a step only creates its timer and does not subtract dt. With 1 second and
    // a dt of 0.5 the timer holds 1, 0.5 and 0, so the third call answers true; a time of 0 does
    // so on the first.
    const auto [timer, isNew] = sTimers.try_emplace(stepId, args.Seconds(0));
    if (!isNew)
        timer->second.Update(dt.AsFloat());
    if (!timer->second.IsOver())
        return false;
    // Without this, a step that is entered again would find its finished timer and pass at once.
    sTimers.erase(timer);
    return true;
}

bool TutorialCondition::TimeLeftLess(Args args)
{
    const AbstractStageMode* const mode = LogicStageManager::Instance()->RaceMode();
    // The argument is scaled by 100 in 64 bits, so a large one cannot overflow: 30 is compared as
    // 3000.
    return mode && mode->Seconds() < int64_t{args.Int(0)} * 100;
}

bool TutorialCondition::IsRoundNumber(Args args)
{
    const auto* const race = dynamic_cast<const CustomerRaceMode*>(LogicStageManager::Instance()->RaceMode());
    // In any other mode, or with none, the round counts as 1.
    return args.Int(0) == (race ? race->CurrentRound() : 1);
}

bool TutorialCondition::WaiteForClick()
{
    // While SkipDialog is set the counter is not asked.
    return TutorialManager::SkipDialog || TutorialEventCounter::GetEvent(EventViewToView::EVT_END_NPC_TALK);
}

bool TutorialCondition::WaitForSlot()
{
    return TutorialEventCounter::GetEvent(EventToView::EVT_PLAYER_SLOT);
}

bool TutorialCondition::WaiteForOrder()
{
    return TutorialEventCounter::GetEvent(EventToView::EVT_NEW_ORDER);
}

bool TutorialCondition::OrderFinish()
{
    return TutorialEventCounter::GetEvent(EventToLogic::EVT_FINISH_ORDER);
}

bool TutorialCondition::WaiteForReleaseSkill()
{
    return TutorialEventCounter::GetEvent(EventToView::EVT_BUTTON_B_DOWN);
}

bool TutorialCondition::WaiteForPlayerOpt()
{
    return TutorialEventCounter::GetEvent(EventToView::EVT_PLAYER_OPTION);
}

bool TutorialCondition::WaiteForEvent(Args args)
{
    return TutorialEventCounter::GetEvent(args.Int(0));
}

bool TutorialCondition::PlayerInRect(Args args)
{
    const Player* const chef = ChefOf(args);
    const FPVector2 min = TutorialHelper::ParseFPVector2_10(args, 1);
    const FPVector2 max = TutorialHelper::ParseFPVector2_10(args, 3);
    if (!chef)
        return false;
    const FPVector place = chef->Position();
    // The rectangle lies on the ground, so its Y is compared with the chef's Z. The edges are
    // outside, and the smaller corner must come first, or nothing matches.
    return min.X < place.X && place.X < max.X && min.Y < place.Z && place.Z < max.Y;
}

bool TutorialCondition::CheckHighlight(Args args)
{
    Player* const chef = ChefOf(args);
    const Station* const station = StationCovering(args, 1);
    return chef && station && chef->GetHighLightTarget(chef->Position(), chef->Angle()) == station;
}

bool TutorialCondition::WaiteForPlayerPickUp(Args args)
{
    const Player* const chef = ChefOf(args);
    return chef && chef->HasContent();
}

bool TutorialCondition::PlayerHandEmpty(Args args)
{
    const Player* const chef = ChefOf(args);
    // Not simply the opposite of WaiteForPlayerPickUp: without a chef both are false.
    return chef && !chef->HasContent();
}

bool TutorialCondition::PlayerWithoutFood(Args args)
{
    const AbstractContainer* const utensil = HeldBy<AbstractContainer>(args);
    // An empty utensil counts as no food, one with any content does not. The chef is tested
    // separately because the other two tests would also pass without one.
    return ChefOf(args) && !HeldBy<Food>(args) && !(utensil && utensil->HasContent());
}

bool TutorialCondition::PlayerWithFood(Args args)
{
    const Player* const chef = ChefOf(args);
    const std::vector<int> ids = args.Ints(1);
    AbstractMoveable* held = chef ? chef->GetTopContent() : nullptr;
    // For food in a utensil, the utensil's own top content is judged instead.
    if (const auto* const utensil = As<AbstractContainer>(held))
        held = utensil->GetTopContent();

    const Food* const food = As<Food>(held);
    // The elements must match exactly, in any order: 3, 5 matches 5, 3 but not 3, 5, 5. An empty
    // list accepts any food.
    return food && (ids.empty() || std::ranges::is_permutation(food->ElementIds(), ids));
}

bool TutorialCondition::PlayerWithCleanPlate(Args args)
{
    return HoldsPlate(args, PlateState::Clean);
}

bool TutorialCondition::PlayerWithDirtyPlate(Args args)
{
    return HoldsPlate(args, PlateState::Dirty);
}

bool TutorialCondition::PlayerWithPot(Args args)
{
    return HeldBy<UtensilPot>(args) != nullptr;
}

bool TutorialCondition::PlayerWithCleanPot(Args args)
{
    const UtensilPot* const pot = HeldBy<UtensilPot>(args);
    return pot && !pot->HasContent();
}

bool TutorialCondition::StationHasContent(Args args)
{
    const Station* const station = TutorialHelper::GetStation(args, 0);
    return station && station->HasContent();
}

bool TutorialCondition::StationHasFood(Args args)
{
    const Station* const station = TutorialHelper::GetStation(args, 0);
    const std::vector<int> ids = args.Ints(2);
    if (!station)
        return false;

    // A plate table is read from the top, any other station from the bottom.
    AbstractMoveable* content = As<StationPlateTable>(station) ? station->GetTopContent() : station->GetBottomContent();
    if (const auto* const utensil = As<AbstractContainer>(content))
        content = utensil->GetBottomContent();
    const Food* const food = As<Food>(content);
    // Looser than PlayerWithFood: the food may have further elements, so id 3 accepts food made of
    // 3 and 5.
    return food && HasAllElements(*food, ids);
}

bool TutorialCondition::WaiteForCutStart(Args args)
{
    const auto* const board = As<StationChoppingBoard>(StationCovering(args, 0));
    return board && board->CheckCanWork();
}

bool TutorialCondition::WaiteForCut(Args args)
{
    const auto* const board = As<StationChoppingBoard>(StationCovering(args, 0));
    const FP percent = args.Tenths(2);
    // Progress must exceed the given value; reaching it is not enough, unlike in WaiteForCook.
    return board && board->GetCookProgress() > percent;
}

bool TutorialCondition::WaiteForCutOver(Args args)
{
    const auto* const board = As<StationChoppingBoard>(TutorialHelper::GetStation(args, 0));
    const Food* const food = board ? As<Food>(board->GetTopContent()) : nullptr;
    // Cutting is over when the food allows no more action of this board's type; an empty board
    // answers false.
    return food && !food->CanAction(board->GetContainerType());
}

bool TutorialCondition::WaiteForCook(Args args)
{
    const auto* const stove = As<StationStove>(StationCovering(args, 0));
    const FP share = args.Tenths(2);
    const UtensilPot* const pot = stove ? As<UtensilPot>(stove->GetBottomContent()) : nullptr;
    const Food* const food = pot ? As<Food>(pot->GetTopContent()) : nullptr;
    // The share is the work done over the full duration: 3 of 6 gives 0.5, which meets a share of
    // 0.5.
    return food && food->FoodOperationValue() / food->FoodCompleteDuration() >= share;
}

bool TutorialCondition::WaiteForCookOver(Args args)
{
    const Station* const station = StationCovering(args, 0);
    // Depends on the order of KitchenUtensilState: Complete and whatever is declared with a higher
    // value count.
    return station && station->WorkingState() >= KitchenUtensilState::Complete;
}

bool TutorialCondition::WaiteForPoints(Args args)
{
    return TeamManager::Instance()->GetScore(Team::TeamA) >= args.Int(0);
}

bool TutorialCondition::HasOrder(Args args)
{
    std::vector<int> ids = args.Ints(0);
    // Zeros are dropped before the search, so 3, 0, 5 asks for an order of 3 and 5.
    std::erase(ids, 0);
    return OrderManager::Instance()->HasOrder(Team::TeamA, ids);
}

bool TutorialCondition::WaiteCameraPathValue(Args args)
{
    // The chart gives a percentage. The cast comes before the division, since 50 / 100 in integers
    // would be 0 instead of 0.5.
    const float share = static_cast<float>(args.Int(0)) / 100;
    const SceneObject* const object = SceneManager::Find(args.Text(1));
    const CameraPath* const path = object ? object->GetComponent<CameraPath>() : nullptr;
    return path && path->Progress() >= share;
}

bool TutorialCondition::IsPlayingPlot()
{
    return TutorialCallLua::tutorial_is_playing_plot();
}

bool TutorialCondition::Is101FirstGame()
{
    return TutorialCallLua::tutorial_is_101_first_game();
}

} // namespace brigade
