/*
 * Changes the kitchen on the chart's orders: switches stations, puts new foods and utensils into
 * them or into a chef's hands, moves foods on to a cooking state, and commands chefs and robots.
 * Stations and chefs are looked up through TutorialHelper, and a lookup that fails generally ends
 * the action quietly. New objects come from the factories and pass to the holder that accepts
 * them. GNS::ConveySpeedFactor is shared by the food creator actions and ChangSpeedConvey, so the
 * last call decides.
 */
#include "battle/ai/decisions/AiInsertCommand.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/engine/GNS.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCooker.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/ports/ISkill.h"
#include "battle/properties/PropertyData.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "fixedpoint/FPMath.h"
#include "tutorial/GameStateHelper.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/actions/ActionArguments.h"
#include "tutorial/actions/TutorialAction.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/food/MonoFood.h"

namespace brigade
{

namespace
{

/// The innermost food of the station at the first two arguments, or null.
Food* InnermostFood(const ChartArguments& args)
{
    const Station* const station = TutorialHelper::GetStation(args, 0);
    // Content of another kind, such as an empty utensil, gives null just like a missing station.
    return station ? As<Food>(station->GetInsideContent()) : nullptr;
}

// Goes from the station to the container on top of it and on to the food on top of that. If any of
// the three is missing, nothing changes.
void FinishCookingState(const Station* station)
{
    // One addition of this amount has to complete the state, so it must stay above the longest
    // duration in use.
    constexpr int MoreThanAnyStateTakes = 30000;
    const auto* const utensil = station ? As<AbstractContainer>(station->GetTopContent()) : nullptr;
    if (Food* const food = utensil ? As<Food>(utensil->GetTopContent()) : nullptr)
        food->AddFoodValue(MoreThanAnyStateTakes);
}

void PauseFoodCreators(bool paused)
{
    for (AbstractContainer* const creator : MoveableManager::Instance()->GetAllContainers(ContainerType::FoodCreator))
        creator->SetPaused(paused);
}

// Makes one food and gives it to the holder. The holder keeps it when TryMix succeeds; otherwise
// it is released here, so callers own nothing afterwards. When the factory gives no food, the
// holder stays as it was.
void MixNewFoodInto(AbstractContainer& holder, uint64_t elementId)
{
    Food* const food = FoodFactory::Get(ElementData::GetElementsModel(elementId, ContainerType::Table), Team::NoTeam);
    // A refused food would float at the origin for the rest of the battle.
    if (food && !holder.TryMix(food, 0, true, false))
        food->Release();
}

// Both tests are needed: EmergeUtensil passes null when the holder is a station, and a chef who
// refused the food has empty hands and must not start serving.
void CarryWhatIsHeld(Player* chef)
{
    if (chef && chef->HasContent())
        chef->Transition2State(PlayerStateType::Serve);
}

/// Where a new utensil comes back when it is lost.
Station* BornStationOf(ContainerType utensil, AbstractContainer& holder)
{
    // A plate returns to its team's sink or, without one, to the plate table. With neither it is
    // treated like the other utensils.
    if (utensil == ContainerType::Plate)
        for (const ContainerType type : {ContainerType::Sink, ContainerType::PlateTable})
            if (auto* const station =
                    As<Station>(MoveableManager::Instance()->GetFirstContainer(type, holder.GetTeam())))
                return station;
    // This gives the holder itself if it is a station, and null if it is a chef.
    return As<Station>(&holder);
}

} // namespace

void TutorialAction::EnableStation(Args args)
{
    TutorialHelper::EnableStation(TutorialHelper::GetStation(args, 0));
}

void TutorialAction::DisableStation(Args args)
{
    TutorialHelper::DisableStation(TutorialHelper::GetStation(args, 0));
}

void TutorialAction::EnableStations()
{
    TutorialHelper::EnableStations();
}

void TutorialAction::DisableStations()
{
    TutorialHelper::DisableStations();
}

void TutorialAction::StopStationUpdate(Args args)
{
    if (Station* const station = TutorialHelper::GetStation(args, 0))
        station->ChangeWorking(false);
}

void TutorialAction::ResumeStationUpdate(Args args)
{
    if (Station* const station = TutorialHelper::GetStation(args, 0))
        station->ChangeWorking(true);
}

void TutorialAction::ChangeStationActive(Args args)
{
    // The arguments are checked before the station is looked up, so a wrong count or an unreadable
    // flag is logged and leaves the station alone.
    const std::optional<bool> active = CheckArgumentCount(args, 3) ? CheckedBool(args, 2) : std::nullopt;
    if (Station* const station = active ? TutorialHelper::GetStation(args, 0) : nullptr)
        station->ChangeActive(*active, true);
}

void TutorialAction::ClearStation(Args args)
{
    if (Station* const station = TutorialHelper::GetStation(args, 0))
        station->ClearContent();
}

void TutorialAction::ChangSpeedCook(Args args)
{
    // Resolved before the station is looked up, so an unknown property throws even where there is
    // no station.
    const auto property = static_cast<CPropType>(SchemaMember(args, 2, "CPropType"));
    if (const Station* const station = TutorialHelper::GetStation(args, 0); station && station->Data())
        station->Data()->AddPropOpValue(property, PropOPType::P, args.Int(3));
}

void TutorialAction::SetContainerCapacity(Args args)
{
    // The utensil on top gets the new capacity if there is one, and only otherwise the station.
    if (AbstractContainer* const holder = UtensilOrStation(args))
        holder->SetCapacity(args.Int(2));
}

void TutorialAction::StopFoodCreater()
{
    PauseFoodCreators(true);
    // Pausing the creators stops new food only; what is already under way is halted by the factor
    // of 0.
    GNS::ConveySpeedFactor = 0;
}

void TutorialAction::StartCreateFood()
{
    PauseFoodCreators(false);
    // Starting again means a quarter of the full factor, and a value set earlier by
    // ChangSpeedConvey is lost. Clear puts 1 in its place.
    GNS::ConveySpeedFactor = FP::Ratio(1, 4);
}

void TutorialAction::ChangSpeedConvey(Args args)
{
    // The argument is in thousandths: 250 gives 1/4, the same as StartCreateFood.
    GNS::ConveySpeedFactor = FP::Ratio(args.Int(0), 1000);
}

void TutorialAction::EmergeFood(Args args)
{
    Station* const station = TutorialHelper::GetStation(args, 0);
    if (!station)
        return;
    // Chosen once for all the foods: the container at the bottom of the station if there is one,
    // else the station itself.
    auto* const utensil = As<AbstractContainer>(station->GetBottomContent());
    // Every argument after the place is an element id, mixed in one at a time in the given order.
    // One that cannot be read is passed on as 0.
    for (int i = 2; i < args.Count(); ++i)
        MixNewFoodInto(utensil ? *utensil : *station, args.TryUnsigned(i).value_or(0));
}

void TutorialAction::EmergeFoodToPlayer(Args args)
{
    Player* const chef = TutorialHelper::GetPlayer(args.Int(0));
    if (!chef)
        return;
    for (int i = 1; i < args.Count(); ++i)
    {
        const std::optional<uint64_t> id = args.TryUnsigned(i);
        // An unreadable id is reported, but the loop goes on, so the remaining foods still reach
        // the chef.
        if (!id)
            Debugger::LogError("Wrong Element Id: {0}", args.Text(i));
        MixNewFoodInto(*chef, id.value_or(0));
    }
    // Comes after the loop, so the chef changes state once, when everything accepted is in hand.
    CarryWhatIsHeld(chef);
}

void TutorialAction::EmergeUtensil(Args args)
{
    // There are two forms: "Player", number and type make three arguments; "Station", two
    // coordinates and type make four.
    if (args.Count() != 3 && args.Count() != 4)
        return Debugger::LogError("参数个数是{0}; 应该是3或4", args.Count());
    const bool onStation = args.Text(0) == "Station";
    if (!onStation && args.Text(0) != "Player")
        return RefuseHolderKind(args);

    // Assigned in two branches because a station pointer and a player pointer have no common type
    // for a conditional expression; both convert to the base class.
    AbstractContainer* holder = nullptr;
    if (onStation)
        holder = TutorialHelper::GetStation(args, 1);
    else
        holder = TutorialHelper::GetPlayer(args.Int(1));
    if (!holder)
        return;

    // The type follows the holder's place, which takes two arguments for a station and one for a
    // chef.
    const int typeIndex = onStation ? 3 : 2;
    const std::optional<int> type = TrySchemaMember(args, typeIndex, "ContainerType");
    // Checked before the factory is called, so an unknown type leaves no utensil without a holder.
    if (!type)
        return Debugger::LogError("厨具错误，传入类型是：{0}", args.Text(typeIndex));
    Utensil* const utensil = UtensilFactory::Get(static_cast<ContainerType>(*type), holder->GetTeam());
    if (!utensil)
        return;

    // The utensil learns where to return before the holder receives it. The place depends on its
    // type, so it can be set only after creation.
    utensil->SetBornStation(BornStationOf(utensil->GetContainerType(), *holder));
    holder->PutContent(utensil, 0, true);
    CarryWhatIsHeld(As<Player>(holder));
}

void TutorialAction::CookOver(Args args)
{
    FinishCookingState(TutorialHelper::GetStation(args, 0));
}

void TutorialAction::CutOver(Args args)
{
    // The place starts at argument 1 here, not at 0 as in CookOver; argument 0 is not read.
    FinishCookingState(TutorialHelper::GetStation(args, 1));
}

void TutorialAction::ToWarning(Args args)
{
    if (Food* const food = InnermostFood(args))
        food->ChangeWorkingState(KitchenUtensilState::Warning);
}

void TutorialAction::FoodToFire(Args args)
{
    Food* const food = InnermostFood(args);
    if (!food)
        return;
    // The food becomes garbage first and is then marked as overcooked, so the state is set on what
    // the replacement has left.
    food->ReplaceToGarbage();
    food->ChangeWorkingState(KitchenUtensilState::OverCooked);

    MonoFood* const view = MonoMoveableManager::Instance()->Find<MonoFood>(food->GetGuid());
    // Old icons go before the burn icon is asked for, so the two do not stand together. Without a
    // view the event is still sent, with a null transform.
    if (view)
        view->ClearIcon();
    EventManager.DispatchEvent(EventViewToView::EVT_CREATE_BURN_ICON, view ? view->transform.Get() : nullptr);
}

void TutorialAction::SetToNotFire(Args args)
{
    // With the largest possible keeping time, completed food in effect stays complete and does not
    // move on towards burning.
    if (Food* const food = InnermostFood(args))
        food->SetFoodCompleteKeeping(FP::MaxValue);
}

void TutorialAction::LeftWarningRatio(Args args)
{
    // Arguments 2 and 3 are numerator and divisor, so 3 must not be 0.
    const FP share = FP::Ratio(args.Int(2), args.Int(3));
    Food* const food = InnermostFood(args);
    if (!food)
        return;
    // The state is entered before the value is set, so entering it cannot overwrite the value.
    // With a share of 1/4, a ToOverValue of 60 and an ExtraWarningValue of 20, the food is put at
    // 20.
    food->ChangeWorkingState(KitchenUtensilState::Warning);
    food->SetFoodWarningValue((food->GetAttribute(AppendAttributeType::ToOverValue, food) +
                               food->GetAttribute(AppendAttributeType::ExtraWarningValue, food)) *
                              share);
}

void TutorialAction::SetBoilSpeed(Args args)
{
    // Milliseconds are cut down to whole seconds by integer division: 2500 gives 2.
    const FP wholeSeconds = args.Int(2) / 1000;
    const auto* const stove = As<StationStove>(TutorialHelper::GetStation(args, 0));
    // Sets the progress so that the given time is left at the stove's speed. With a duration of
    // 10, 2 seconds and a speed of 3, the value becomes 4, and the missing 6 take 2 seconds. The
    // speed is the one for a pot, whatever utensil is used.
    if (Food* const food = stove ? As<Food>(stove->GetInsideContent()) : nullptr)
        food->SetFoodOperationValue(food->FoodCompleteDuration() -
                                    wholeSeconds * stove->GetCookingSpeed(ContainerType::Pot));
}

void TutorialAction::InitPlayer(Args args)
{
    const FPVector2 place = TutorialHelper::ParseGoal(args, 0);
    // The goal lies in the plane, so its second coordinate becomes Z and the chef keeps his
    // present height.
    if (Player* const chef = MoveableManager::Instance()->GetSelfPlayer())
        chef->SetPosition({place.X, chef->Position().Y, place.Y});
}

void TutorialAction::SetOrientation(Args args)
{
    if (Player* const chef = TutorialHelper::GetPlayer(args.Int(0)))
        chef->SetPlayerDegree(args.Int(1));
}

void TutorialAction::PlayerOperation(Args args)
{
    Player* const chef = TutorialHelper::GetPlayer(args.Int(0));
    Station* const station = TutorialHelper::GetStation(args, 1);
    // The station has to be enabled before the click, as the tutorial usually keeps stations
    // disabled.
    TutorialHelper::EnableStation(station);
    if (!chef || !station)
        return;
    // The click is not told which station is meant, so the chef must already be in position for
    // it. Afterwards all stations are disabled, not just this one.
    chef->DealClick(0);
    DisableStations();
}

void TutorialAction::AddSkillEnergy(Args args)
{
    if (args.Count() < 2)
        return;
    const Player* const chef = TutorialHelper::GetPlayer(args.Int(0));
    // An unreadable amount or a chef without a talent skill leaves the energy unchanged.
    if (const std::optional<int> energy = args.TryInt(1); energy && chef && chef->TalentSkill())
        chef->TalentSkill()->charge_energy(*energy);
}

void TutorialAction::AiCommand(Args args)
{
    const Player* const chef = TutorialHelper::GetPlayer(args.Int(0));
    if (!chef)
        return;
    // The names count up from 1 here, so "MoveToPosition" gives 2; the list has to keep the
    // sequence of AiInsertCommand.
    const auto command = static_cast<AiInsertCommand>(
        args.Require(1, TryMember(args, 1, {"PotWarning", "MoveToPosition", "MoveToStationClick", "ReleaseSkill"}, 1),
                     "an AiInsertCommand"));
    const FPVector2 place = TutorialHelper::ParseFPVector2_10(args, 2);

    PlayerAiComponent& robot = *chef->GetPlayerAiComponent();
    // The same two arguments mean different things: a direction for ReleaseSkill, turned into
    // whole degrees; a goal for MoveToPosition, read again by ParseGoal; and a station's place for
    // the rest. PotWarning therefore ends in the last branch, together with MoveToStationClick.
    if (command == AiInsertCommand::ReleaseSkill)
        robot.GuideCommandReleaseSkill(FPMath::GetDegree(TutorialHelper::Vector2To3(place)).AsInt());
    else if (command == AiInsertCommand::MoveToPosition)
        robot.GuideCommandMoveToPosition(TutorialHelper::ParseGoal(args, 2));
    else if (const Station* const station = TutorialHelper::GetStation(place))
        robot.GuideCommandMoveToStationClick(station->GetGuid());
}

void TutorialAction::SetAiState(Args args)
{
    const int index = args.Int(0);
    const bool enable = args.Bool(1);
    const Player* const chef = TutorialHelper::GetPlayer(index);
    if (!chef)
        return;
    chef->AIComponent()->SetTutorialAiEnable(enable);
    // The state is named after the chef's number, "AI2" for 2, and is recorded only if
    // GameStateHelper knows that name.
    if (const std::optional<StateName> name = GameStateHelper::FindName(fmt::format("AI{0}", index)))
        GameStateHelper::SetState(*name, enable);
}

} // namespace brigade
