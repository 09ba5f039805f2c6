#pragma once

#include "battle/types/CPropType.h"
#include "battle/types/PropGroup.h"

#include <array>
#include <span>
#include <vector>

namespace brigade
{

struct DataProp;

/// Which properties each kind of owner has, with their definitions; one for each generation of the tables. A missing
/// definition is logged once, and pins its property to zero; a missing parameter is logged once, and reads as zero.
class PropertyCatalogue
{
public:
    struct Entry
    {
        CPropType id;
        const DataProp* definition;
    };

    PropertyCatalogue();

    /// The properties of a kind of owner, in ascending order.
    static std::span<const Entry> EntriesOf(PropGroup group);

    /// The place of a property among its owner's; any number for an id that no owner has.
    static constexpr size_t IndexOf(CPropType id)
    {
        // Each owner's ids count from a multiple of 100. A chef's derived ones follow its abilities.
        const auto number = static_cast<size_t>(id);
        if (id > CPropType::PlayerBegin && id < CPropType::PlayerEnd)
            return number - static_cast<size_t>(CPropType::PlayerBegin) + static_cast<size_t>(CPropType::Max) - 2;
        return number % 100 - 1;
    }

private:
    void AddBetween(PropGroup group, CPropType begin, CPropType end);

    std::array<std::vector<Entry>, static_cast<size_t>(PropGroup::FoodProp) + 1> mGroups;
};

/// The id so many places after another.
constexpr CPropType operator+(CPropType id, int offset)
{
    return static_cast<CPropType>(static_cast<int>(id) + offset);
}

/// How many places lie between two ids.
constexpr int operator-(CPropType id, CPropType first)
{
    return static_cast<int>(id) - static_cast<int>(first);
}

} // namespace brigade
