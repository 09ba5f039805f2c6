// How a food cooks, warns and burns, and what the view is told of it.

#include "battle/entities/food/Food.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

bool StageBurns()
{
    return LogicStageManager::Instance()->GetFireType() != FireType::NotBurn;
}

int GarbageIdOf(const AbstractContainer* holder)
{
    // A utensil's garbage goes before a station's. A holder that is neither, or has no row, gives
    // 0.
    if (const auto* utensil = As<Utensil>(holder); utensil && utensil->DbUtensil())
        return utensil->DbUtensil()->garbage_id();
    if (const auto* station = As<Station>(holder); station && station->PbStation())
        return station->PbStation()->garbage_id();
    return 0;
}

} // namespace

// With a speed of 1 and a step of 50 milliseconds, cooking gains 50 while warning or burning gains
// 0.05. Stop and OverCooked gain nothing.
void Food::Update(FP deltaTime)
{
    AbstractMoveable::Update(deltaTime);
    if (!Working())
        return;

    // The cooking speed is per millisecond, the other two are per second.
    const KitchenUtensilState state = WorkingState();
    if (state == KitchenUtensilState::Idle || state == KitchenUtensilState::Working)
        AddFoodValue(HolderValue(AppendAttributeType::CookingSpeed) * deltaTime);
    else if (state == KitchenUtensilState::Complete && StageBurns())
        AddFoodValue(HolderValue(AppendAttributeType::ToWarningSpeed) * deltaTime / 1000);
    else if (state == KitchenUtensilState::Warning && StageBurns())
        AddFoodValue(HolderValue(AppendAttributeType::ToOverSpeed) * deltaTime / 1000);
}

void Food::AddFoodValue(FP value)
{
    // Any call starts an idle food, even one with a value of 0. The switch below reads the state
    // anew, so the same value already counts as work.
    if (WorkingState() == KitchenUtensilState::Idle)
        ChangeWorkingState(KitchenUtensilState::Working);

    switch (WorkingState())
    {
    case KitchenUtensilState::Working:
        return AddWork(value);
    case KitchenUtensilState::Complete:
        if (StageBurns())
            AddHeatWhileComplete(value);
        return;
    case KitchenUtensilState::Warning:
        if (StageBurns())
            AddHeatWhileWarning(value);
        return;
    case KitchenUtensilState::OverCooked:
        return;
    case KitchenUtensilState::Idle:
    case KitchenUtensilState::Stop:
        break;
    }
    // Reached in Stop, or in Idle when the change to Working was refused.
    Debugger::LogError("WorkingState[WorkingState] is not support.");
}

// With a duration of 3000 and 2950 done, adding 100 makes 3050 and completes the food. The surplus
// of 50 does not count towards the warning.
void Food::AddWork(FP value)
{
    mLife.operationValue += value;
    EvolutionManager::LogTrack(TraceId::FoodWork, mLife.operationValue);
    ShowCookProgress();
    if (mLife.operationValue < TotalDuration())
        return;

    // The state changes before the transform, and Rebind leaves it alone, so the transformed food
    // is already Complete. Listeners to the cooking event still see the old form.
    ChangeWorkingState(KitchenUtensilState::Complete);
    const int holder = Parent() ? Parent()->GetGuid() : 0;
    LogicEventManager.DispatchEvent(EventToLogic::EVT_COOK_FOOD, holder,
                                    LogicStageManager::Instance()->RaceMode()->ElapsedTime());
    TryCompleteTransform();
}

void Food::AddHeatWhileComplete(FP value)
{
    // The sum wraps when the keeping is the largest number, which is how the tutorial keeps a dish from burning.
    const FP threshold = HolderValue(AppendAttributeType::ToWarningValue) + mLife.keeping;
    mLife.completeValue += value;
    EvolutionManager::LogTrack(TraceId::FoodKeep, mLife.completeValue);
    // A threshold of zero or less means that no warning comes, and the wrapped sum ends up here
    // too. The value has still grown by then.
    if (threshold <= 0 || mLife.completeValue < threshold)
        return;

    ChangeWorkingState(KitchenUtensilState::Warning);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_WARNING, HolderTeam(), this);
}

void Food::AddHeatWhileWarning(FP value)
{
    // The extra value is a grace after the bar has run out: with 4 and an extra 1, the food burns
    // at 5.
    const FP threshold =
        HolderValue(AppendAttributeType::ToOverValue) + HolderValue(AppendAttributeType::ExtraWarningValue);
    mLife.warningValue += value;
    EvolutionManager::LogTrack(TraceId::FoodWarn, mLife.warningValue);
    if (threshold <= 0)
        return;

    ShowCookProgress();
    if (mLife.warningValue < threshold)
    {
        // Sent on each addition during the warning, not just when the warning starts.
        LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_WARNING, HolderTeam(), this);
        return;
    }

    // The garbage form is taken while the state is still Warning. Once the state is OverCooked,
    // AddFoodValue changes nothing more.
    ReplaceToGarbage();
    ChangeWorkingState(KitchenUtensilState::OverCooked);
    GameInfoRecorder::Instance()->RecorderOverCook(GetRoot()->GetTeam());
}

