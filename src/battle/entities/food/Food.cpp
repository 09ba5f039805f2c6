// A food's life, its form, and how it moves between holders.

#include "battle/entities/food/Food.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/IdList.h"
#include "battle/types/KindTraits.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include "element.pb.h"

namespace brigade
{

namespace
{

/// A missing row is logged by the look-up and reads as an empty one.
const RES::PB_Element& ElementRow(int id)
{
    const auto* row = DataManager::Instance()->Get<RES::PB_Element>(id);
    return row ? *row : RES::PB_Element::default_instance();
}

// Adds up one transform value per listed id, so a repeated element counts each time: rows of 2000,
// 2000 and 1000 give 5000.
FP WorkOfElements(const RES::PB_ElementsModel& model)
{
    FP work;
    for (const int id : model.element_ids())
        work += ElementRow(id).transform_value();
    return work;
}

} // namespace

void Food::Reset(const RES::PB_ElementsModel& db, Team team)
{
    EvolutionManager::LogTrack(TraceId::FoodReset, team);
    AbstractMoveable::Reset(team);
    Bind(db);
}

// Hands the food itself to the look-up, along with its team, so the property data belongs to this
// one food and not to its form.
void Food::ResetPropertyData()
{
    SetData(PropertyDataFactory::Get(PropGroup::FoodProp, GetTeam(), this));
}

void Food::Rebind(const RES::PB_ElementsModel& db, int handler)
{
    // The track compares the new form with the old one.
    if (mLife.track)
        mLife.track->Rebind(this, &db, handler);
    Bind(db);
    DispatchEvent(EventToView::EVT_FOOD_REBIND, GetGuid(), IdList(db.element_ids()),
                  static_cast<ContainerType>(db.container_type()));
    // The work done stays while the duration may change, so the bar is sent again: 2000 done is 50
    // percent of 4000 but 25 percent of a new form's 8000.
    ShowCookProgress();
}

// Keeps a pointer to the model, not a copy, so the model must outlive its use here. The duration
// comes last because it reads the model and the element rows set above it.
void Food::Bind(const RES::PB_ElementsModel& db)
{
    mLife.model = &db;
    mElementIds.assign(db.element_ids().begin(), db.element_ids().end());
    mElementDbs.clear();
    // ElementRow gives a default row for an unknown id, so this list holds no null and matches
    // mElementIds index for index.
    for (const int id : mElementIds)
        mElementDbs.push_back(&ElementRow(id));
    ResetCompleteDuration();
}

// A form that needs no work gets 0, and with no extra duration the first call of AddWork then
// completes it.
void Food::ResetCompleteDuration()
{
    // The work of cutting stands in the rows of the cut elements, that of cooking in the food's own.
    const auto* cut = IsSourceFood() ? GetTransformElementsModelWrap(ContainerType::ChoppingBoard) : nullptr;
    if (cut)
        mLife.completeDuration = WorkOfElements(*cut);
    else
        mLife.completeDuration = mLife.model->is_need_work() ? WorkOfElements(*mLife.model) : FP();
}

void Food::Rebuild()
{
    // The view hears of the food before any progress is sent for its guid.
    DispatchEvent(EventToView::EVT_FOOD_NEW, GetGuid(), GetTeam(), IdList(mLife.model->element_ids()),
                  static_cast<ContainerType>(mLife.model->container_type()), WorkingState());
    ShowCookProgress();
    AbstractMoveable::Rebuild();
}

void Food::Rebuild2()
{
    AbstractMoveable::Rebuild2();
    // Away from the fire the warning keeps its last value, which cannot be worked out there.
    if (mLife.warningShown > 0 && HolderValue(AppendAttributeType::ToOverValue) <= 0)
        DispatchEvent(EventToView::EVT_UPDATE_PROGRESS_WARNING, GetGuid(), mLife.warningShown);
}

void Food::Release()
{
    if (!mLife.model)
        return;

    EvolutionManager::LogTrack(TraceId::FoodRelease);
    ResetCookingValue();
    // The field is emptied before the track is reset, so code that runs during the reset finds no
    // track on this food.
    if (FoodTrack* const track = std::exchange(mLife.track, nullptr))
        track->Reset();
    AbstractMoveable::Release();
    FoodFactory::Put(this);
}

void Food::Clear()
{
    EvolutionManager::LogTrack(TraceId::FoodClear);
    // Only forgets the pointers. Resetting the track is the work of Release, which must come
    // before this while the field still holds it.
    mLife = {};
    mElementIds.clear();
    mElementDbs.clear();
    AbstractMoveable::Clear();
}

void Food::SetFoodTrack(FoodTrack* track)
{
    mLife.track = track;
    if (track)
        track->SetBindFood(this);
}

// An element is a source when its row names itself: id 12 with food source 12 is one, while id 15
// with food source 12 is not. Two or more elements never count, even if each is raw.
bool Food::IsSourceFood() const
{
    return mElementDbs.size() == 1 && mElementDbs[0]->id() == mElementDbs[0]->food_source();
}

ElementGroup Food::GetSourceFoodGroup() const
{
    // The error is only logged. A mixed food still returns the group of its first element, and one
    // without elements returns Other.
    if (!IsSourceFood())
        Debugger::LogError("Not Source Food");
    return mElementDbs.empty() ? ElementGroup::Other : static_cast<ElementGroup>(mElementDbs[0]->food_group());
}

// Transforming

const RES::PB_ElementsModel* Food::GetTransformElementsModelWrap(ContainerType type) const
{
    if (!mLife.model)
        return nullptr;

    // The results keep the order of their sources: the key is not sorted again.
    uint64_t mixId = 0;
    for (const int id : mLife.model->element_ids())
    {
        const auto* transform = ElementData::GetElementsTransform(id, type);
        // One element that this kind of holder cannot transform rules out the whole food.
        if (!transform)
            return nullptr;
        mixId = ElementData::AppendToMixId(mixId, transform->result_element_id());
    }
    // Can still be null: each element may have a result while the results together have no model
    // for this kind of holder.
    return ElementData::GetElementsModel(mixId, type);
}

bool Food::TryFoodTransform(ContainerType type, int handler)
{
    const auto* model = Parent() ? GetTransformElementsModelWrap(type) : nullptr;
    if (!model)
        return false;

    // The recorder gets the id from the track before the form changes, or 0 without a track. The
    // event below follows the rebind, so its listeners see the new form.
    GameInfoRecorder::Instance()->FinishChopFood(mLife.track ? mLife.track->InitPlayerId() : 0);
    Rebind(*model, handler);
    EventManager.DispatchEvent(EventToLogic::EVT_FOOD_TRANSFORM_FINISH, this, handler);
    return true;
}

bool Food::TryCompleteTransform()
{
    return Parent() && TryFoodTransform(Parent()->GetContainerType(), 0);
}

// Also returns true when there is nothing to cut, so a caller that repeats until true stops. With
// work of 3000 and steps of 1000, the first two calls show about 33 and 67 percent and the third
// transforms the food.
bool Food::CutAgain(FP value)
{
    const auto* const cut = GetTransformElementsModelWrap(ContainerType::ChoppingBoard);
    if (!cut)
        return true;

    const FP work = WorkOfElements(*cut);
    mLife.nextCutValue += value;
    EvolutionManager::LogTrack(TraceId::FoodWork, mLife.nextCutValue);
    if (mLife.nextCutValue < work)
    {
        DispatchEvent(EventToView::EVT_UPDATE_PROGRESS, GetGuid(), 100 * mLife.nextCutValue / work);
        return false;
    }

    // Must run before the counter is zeroed: HasProgress reads it, and could otherwise find no bar
    // to clear. Work beyond the threshold is not carried to another cut.
    ClearCookProgress();
    mLife.nextCutValue = 0;
    TryCompleteTransform();
    return true;
}

CookingFoodAction Food::GetOnlyOneCookingAction(Team team) const
{
    auto only = CookingFoodAction::NoAction;
    for (const ContainerType tool : KindTraits::With<KindTraits::AnyTool>({}))
    {
        if (!MoveableManager::Instance()->GetFirstContainer(tool, team) || !CanAction(tool))
            continue;
        // A second usable tool makes the choice ambiguous, so the answer is the same as for no
        // tool at all. Tools that the team lacks do not count.
        if (only != CookingFoodAction::NoAction)
            return CookingFoodAction::NoAction;
        // The cast relies on both enums using the same number for a tool.
        only = static_cast<CookingFoodAction>(tool);
    }
    return only;
}

// Moving

void Food::ChangeParent(AbstractContainer* parent)
{
    EvolutionManager::LogTrack(TraceId::FoodChangeParent);
    AbstractMoveable::ChangeParent(parent);
    ShowCookProgress();
    if (mLife.track)
        mLife.track->ChangeParent(parent);
}

void Food::UnLinkParent()
{
    EvolutionManager::LogTrack(TraceId::FoodUnLinkParent);
    // The bar is cleared while the food still has its holder.
    ClearCookProgress();
    AbstractMoveable::UnLinkParent();
}

bool Food::HasReachedTakeOutState() const
{
    // Relies on the order of the states: a take-out state of Complete is also met by Warning. The
    // model must not be null.
    return WorkingState() >= static_cast<KitchenUtensilState>(mLife.model->take_out_state());
}

// The order of the checks matters. A bin takes any food that has a form, whatever its state, and a
// burnt food is settled before the take-out state and the models are looked at.
bool Food::CanPutTo(AbstractContainer* container)
{
    if (!container || !mLife.model)
        return false;
    if (container->GetContainerType() == ContainerType::Bin)
        return true;
    if (WorkingState() == KitchenUtensilState::OverCooked)
        return As<Station>(Parent()) && container->Is<UtensilPlate>();
    if (!HasReachedTakeOutState())
        return false;

    // What is on a plate comes off it only to be cooked or plated again.
    const bool takesFromPlate = container->Is<Utensil>() || (container->Is<Station>() && container->Working());
    if (As<UtensilPlate>(Parent()) && !takesFromPlate)
        return false;
    // A raw ingredient that can be cut stays on the board until the cut has changed its form.
    if (Parent() && Parent()->GetContainerType() == ContainerType::ChoppingBoard && MustBeCut())
        return false;

    const ContainerType type = container->GetVirtualType();
    return ElementData::GetElementsModel(mElementIds, type) || GetTransformElementsModelWrap(type);
}

// With valid false this only asks: the answer is the same, but nothing moves.
bool Food::TryPutTo(AbstractContainer* container, int handler, bool valid)
{
    if (!CanTakeOut(nullptr, false) || !CanPutTo(container))
        return false;
    if (valid)
        PutTo(container, handler);
    return true;
}

// Does not check CanPutTo itself; that is up to the caller. The food takes its new form between
// leaving the old holder and entering the new one, so the new holder receives it in the form that
// suits it.
void Food::PutTo(AbstractContainer* container, int handler)
{
    EvolutionManager::LogTrack(TraceId::FoodPutTo, handler);
    if (mLife.track)
        mLife.track->PutTo(this, container, handler);

    const ContainerType type = container->GetVirtualType();
    const auto* same = ElementData::GetElementsModel(mElementIds, type);
    const auto* transformed = same ? nullptr : GetTransformElementsModelWrap(type);
    if (Parent())
        Parent()->TakeContent(this, handler);

    if (same)
        Rebind(*same, handler);
    else if (transformed)
    {
        // Work done in the old form does not count for the new one, and the reset comes first so
        // that Rebind shows progress from zero. The same elements in another holder keep their
        // values.
        ResetCookingValue();
        Rebind(*transformed, handler);
    }
    container->PutContent(this, handler, true);
}

bool Food::TryExchange(AbstractMoveable* content, int handler, bool valid)
{
    if (!content || !CheckBothTeams(content, handler))
        return false;

    if (!HoldersAllowExchange(content, handler))
    {
        // When the holders refuse, an offered container is replaced by its top content and the
        // question is asked again. The recursion ends at something that is no container, or at
        // null.
        const auto* const container = As<AbstractContainer>(content);
        return container && TryExchange(container->GetTopContent(), handler, valid);
    }
    if (!valid)
        return true;

    // Both holders are noted before anything is taken out, and both foods leave before either is
    // put down, so neither holder has to hold the two at once.
    AbstractContainer* const mine = Parent();
    AbstractContainer* const theirs = content->Parent();
    mine->TakeContent(this, handler);
    theirs->TakeContent(content, handler);
    content->PutTo(mine, handler);
    PutTo(theirs, handler);
    return true;
}

} // namespace brigade
