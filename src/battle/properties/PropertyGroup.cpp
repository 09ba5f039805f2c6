/*
 * Holds the properties of one kind of owner in the order of the catalogue, so that an id is found
 * by its catalogue index instead of a search.
 */
#include "battle/properties/PropertyGroup.h"

#include "battle/properties/PropertyCatalogue.h"

#include <utility>

namespace brigade
{

void PropertyGroup::Fill(PropGroup kind)
{
    // Refilling destroys the old properties, so pointers obtained from GetProperty before this are
    // no longer valid.
    mProperties.clear();
    for (const auto& [id, definition] : PropertyCatalogue::EntriesOf(kind))
        mProperties.emplace_back(id, *definition, *this);
}

const Property* PropertyGroup::GetProperty(CPropType id) const
{
    const size_t index = PropertyCatalogue::IndexOf(id);
    // Ids of different kinds can share an index. If index 1 here belongs to another id, the
    // comparison fails and the result is null, not a foreign property.
    return index < mProperties.size() && mProperties[index].PropType() == id ? &mProperties[index] : nullptr;
}

Property* PropertyGroup::GetProperty(CPropType id)
{
    return const_cast<Property*>(std::as_const(*this).GetProperty(id));
}

FP PropertyGroup::GetPropertyValue(CPropType id) const
{
    const Property* const property = GetProperty(id);
    return property ? property->CurValue() : FP::Zero;
}

FP PropertyGroup::GetPropertyDefaultValue(CPropType id) const
{
    const Property* const property = GetProperty(id);
    return property ? property->DefaultValue() : FP::Zero;
}

} // namespace brigade
