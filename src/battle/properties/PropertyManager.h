#pragma once

#include "battle/types/PropGroup.h"
#include "battle/types/Team.h"
#include "core/Singleton.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace brigade
{

class PropertyData;
struct COMPropOpValue;

/// Names one life of a property set, for whoever keeps it beyond a step; see PropertyManager::Resolve.
struct PropertyDataHandle
{
    PropGroup group = PropGroup::NoGroup;
    size_t slot = 0;
    uint64_t serial = 0; ///< 0 names nothing

    bool operator==(const PropertyDataHandle&) const = default;
};

/// The registry of all live property sets by group. Each group is in the order of registration, but a newcomer takes
/// the place that was freed last.
class PropertyManager : public Singleton<PropertyManager>
{
public:
    /// Forget every set.
    void Init() { Clear(); }
    void Clear() override;

    /// Registers a set, once.
    void AddPropertyData(PropertyData* data);

    /// Unregisters a set, if it is registered.
    void RemovePropertyData(PropertyData* data);

    /// Apply an operation to every set of the property's group, or to those of one team.
    void AddProperty(const COMPropOpValue& operation, std::optional<Team> team = std::nullopt);
    void SubProperty(const COMPropOpValue& operation, std::optional<Team> team = std::nullopt);

    /// Replaces `sets` by those of a group.
    void GetAllPropertyDataByType(PropGroup group, std::vector<PropertyData*>& sets) const;

    /// Replaces `sets` by those of a group and a team.
    void GetTeamAllPropertyDataByType(PropGroup group, Team team, std::vector<PropertyData*>& sets) const;

    /// Replaces `sets` by those of a group that have a buff of that state id.
    void GetAllPropertyContainerStateId(PropGroup group, std::string_view stateId,
                                        std::vector<PropertyData*>& sets) const;

    /// The handle of a registered set.
    PropertyDataHandle HandleOf(const PropertyData& data) const;

    /// The set of a handle; null once it was released, even if it has been recycled since.
    PropertyData* Resolve(PropertyDataHandle handle) const;

private:
    struct Slot
    {
        PropertyData* data = nullptr;
        uint64_t serial = 0;
    };

    struct Group
    {
        std::vector<Slot> slots;
        std::vector<size_t> freed;
    };

    static constexpr size_t GroupCount = static_cast<size_t>(PropGroup::FoodProp) + 1;

    std::span<const Slot> SlotsOf(PropGroup group) const;
    bool IsRegistered(const PropertyData& data) const;
    void Apply(const COMPropOpValue& operation, std::optional<Team> team,
               void (PropertyData::*change)(const COMPropOpValue&));

    std::array<Group, GroupCount> mGroups;
    uint64_t mLastSerial = 0; ///< outlasts the battle, so that no handle of an earlier one resolves
};

} // namespace brigade
