/*
 * Keeps the live property sets in one slot list per group and applies operations to them. A set
 * remembers its slot number, which makes registering, removing and checking a direct access. Each
 * registration also gets a fresh serial, so a handle made of group, slot and serial stops
 * resolving once its slot is emptied or reused.
 */
#include "battle/properties/PropertyManager.h"

#include "battle/properties/PropUtils.h"
#include "battle/properties/PropertyData.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataProp.h"
#include "core/Debugger.h"

namespace brigade
{

void PropertyManager::Clear()
{
    for (Group& group : mGroups)
    {
        group.slots.clear();
        group.freed.clear();
    }
}

void PropertyManager::AddPropertyData(PropertyData* data)
{
    if (!data || IsRegistered(*data))
        return;

    // Throws std::out_of_range for a group beyond the array, before anything has changed.
    Group& group = mGroups.at(static_cast<size_t>(data->GetPropGroup()));
    // With three slots in use and none freed, this appends slot 3 and lists it as free, so both
    // cases go on to take the last freed number. After slots 1 and then 0 are removed, the next
    // set gets 0 and the one after it 1.
    if (group.freed.empty())
    {
        group.freed.push_back(group.slots.size());
        group.slots.emplace_back();
    }
    data->mLife.slot = group.freed.back();
    group.freed.pop_back();
    // The serial is raised before use, so the first one is 1 and 0 is left for empty slots.
    group.slots[data->mLife.slot] = {data, ++mLastSerial};
}

void PropertyManager::RemovePropertyData(PropertyData* data)
{
    if (!data || !IsRegistered(*data))
        return;
    Group& group = mGroups[static_cast<size_t>(data->GetPropGroup())];
    // The slot is emptied, not erased, because other sets and handles refer to their slots by
    // number. Loops over the slots therefore have to skip null data.
    group.slots[data->mLife.slot] = {};
    group.freed.push_back(data->mLife.slot);
}

void PropertyManager::AddProperty(const COMPropOpValue& operation, std::optional<Team> team)
{
    Apply(operation, team, &PropertyData::AddPropOpValue);
}

void PropertyManager::SubProperty(const COMPropOpValue& operation, std::optional<Team> team)
{
    Apply(operation, team, &PropertyData::SubPropOpValue);
}

void PropertyManager::Apply(const COMPropOpValue& operation, std::optional<Team> team,
                            void (PropertyData::*change)(const COMPropOpValue&))
{
    const DataProp* const definition = BattleTables::GetDataPropByType(operation.PropType);
    if (!definition)
    {
        Debugger::LogError("Property {0} has no definition", static_cast<int>(operation.PropType));
        return;
    }

    // By index: a listener of the change may make or release objects.
    for (size_t i = 0; i < SlotsOf(definition->type).size(); ++i)
    {
        // The slots are fetched again for each access, as a registration during the change may
        // move the vector's storage. A set appended meanwhile is reached by this loop too.
        PropertyData* const data = SlotsOf(definition->type)[i].data;
        if (data && (!team || data->GetTeam() == *team))
            (data->*change)(operation);
    }
}

void PropertyManager::GetAllPropertyDataByType(PropGroup group, std::vector<PropertyData*>& sets) const
{
    sets.clear();
    for (const Slot& slot : SlotsOf(group))
    {
        if (slot.data)
            sets.push_back(slot.data);
    }
}

void PropertyManager::GetTeamAllPropertyDataByType(PropGroup group, Team team, std::vector<PropertyData*>& sets) const
{
    GetAllPropertyDataByType(group, sets);
    std::erase_if(sets, [&](const PropertyData* data) { return data->GetTeam() != team; });
}

void PropertyManager::GetAllPropertyContainerStateId(PropGroup group, std::string_view stateId,
                                                     std::vector<PropertyData*>& sets) const
{
    GetAllPropertyDataByType(group, sets);
    std::erase_if(sets, [&](const PropertyData* data) { return !data->HasStateInst(stateId); });
}

PropertyDataHandle PropertyManager::HandleOf(const PropertyData& data) const
{
    if (!IsRegistered(data))
        return {};
    return {data.GetPropGroup(), data.mLife.slot, SlotsOf(data.GetPropGroup())[data.mLife.slot].serial};
}

PropertyData* PropertyManager::Resolve(PropertyDataHandle handle) const
{
    const std::span<const Slot> slots = SlotsOf(handle.group);
    // If a set with serial 7 leaves slot 2 and another enters with serial 9, the old handle no
    // longer matches. A default handle has serial 0, which matches only an empty slot, and that
    // yields null as well.
    return handle.slot < slots.size() && slots[handle.slot].serial == handle.serial ? slots[handle.slot].data : nullptr;
}

std::span<const PropertyManager::Slot> PropertyManager::SlotsOf(PropGroup group) const
{
    if (const auto index = static_cast<size_t>(group); index < GroupCount)
        return mGroups[index].slots;
    return {};
}

bool PropertyManager::IsRegistered(const PropertyData& data) const
{
    const std::span<const Slot> slots = SlotsOf(data.GetPropGroup());
    // The slot number may be left over from an earlier registration, for Clear does not touch the
    // sets. Only the pointer in the slot proves that the set is registered.
    return data.mLife.slot < slots.size() && slots[data.mLife.slot].data == &data;
}

} // namespace brigade
