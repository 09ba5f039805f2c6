// How a food absorbs other foods and elements.

#include "battle/entities/food/Food.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/AbstractContainer.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/IdList.h"
#include "config/DataManager.h"

#include <algorithm>

#include "element.pb.h"

namespace brigade
{

namespace
{

/// The form in which an element arrives in a kind of holder: as it is, else as the holder transforms it.
const RES::PB_ElementsModel* ArrivingModel(int elementId, ContainerType type)
{
    // A model for the holder's own kind wins, so the transforms below matter only when there is
    // none.
    if (const auto* model = ElementData::GetElementsModel(elementId, type))
        return model;

    // Raw food that can be cut has to go to the board first.
    const auto* element = DataManager::Instance()->Get<RES::PB_Element>(elementId);
    // Food counts as raw when its id equals its own food_source. If the board has a transform for
    // it, the search ends here, even when the holder itself could transform it. An unknown id
    // gives null as well.
    if (!element || (element->id() == element->food_source() &&
                     ElementData::GetElementsTransform(elementId, ContainerType::ChoppingBoard)))
        return nullptr;

    const auto* transform = ElementData::GetElementsTransform(elementId, type);
    return transform ? ElementData::GetElementsModel(transform->result_element_id(), type) : nullptr;
}

// With valid false this only asks: the answer is the same, but no food is created, since Get would
// already register and announce one.
bool TryGenerateInto(AbstractContainer& container, int elementId, int handler, bool valid)
{
    if (!container.CanPut(nullptr, handler))
        return false;
    const auto* model = ArrivingModel(elementId, container.GetVirtualType());
    if (model && valid)
        FoodFactory::Get(model, Team::NoTeam)->PutTo(&container, handler);
    return model != nullptr;
}

} // namespace

const RES::PB_ElementsModel* Food::GetMixElementsModelWrap(std::span<const int> ids, ContainerType type) const
{
    if (!mLife.model)
        return nullptr;
    return ElementData::GetElementsModel(ElementData::GetMixId(IdList(mLife.model->element_ids()), ids), type);
}

bool Food::TryMix(AbstractMoveable* content, int handler, bool valid, bool /*self*/)
{
    if (!content || CheckGarbage() || content->WorkingState() == KitchenUtensilState::OverCooked)
        return false;
    // TryAbsorb takes the kind of the holder from Parent(), so a food that lies nowhere is turned
    // away here.
    if (!Parent() || !CanTakeOut(nullptr, false))
        return false;

    // Go down to what the offered containers hold, or hand out.
    AbstractMoveable* offered = content;
    while (auto* const container = As<AbstractContainer>(offered))
    {
        if (!CheckBothTeams(container, handler))
            return false;
        // An empty container may still hand out an element. Its answer is final, and no other food
        // is absorbed here.
        if (!container->HasContent())
            return container->TryGenContentTo(this, handler, valid);
        offered = container->GetTopContent();
    }

    // The container offered may be the one that holds this very food; without the test against
    // this, the food would absorb and then release itself.
    Food* const other = As<Food>(offered);
    return other && other != this && CheckBothTeams(other, handler) && CanAbsorb(*other) &&
           TryAbsorb(*other, handler, valid);
}

bool Food::CanAbsorb(Food& other)
{
    if (!other.mLife.model || !other.CanTakeOut(nullptr, false))
        return false;

    const bool needsWork = mLife.model->is_need_work();
    const bool isDone = WorkingState() >= KitchenUtensilState::Complete;
    // Done means Complete or any state with a greater value, so both tests depend on the order of
    // KitchenUtensilState.
    const bool otherIsDone = other.WorkingState() >= KitchenUtensilState::Complete;

    // Nothing leaves the fire half done for a place where it would not go on cooking.
    if (!needsWork && other.mLife.model->is_need_work() && !other.HasReachedTakeOutState())
        return false;
    // A food that is not working takes a working one only when that one is done and, if it needs
    // work itself, only when it is done too.
    if (!Working() && other.Working() && (!otherIsDone || (needsWork && !isDone)))
        return false;

    // A bun or a dough takes other food in, not the other way round.
    if (mLife.model->is_food_container() ? needsWork && !otherIsDone : other.mLife.model->is_food_container())
        return false;
    return !other.MustBeCut();
}

bool Food::TryAbsorb(Food& other, int handler, bool valid)
{
    // The other food joins as it is, or else as this holder transforms it.
    const ContainerType type = Parent()->GetVirtualType();
    const auto* const direct = GetMixElementsModelWrap(other.mElementIds, type);
    const auto* const transformed = direct ? nullptr : other.GetTransformElementsModelWrap(type);
    const auto* const model = transformed ? GetMixElementsModelWrap(IdList(transformed->element_ids()), type) : direct;
    if (!model || !valid)
        return model != nullptr;

    ClearCookProgress();
    if (direct)
        MergeCookingValues(other, *model);
    else
        CookAgain(*model);
    Rebind(*model, handler);
    // The track must see the other food while that still has its own history, so this comes before
    // SetFoodTrack and Release.
    if (mLife.track)
        mLife.track->MixOtherFood(&other, handler);
    if (!direct)
        GameInfoRecorder::Instance()->UseCookingUtensil(Parent(), handler, &other);

    // Its history lives on in this food's, so its release must not reset it.
    other.SetFoodTrack(nullptr);
    other.Release();
    return true;
}

void Food::MergeCookingValues(const Food& other, const RES::PB_ElementsModel& model)
{
    mLife.operationValue += other.mLife.operationValue;
    // The furthest stage that both have reached decides. With warning values 5 and 3 the result
    // keeps 3; with 5 and 0 this branch is skipped, and complete values 10 and 6 give 6 with the
    // warning back at 0.
    if (mLife.warningValue > 0 && other.mLife.warningValue > 0)
    {
        mLife.warningValue = std::min(mLife.warningValue, other.mLife.warningValue);
    }
    else if (mLife.completeValue > 0 && other.mLife.completeValue > 0)
    {
        ChangeStateAfterMix(model, KitchenUtensilState::Complete);
        mLife.completeValue = std::min(mLife.completeValue, other.mLife.completeValue);
        mLife.warningValue = 0;
    }
    else
    {
        CookAgain(model);
    }
}

// operationValue stays as it is, so the work already done counts on while the later stages start
// from 0.
void Food::CookAgain(const RES::PB_ElementsModel& model)
{
    ChangeStateAfterMix(model, KitchenUtensilState::Working);
    mLife.completeValue = 0;
    mLife.warningValue = 0;
}

// When the new model needs work, an Idle food stays Idle and garbage keeps its state; only a food
// whose work has begun takes onceBegun.
void Food::ChangeStateAfterMix(const RES::PB_ElementsModel& model, KitchenUtensilState onceBegun)
{
    if (!model.is_need_work())
        ChangeWorkingState(KitchenUtensilState::Idle);
    else if (WorkingState() != KitchenUtensilState::Idle && !CheckGarbage())
        ChangeWorkingState(onceBegun);
}

void Food::Mix(const RES::PB_ElementsModel& model, int handler)
{
    EvolutionManager::LogTrack(TraceId::FoodMix, handler);
    CookAgain(model);
    Rebind(model, handler);
    GameInfoRecorder::Instance()->UseCookingUtensil(Parent(), handler, nullptr);
}

bool Food::TryGenContentTo(AbstractMoveable* content, int elementId, int handler, bool valid)
{
    if (auto* const container = As<AbstractContainer>(content))
        return TryGenerateInto(*container, elementId, handler, valid);
    if (Food* const food = As<Food>(content))
        return food->TryAddElement(elementId, handler, valid);
    return true;
}

bool Food::TryAddElement(int elementId, int handler, bool valid)
{
    if (!Parent())
        return false;

    const ContainerType type = Parent()->GetVirtualType();
    const auto* added = ArrivingModel(elementId, type);
    // An element that needs work and has a take_out_state other than 0 cannot join a food that
    // needs none; with 0 it can.
    if (!added || (!mLife.model->is_need_work() && added->is_need_work() && added->take_out_state() != 0))
        return false;

    // The holder may have transformed the element, so the mix uses the ids of the arriving model,
    // not elementId.
    const auto* model = GetMixElementsModelWrap(IdList(added->element_ids()), type);
    if (model && valid)
        Mix(*model, handler);
    return model != nullptr;
}

} // namespace brigade
