/*
 * Chooses the message for a chef whose attempt at a station came to nothing. ShowTips asks one
 * check after another; a check that returns true has dealt with the case, so at most one tip is
 * sent and the order is the priority. Checks look at what the chef holds, what lies on the station
 * and whether it is working. If none applies, a general prompt is sent.
 */
#include "battle/kitchen/Station.h"

#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/types/KindTraits.h"
#include "events/EventToView.h"

#include <stdexcept>

#include "element.pb.h"

namespace brigade
{

namespace
{

/// What a chef must be told of a food before he can go on with it; empty when nothing is wrong.
std::string_view FoodTipsKey(const Food& food, Team team, bool inHand)
{
    // The food must have a holder. The order decides between several faults: food that is burnt
    // and could also be chopped is reported as burnt.
    const AbstractContainer& holder = *food.Parent();
    if (food.CheckGarbage())
        return holder.Is<Station>() ? "Interactive_Prompts_5" : "Interactive_Prompts_4";
    if (food.CanAction(ContainerType::ChoppingBoard))
        return "Battle_Error_Prompt_5";
    // Compares the states by number, so it relies on the enum's order. It applies only to food in
    // the hand that has not yet reached its take-out state.
    if (inHand && static_cast<int>(food.WorkingState()) < static_cast<int>(food.DBElementModel()->take_out_state()))
        return "Interactive_Prompts_2";
    if (const CookingFoodAction action = food.GetOnlyOneCookingAction(team); action != CookingFoodAction::NoAction)
        return Station::GetMatchTipsKey(action);

    // A plate is asked for only if these elements make a plate dish, the food is not on a plate
    // yet and it is not cooking at the moment.
    const bool needsPlate = ElementData::GetElementsModel(food.ElementIds(), ContainerType::Plate) &&
                            holder.GetContainerType() != ContainerType::Plate &&
                            food.WorkingState() != KitchenUtensilState::Working;
    return needsPlate ? "Battle_Error_Prompt_3" : "";
}

} // namespace

void Station::ShowTips(AbstractContainer* other)
{
    // A chef of the wrong team gets a different event, and the attempt is not recorded as failed.
    if (!CheckInsideSameTeam(other, other->GetGuid()))
    {
        DispatchEvent(EventToView::EVT_SHOW_CAN_NOT_PICK_UP_UI, other->GetGuid(), GetGuid());
        return;
    }
    if (ShowEmptyHandTips(other))
        return;

    GameInfoRecorder::Instance()->RecordOperateStationFailed(other->GetGuid(), this);
    if (ShowSpecialTips(other))
        return;

    AbstractMoveable* const held = other->GetInsideContent();
    AbstractMoveable* const lying = GetInsideContent();
    // Evaluation stops at the first check that succeeds. What lies on the station is examined
    // before what the chef holds, so its tip wins when both have one.
    if (ShowEmptyPlateErrorTips(held, lying) || ShowWorkingTips(other, WorkingState()) ||
        TryContentTips(lying, other, false) || ShowTopUtensilTips(other) || TryContentTips(held, other, true))
        return;

    // Food against food has its own tip. After that, a chef who holds something at an empty
    // station gets Battle_Error_Prompt_4, and the other cases get the general prompt.
    if (As<Food>(held) && As<Food>(lying))
        ShowTip(other, "Interactive_Prompts_1");
    else
        ShowTip(other, !held || HasContent() ? "Interactive_Prompts" : "Battle_Error_Prompt_4");
}

bool Station::ShowEmptyHandTips(AbstractContainer* other)
{
    // True ends ShowTips without a message: with nothing in the hand and nothing on the station
    // there is nothing to explain.
    return !other->HasContent() && !HasContent();
}

bool Station::ShowSpecialTips(AbstractContainer* /*other*/)
{
    return false;
}

bool Station::ShowTip(const AbstractContainer* other, std::string_view key)
{
    // The result is true in every case, so that a check can send its tip and report success in one
    // return.
    DispatchEvent(EventToView::EVT_SHOW_TIPS, other->GetGuid(), GetGuid(), key);
    return true;
}

void Station::ShowDialogTip(const AbstractContainer* other, std::string_view key)
{
    DispatchEvent(EventToView::EVT_SHOW_DIALOG_TIPS, other->GetGuid(), GetGuid(), key);
}

bool Station::ShowEmptyPlateErrorTips(AbstractMoveable* handInsideContent, AbstractMoveable* stationInsideContent)
{
    const auto* const plate = As<UtensilPlate>(handInsideContent);
    const auto* const food = As<Food>(stationInsideContent);
    // Applies to a clean plate held over food whose state comes after Stop in the enum. The tip
    // goes to the plate's holder.
    if (!plate || plate->GetPlateState() != PlateState::Clean || !food ||
        food->WorkingState() <= KitchenUtensilState::Stop)
        return false;
    return ShowTip(plate->Parent(), food->CheckGarbage() ? "Interactive_Prompts_4" : "Interactive_Prompts_7");
}

bool Station::ShowWorkingTips(AbstractContainer* other, KitchenUtensilState state)
{
    if (state != KitchenUtensilState::Working)
        return false;

    // A chef who brings fresh or burnt food was not trying to take anything out.
    const auto* const food = As<Food>(other->GetInsideContent());
    if (food && (food->WorkingState() == KitchenUtensilState::Idle || food->CheckGarbage()))
        return false;
    return ShowTip(other, "Interactive_Prompts_2");
}

bool Station::ShowTopUtensilTips(AbstractContainer* other)
{
    auto* const utensil = As<Utensil>(GetTopContent());
    return utensil && utensil->ShowTips(other, this);
}

bool Station::TryContentTips(AbstractMoveable* content, AbstractContainer* container, bool isContentInHand)
{
    std::string_view key;
    // A plate that is not dirty falls through to the food test and yields no key. Null content
    // yields none either, so the holder is read further down only for real content.
    if (const auto* const plate = As<UtensilPlate>(content); plate && plate->GetPlateState() == PlateState::Dirty)
        key = "Interactive_Prompts_3";
    else if (const auto* const food = As<Food>(content))
        key = FoodTipsKey(*food, container->GetTeam(), isContentInHand);
    if (key.empty())
        return false;

    // The tip names the content's own holder as its place, which for held content is not this
    // station.
    DispatchEvent(EventToView::EVT_SHOW_TIPS, container->GetGuid(), content->Parent()->GetGuid(), key);
    return true;
}

std::string_view Station::GetMatchTipsKey(CookingFoodAction action)
{
    if (action == CookingFoodAction::NoAction)
        return "";

    // Cooking actions share their numbers with the tools' container types, so a cast finds the
    // tool. NoAction is answered beforehand, and a number that is no tool throws.
    const auto tool = static_cast<ContainerType>(action);
    if (!KindTraits::Has(tool, KindTraits::AnyTool))
        throw std::invalid_argument("No such cooking action");
    return KindTraits::Find(tool)->tip;
}

} // namespace brigade
