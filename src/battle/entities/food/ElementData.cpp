/*
 * Answers recipe and order questions from indexes over the tables, so that a lookup need not scan
 * rows. Each index struct walks one table in its constructor, and TableCache hands out the built
 * index. Sets of elements are first folded into a numeric key, which is then looked up together
 * with the kind of holder. The indexes keep pointers to table rows, so their results are only good
 * as long as the tables they were built from.
 */
#include "battle/entities/food/ElementData.h"

#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/tables/DataFormula.h"
#include "battle/tables/IdList.h"
#include "battle/tables/TableCache.h"
#include "core/Debugger.h"

#include <algorithm>
#include <unordered_map>

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

// The hash maps below are only probed, never walked.

/// Rows by a key and a kind of holder.
template <class Key, class Row>
using RowsByHolder = std::unordered_map<Key, OrderedMap<ContainerType, const Row*>>;

// Looks up the key first and the holder second; a miss at either level gives null. Find yields the
// address of the stored row pointer, hence the second dereference.
template <class Key, class Row>
const Row* FindByHolder(const RowsByHolder<Key, Row>& rows, Key key, ContainerType type)
{
    const auto holders = rows.find(key);
    const Row* const* row = holders == rows.end() ? nullptr : holders->second.Find(type);
    return row ? *row : nullptr;
}

struct ModelIndex
{
    ModelIndex()
    {
        for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_ElementsModel>())
        {
            const uint64_t mixId = ElementData::GetMixId(IdList(row.element_ids()));
            if (!byMixId[mixId].Add(static_cast<ContainerType>(row.container_type()), &row))
                Debugger::LogError("Table ElementsModel:[{0}] is exist.", row.id());
        }
    }

    RowsByHolder<uint64_t, RES::PB_ElementsModel> byMixId;
};

struct TransformIndex
{
    TransformIndex()
    {
        for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_ElementsTransform>())
            if (!byElement[row.element_id()].Add(static_cast<ContainerType>(row.transform_type()), &row))
                Debugger::LogError("Table ElementsTransform:[{0}] is exist.", row.id());
    }

    RowsByHolder<int, RES::PB_ElementsTransform> byElement;
};

struct SourceIndex
{
    SourceIndex()
    {
        for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_Element>())
            bySource[row.food_source()].push_back(&row);
    }

    std::unordered_map<int, std::vector<const RES::PB_Element*>> bySource;
};

struct OrderGroupIndex
{
    OrderGroupIndex()
    {
        for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_BattleOrderConfigGroup>())
        {
            // The group is entered even when its array is empty, so GetAllOrders then returns an
            // empty map, while null is left for an unknown id.
            ElementData::OrdersByPosition& positions = byGroup[row.id()];
            for (const RES::SingleOrderConfig& entry : row.single_order_config_array())
                positions[entry.order_group_id()].push_back(&entry);
        }
    }

    std::unordered_map<int, ElementData::OrdersByPosition> byGroup;
};

// A form without cuisines is allowed in every battle. Otherwise one shared cuisine is enough, and
// without any rules to ask the form is refused.
bool IsCuisineAllowed(const RES::PB_ElementsModel& model)
{
    const auto& cuisines = model.formula_group_ids();
    if (cuisines.empty())
        return true;

    // Food that lies ready at the start is made before the order book.
    const OrderBaseMode* const book = OrderManager::Instance()->Mode();
    const AbstractStageMode* const stage = LogicStageManager::Instance()->RaceMode();
    // The stage is asked only while there is no order mode. A mode whose Data is null does not
    // fall back to it.
    const DataFormula* const rules = book ? book->Data() : stage ? stage->DataRace() : nullptr;
    return rules && std::any_of(cuisines.begin(), cuisines.end(),
                                [rules](int cuisine) { return rules->IsContainGroupId(cuisine); });
}

} // namespace

uint64_t ElementData::GetMixId(std::span<const int> ids)
{
    // The ids 7, 12 and 345 give 7, then 7012, then 7012345. Order matters: 12 before 7 would give
    // another key. Each id must stay below 1000 unless it comes first, or it spills into the digit
    // before it. Six ids of up to three digits always fit into 64 bits.
    uint64_t mixId = 0;
    for (const int id : ids)
        mixId = AppendToMixId(mixId, id);
    return mixId;
}

uint64_t ElementData::GetMixId(std::span<const int> aids, std::span<const int> bids)
{
    // Kept only for its capacity.
    static std::vector<int> merged;
    // The list is shared by all calls, so assign must first replace what the previous call left.
    merged.assign(aids.begin(), aids.end());
    for (const int id : bids)
        merged.insert(std::find_if(merged.begin(), merged.end(), [id](int other) { return other >= id; }), id);
    return GetMixId(merged);
}

const RES::PB_ElementsModel* ElementData::GetElementsModel(uint64_t mixId, ContainerType type)
{
    const auto* model = FindByHolder(TableCache<ModelIndex>::Get().byMixId, mixId, type);
    // The cuisine is tested at each lookup and not while indexing, because the index can serve
    // several battles whose rules differ.
    return model && IsCuisineAllowed(*model) ? model : nullptr;
}

const RES::PB_ElementsModel* ElementData::GetElementsModel(std::span<const int> ids, ContainerType type)
{
    return GetElementsModel(GetMixId(ids), type);
}

const RES::PB_ElementsTransform* ElementData::GetElementsTransform(int elementId, ContainerType type)
{
    return FindByHolder(TableCache<TransformIndex>::Get().byElement, elementId, type);
}

std::span<const RES::PB_Element* const> ElementData::GetProbableElements(int foodId)
{
    const auto& bySource = TableCache<SourceIndex>::Get().bySource;
    const auto found = bySource.find(foodId);
    if (found == bySource.end())
        return {};
    return found->second;
}

std::span<const RES::SingleOrderConfig* const> ElementData::GetOrders(const RES::PB_BattleOrderConfigGroup& orderConfig,
                                                                      int groupId)
{
    constexpr int anyPosition = -1;
    if (const OrdersByPosition* positions = GetAllOrders(orderConfig))
        for (const int position : {groupId, anyPosition})
            if (const auto* entries = positions->Find(position))
                return *entries;
    return {};
}

const ElementData::OrdersByPosition* ElementData::GetAllOrders(const RES::PB_BattleOrderConfigGroup& orderConfig)
{
    const auto& byGroup = TableCache<OrderGroupIndex>::Get().byGroup;
    const auto found = byGroup.find(orderConfig.id());
    return found == byGroup.end() ? nullptr : &found->second;
}

void ElementData::CacheElementsModel()
{
    // Only the effect of Get matters here: it builds the index if there is none yet.
    TableCache<ModelIndex>::Get();
}

void ElementData::CacheElementsTransform()
{
    TableCache<TransformIndex>::Get();
}

void ElementData::CacheProbableElements()
{
    TableCache<SourceIndex>::Get();
}

void ElementData::CacheOrderData()
{
    TableCache<OrderGroupIndex>::Get();
}

} // namespace brigade
