/*
 * Gathers what can be cooked on one stage and answers how one element turns into another.
 * InitStageData works in a fixed order, as each step reads what an earlier one left: orders give
 * source foods, these give elements, and the elements select models and transforms. The transforms
 * form a graph, which Descendants walks forward and FirstAction walks backward. One list of them
 * is limited to the elements of the stage, the other holds the whole table.
 */
#include "battle/engine/DbStageManager.h"

#include "battle/entities/food/ElementData.h"
#include "battle/stages/FightModeParts.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <algorithm>

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// The source foods 1 to this are garbage, which any stage can produce.
constexpr int LastGarbageId = 8;

/// The order rules of a stage, or null, which is logged.
const DataFormula* OrderRulesOf(const RES::PB_BattleInfo& stage, bool isNormal)
{
    const FightModeParts* const mode = FightModeParts::Find(static_cast<FightMode>(stage.battle_mode()));
    const int id = mode ? mode->RulesKey(stage, !isNormal) : stage.id();
    const DataFormula* rules = mode ? mode->rules(id) : nullptr;
    // A school stage needs no row of its fight mode.
    if (!rules)
        rules = BattleTables::GetDataSchool(stage.id());
    if (!rules)
        Debugger::LogError("Stage {0} has no order rules {1} for fight mode {2}", stage.id(), id,
                           static_cast<int>(stage.battle_mode()));
    return rules;
}

// Keeps the order of first appearance. Descendants also needs the check for duplicates to come to
// an end.
void AppendNew(std::vector<int>& ids, int id)
{
    if (std::ranges::find(ids, id) == ids.end())
        ids.push_back(id);
}

} // namespace

// Clears first, so a stage that is unknown or has no rules leaves the manager empty rather than
// with the data of the stage before.
bool DbStageManager::InitStageData(int battleInfoId, bool isNormal)
{
    Clear();
    const auto* const stage = DataManager::Instance()->Get<RES::PB_BattleInfo>(battleInfoId);
    const DataFormula* const rules = stage ? OrderRulesOf(*stage, isNormal) : nullptr;
    if (!rules)
        return false;

    // The collections filled below keep bare pointers to table rows, so this is held until Clear
    // has emptied them.
    mTables = DataManager::Instance()->HoldTables();
    rules->VisitAllOrderIds(
        [this](int orderId)
        {
            AddSourceFoodsOf(orderId);
            return false;
        });
    CollectElements();
    CollectModels();
    CollectTransforms();
    return true;
}

void DbStageManager::AddSourceFoodsOf(int orderId)
{
    DataManager& tables = *DataManager::Instance();
    // An order without a formula is logged and skipped; the other orders still count.
    if (!tables.Has<RES::PB_Formula>(orderId))
    {
        Debugger::LogError("formula not found: {0}", orderId);
        return;
    }
    for (const int elementId : tables.Get<RES::PB_Formula>(orderId)->element_ids())
    {
        if (const auto* element = tables.Get<RES::PB_Element>(elementId))
            AppendNew(mUsefulSourceFoodIds, element->food_source());
    }
}

void DbStageManager::CollectElements()
{
    // A copy, so that the garbage ids add elements without entering the list of useful source
    // foods.
    std::vector<int> sourceFoods = mUsefulSourceFoodIds;
    for (int garbage = 1; garbage <= LastGarbageId; ++garbage)
        sourceFoods.push_back(garbage);

    for (const int sourceFood : sourceFoods)
    {
        for (const RES::PB_Element* element : ElementData::GetProbableElements(sourceFood))
            mElements.Add(element->id(), element);
    }
}

void DbStageManager::CollectModels()
{
    for (const RES::PB_ElementsModel& model : DataManager::Instance()->GetIntALL<RES::PB_ElementsModel>())
    {
        // One element that the stage lacks rules a model out. A model without any elements passes.
        if (std::ranges::all_of(model.element_ids(), [this](int id) { return mElements.Contains(id); }))
            mElementModels.push_back(&model);
    }
}

void DbStageManager::CollectTransforms()
{
    for (const RES::PB_ElementsTransform& row : DataManager::Instance()->GetIntALL<RES::PB_ElementsTransform>())
    {
        const auto action = static_cast<CookingFoodAction>(row.transform_type());
        mAllTransforms.push_back({row.element_id(), action, row.result_element_id(), &row});
    }
    // Only the source must belong to the stage; the result is not checked. Transforms of the same
    // source keep their table order, so FindTransform returns the earliest row for an action.
    for (const auto& [id, element] : mElements)
    {
        for (const Transform& transform : mAllTransforms)
        {
            if (transform.source == id)
                mTransforms.push_back(transform);
        }
    }
    // Must come after the copying above, which needs table order. Backward searches in the full
    // list now prefer later rows: with 1 to 3 followed by 2 to 3, the producer found for 3 is 2.
    std::ranges::reverse(mAllTransforms);

    // No walk of this class is trapped by a cycle, but the recipes are surely wrong.
    for (const Transform& transform : mTransforms)
    {
        // With 1 to 2 and 2 to 1, the descendants of 2 are 2 and 1, which contain the source 1. An
        // element that turns into itself is caught too, since the start is part of the result.
        const std::span<const int> later = Descendants(transform.result);
        if (std::ranges::find(later, transform.source) != later.end())
        {
            Debugger::LogError("The transforms of element {0} form a cycle", transform.source);
            return;
        }
    }
}