void Food::ReplaceToGarbage()
{
    // Sent before the check for a holder, so a food without one still reports, with NoTeam.
    LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_COOK_OVER, HolderTeam());
    const AbstractContainer* const holder = Parent();
    if (!holder)
        return;

    // Without a form for the garbage the food burns in the one it has.
    const int garbageId = GarbageIdOf(holder);
    if (const auto* garbage = ElementData::GetElementsModel(garbageId, holder->GetVirtualType()))
        Rebind(*garbage, -1);
    else
        Debugger::LogError("Garbage {0} has no model in container type {1}", garbageId,
                           static_cast<int>(holder->GetVirtualType()));
}

// The complete duration stays because it follows from the form, while the extra duration and the
// keeping belong to this round of cooking and go.
void Food::ResetCookingValue()
{
    mLife.operationValue = 0;
    mLife.completeValue = 0;
    mLife.warningValue = 0;
    mLife.keeping = 0;
    mLife.extraDuration = 0;
    mLife.nextCutValue = 0;
    ChangeWorkingState(KitchenUtensilState::Idle);
}

bool Food::ChangeWorkingState(KitchenUtensilState state)
{
    if (!AbstractMoveable::ChangeWorkingState(state))
        return false;

    // Each of these two has a bar of its own.
    if (state == KitchenUtensilState::Working || state == KitchenUtensilState::Warning)
    {
        // Clearing comes first, since it also zeroes warningShown and would wipe the value that
        // the new bar has just stored.
        ClearCookProgress();
        ShowCookProgress();
    }
    return true;
}

Team Food::HolderTeam() const
{
    return Parent() ? Parent()->GetTeam() : Team::NoTeam;
}

// Progress

FP Food::GetCookProgress() const
{
    // The extra duration counts too: 1500 done of 3000 plus 1000 is 37.5 percent. Below Complete
    // the total must not be 0, which ShowCookProgress checks before it calls this.
    return WorkingState() >= KitchenUtensilState::Complete ? FP() : 100 * mLife.operationValue / TotalDuration();
}

// Runs upwards, unlike the bar in ShowWarningProgress, and passes 100 during the grace: 4.5 of 4
// gives 112.5.
FP Food::GetWarningProgress()
{
    if (WorkingState() != KitchenUtensilState::Warning)
        return 0;
    return 100 * mLife.warningValue / HolderValue(AppendAttributeType::ToOverValue);
}

FP Food::GetWarningCountDown()
{
    const FP length = HolderValue(AppendAttributeType::ToOverValue);
    // Negative during the grace, as the extra value is left out: 4 less 4.5 gives -0.5. A holder
    // without a warning length gives the largest number, as if time never ran out.
    return length > 0 ? length - mLife.warningValue : FP::MaxValue;
}

// A form that needs work counts even with nothing done yet, so its empty bar is shown too.
bool Food::HasProgress() const
{
    return (mLife.model && mLife.model->is_need_work()) || mLife.operationValue > 0 || mLife.warningValue > 0 ||
           mLife.nextCutValue > 0;
}

void Food::ShowCookProgress()
{
    if (!HasProgress())
        return;
    // Warning has its own bar. Complete and OverCooked send nothing, and a total of 0 is kept out
    // of the division.
    if (WorkingState() == KitchenUtensilState::Warning)
        ShowWarningProgress();
    else if (WorkingState() < KitchenUtensilState::Complete && TotalDuration() > 0)
        DispatchEvent(EventToView::EVT_UPDATE_PROGRESS, GetGuid(), GetCookProgress());
}

void Food::ShowWarningProgress()
{
    const FP length = HolderValue(AppendAttributeType::ToOverValue);
    if (length <= 0)
        return;

    // The bar runs down, and keeps a sliver through the grace that follows.
    const FP value = mLife.warningValue;
    // With a length of 4 and an extra of 1, a value of 1 gives 75 and 4.5 gives 1; from 5 on it
    // stays 0.
    FP percent;
    if (value < length)
        percent = (1 - value / length) * 100;
    else if (value > length && value < length + HolderValue(AppendAttributeType::ExtraWarningValue))
        percent = 1;
    // Kept for Rebuild2, which sends it again when the holder has no length to work it out from.
    mLife.warningShown = percent;
    DispatchEvent(EventToView::EVT_UPDATE_PROGRESS_WARNING, GetGuid(), percent);
}

void Food::ClearCookProgress()
{
    // Forgotten even when no clear event follows, so Rebuild2 does not bring back an old warning.
    mLife.warningShown = 0;
    if (HasProgress())
        DispatchEvent(EventToView::EVT_CLEAR_PROGRESS, GetGuid());
}

} // namespace brigade
