/*
 * Builds, for each kind of owner, the list of its property ids paired with their definitions. The
 * constructor walks the id ranges between marker values and checks every definition once as it is
 * added; EntriesOf then serves the lists from the cached catalogue. The order of the lists is what
 * IndexOf computes positions from, so ranges and order must change together with it.
 */
#include "battle/properties/PropertyCatalogue.h"

#include "battle/tables/BattleTables.h"
#include "battle/tables/DataProp.h"
#include "battle/tables/TableCache.h"
#include "core/Debugger.h"

#include "cprop.pb.h"

namespace brigade
{

namespace
{

/// How many parameters are read of a property's definition.
size_t ParameterCount(CPropType id)
{
    // Both ends are inclusive, and the first range that contains the id decides. An id outside
    // them all needs no parameters.
    struct Range
    {
        CPropType first, last;
        size_t count;
    };
    static constexpr Range Ranges[] = {
        {CPropType::PlayerChopTimePeriod, CPropType::PlayerChopCrit, 3},
        {CPropType::PlayerChopVegCrit, CPropType::PlayerMoveSpeed, 3},
        {CPropType::PlayerResistancePropEffect, CPropType::PlayerGainTimeEffect, 4},
        {CPropType::TeamExtraTipsRatio, CPropType::TeamExtraTipsRatio, 3},
        {CPropType::TeamIncomeRatio, CPropType::TeamIncomeRatio, 2},
        {CPropType::TeamBoilBasePriceRatio, CPropType::TeamOtherBasePriceRatio, 2},
        {CPropType::StationWashValue, CPropType::StationOtherValue, 4},
    };
    for (const Range& range : Ranges)
    {
        if (range.first <= id && id <= range.last)
            return range.count;
    }
    return 0;
}

const DataProp& CheckedDefinition(CPropType id)
{
    const DataProp* const definition = BattleTables::GetDataPropByType(id);
    if (!definition)
    {
        Debugger::LogError("Property {0} has no definition", static_cast<int>(id));
        // One shared stand-by definition serves all missing ids, and being static it stays valid
        // for every entry that points to it.
        static const DataProp alwaysZero(RES::PB_CProp::default_instance());
        return alwaysZero;
    }
    // Too few parameters are only reported; the definition is still used.
    if (definition->params.size() < ParameterCount(id))
        Debugger::LogError("Property {0} needs {1} parameters", static_cast<int>(id), ParameterCount(id));
    return *definition;
}

} // namespace

PropertyCatalogue::PropertyCatalogue()
{
    // A chef's abilities must be added before its derived ids. IndexOf puts PlayerBegin + 1 at 1 +
    // Max - 2, that is Max - 1, directly behind the abilities at 0 to Max - 2.
    AddBetween(PropGroup::PlayerProp, CPropType::Invalid, CPropType::Max);
    AddBetween(PropGroup::PlayerProp, CPropType::PlayerBegin, CPropType::PlayerEnd);
    AddBetween(PropGroup::TeamProp, CPropType::TeamBegin, CPropType::TeamEnd);
    AddBetween(PropGroup::StationProp, CPropType::StationBegin, CPropType::StationEnd);
    AddBetween(PropGroup::OrderProp, CPropType::FormulaBegin, CPropType::FormulaEnd);
    AddBetween(PropGroup::FoodProp, CPropType::FoodBegin, CPropType::FoodEnd);
}

std::span<const PropertyCatalogue::Entry> PropertyCatalogue::EntriesOf(PropGroup group)
{
    // This also keeps values outside the enum from being used as an index.
    if (group <= PropGroup::NoGroup || group > PropGroup::FoodProp)
        return {};
    // The span looks into the cached catalogue and must not be kept longer than that catalogue
    // lives.
    return TableCache<PropertyCatalogue>::Get().mGroups[static_cast<size_t>(group)];
}

// Both markers are left out. An id without a definition still gets an entry, or all later ones
// would move away from their IndexOf position.
void PropertyCatalogue::AddBetween(PropGroup group, CPropType begin, CPropType end)
{
    for (CPropType id = begin + 1; id < end; id = id + 1)
        mGroups[static_cast<size_t>(group)].push_back({id, &CheckedDefinition(id)});
}

} // namespace brigade
