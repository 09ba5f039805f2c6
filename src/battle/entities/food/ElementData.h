#pragma once

#include "battle/types/ContainerType.h"
#include "core/OrderedMap.h"

#include <cstdint>
#include <span>
#include <vector>

namespace RES
{
class PB_BattleOrderConfigGroup;
class PB_Element;
class PB_ElementsModel;
class PB_ElementsTransform;
class SingleOrderConfig;
} // namespace RES

namespace brigade
{

/// The index over the recipe tables. It is built on first use, once for each generation of the tables.
class ElementData
{
public:
    /// The entries of an order group by their position in the order sequence; -1 stands for any position.
    using OrdersByPosition = OrderedMap<int, std::vector<const RES::SingleOrderConfig*>>;

    /// The key of a set of elements: their ids, which callers list in ascending order, as digits of base 1000. The key
    /// of a single element is its id.
    static uint64_t GetMixId(std::span<const int> ids);

    /// The key with one more digit.
    static uint64_t AppendToMixId(uint64_t mixId, int id) { return mixId * 1000 + static_cast<uint64_t>(id); }

    /// The key of the first list with the ids of the second inserted in ascending place.
    static uint64_t GetMixId(std::span<const int> aids, std::span<const int> bids);

    /// The form that a set of elements takes in a kind of holder. Null when it has none, or only one of a cuisine that
    /// the battle's orders do not allow.
    static const RES::PB_ElementsModel* GetElementsModel(uint64_t mixId, ContainerType type);
    static const RES::PB_ElementsModel* GetElementsModel(std::span<const int> ids, ContainerType type);

    /// What a kind of holder turns an element into, or null.
    static const RES::PB_ElementsTransform* GetElementsTransform(int elementId, ContainerType type);

    /// The elements that come from a raw food, in table order.
    static std::span<const RES::PB_Element* const> GetProbableElements(int foodId);

    /// A group's entries for a position, else those for any position.
    static std::span<const RES::SingleOrderConfig* const> GetOrders(const RES::PB_BattleOrderConfigGroup& orderConfig,
                                                                    int groupId);

    /// All entries of a group, or null for a group that the table lacks.
    static const OrdersByPosition* GetAllOrders(const RES::PB_BattleOrderConfigGroup& orderConfig);

    /// Each builds one part of the index ahead of the battle, so that no step has to.
    static void CacheElementsModel();
    static void CacheElementsTransform();
    static void CacheProbableElements();
    static void CacheOrderData();
};

} // namespace brigade