const RES::PB_Element* DbStageManager::GetElement(int id) const
{
    const auto* const element = mElements.Find(id);
    return element ? *element : nullptr;
}

// Returns 0 if the action does not apply to the element on this stage.
int DbStageManager::GetNextElementId(int elementId, CookingFoodAction action) const
{
    const Transform* const transform = FindTransform(elementId, action);
    return transform ? transform->result : 0;
}

int DbStageManager::GetNextElementId(const RES::PB_Element* element, CookingFoodAction action) const
{
    return element ? GetNextElementId(element->id(), action) : 0;
}

bool DbStageManager::CheckElementAction(int id, CookingFoodAction action) const
{
    return FindTransform(id, action) != nullptr;
}

// Gives the first action on the way from the earlier element to the later one, not the last.
CookingFoodAction DbStageManager::GetElementAction(int earlier, int later) const
{
    return FirstAction(mTransforms, earlier, later);
}

// The arguments swap places: `from` is the later element here and `to` the one it was made of.
// This searches the whole table, so it also covers elements that the stage does not have.
CookingFoodAction DbStageManager::GetInvertElementTransformAction(int from, int to) const
{
    return FirstAction(mAllTransforms, to, from);
}

const RES::PB_ElementsTransform* DbStageManager::GetElementPreTransform(const RES::PB_Element* element) const
{
    const Transform* const producer = element ? FindProducer(mTransforms, element->id()) : nullptr;
    return producer ? producer->row : nullptr;
}

// The action must be the first step; any number of steps may follow, even none, as the descendants
// include the result itself.
bool DbStageManager::LeadsTo(int earlier, CookingFoodAction action, int later) const
{
    const Transform* const first = FindTransform(earlier, action);
    return first && std::ranges::count(Descendants(first->result), later) > 0;
}

// True as well if the action applies to the element as it is, before any transform.
bool DbStageManager::CheckElementAndNextCanPutIn(CookingFoodAction type, int id) const
{
    return std::ranges::any_of(Descendants(id), [&](int element) { return CheckElementAction(element, type); });
}

void DbStageManager::Clear()
{
    mUsefulSourceFoodIds.clear();
    mElements.clear();
    mElementModels.clear();
    mTransforms.clear();
    mAllTransforms.clear();
    mTables.reset();
}

const DbStageManager::Transform* DbStageManager::FindTransform(int source, CookingFoodAction action) const
{
    const auto found = std::ranges::find_if(mTransforms, [&](const Transform& transform)
                                            { return transform.source == source && transform.action == action; });
    return found == mTransforms.end() ? nullptr : &*found;
}

const DbStageManager::Transform* DbStageManager::FindProducer(std::span<const Transform> transforms, int result)
{
    const auto found = std::ranges::find(transforms, result, &Transform::result);
    return found == transforms.end() ? nullptr : &*found;
}

// With 1 to 2 by action a and 2 to 3 by action b, asking for 1 and 3 finds 2 as the source of 3,
// then 1 as the source of 2, and returns a. Only the first producer of each element is followed,
// so the order of the list decides between several. Without a path the answer is NoAction.
CookingFoodAction DbStageManager::FirstAction(std::span<const Transform> transforms, int earlier, int later)
{
    // Walks back from the later element. A walk with more steps than there are transforms is in a cycle.
    for (size_t steps = 0; steps < transforms.size(); ++steps)
    {
        const Transform* const producer = FindProducer(transforms, later);
        if (!producer)
            break;
        if (producer->source == earlier)
            return producer->action;
        later = producer->source;
    }
    return CookingFoodAction::NoAction;
}

/// The element and all that it can become, breadth first.
std::span<const int> DbStageManager::Descendants(int id) const
{
    // The result is a view of this shared buffer, so the next call overwrites it.
    mQueue.assign(1, id);
    // The queue grows during the loop, so it is read by index; iterators could dangle. With 1 to
    // 2, 1 to 3 and 2 to 4, starting from 1 gives 1, 2, 3, 4.
    for (size_t head = 0; head < mQueue.size(); ++head)
    {
        for (const Transform& transform : mTransforms)
        {
            if (transform.source == mQueue[head])
                AppendNew(mQueue, transform.result);
        }
    }
    return mQueue;
}

} // namespace brigade
