#pragma once

#include "battle/properties/Property.h"
#include "battle/types/PropGroup.h"

#include <span>
#include <vector>

namespace brigade
{

class PropertyData;

/// The properties of one kind of owner, in ascending order of their ids.
class PropertyGroup
{
public:
    explicit PropertyGroup(PropertyData& owner) : mOwner(owner) {}
    PropertyGroup(const PropertyGroup&) = delete;
    PropertyGroup& operator=(const PropertyGroup&) = delete;

    /// Makes new properties for the ids of a kind of owner.
    void Fill(PropGroup kind);

    /// Drops the properties.
    void Release() { mProperties.clear(); }

    /// The property of an id; null when the group lacks it.
    const Property* GetProperty(CPropType id) const;
    Property* GetProperty(CPropType id);

    /// Its current value, or zero.
    FP GetPropertyValue(CPropType id) const;

    /// Its value at set-up, or zero.
    FP GetPropertyDefaultValue(CPropType id) const;

    /// All of them.
    std::span<Property> Properties() { return mProperties; }
    std::span<const Property> Properties() const { return mProperties; }

    /// The property set that the group belongs to.
    PropertyData& GetPropertyData() const { return mOwner; }

private:
    PropertyData& mOwner;
    std::vector<Property> mProperties;
};

} // namespace brigade
