/*
 * Keeps property values in a short list that is searched by id, and gives out the ids by name. The
 * ids are shared by the whole process, so one made for a block fits the others too.
 */
#include "platform/render/MaterialPropertyBlock.h"

#include <algorithm>

namespace brigade
{

namespace
{

/// By id. There are a few dozen, and whoever is in a hurry keeps the id.
std::vector<std::string>& PropertyNames()
{
    // One name is there from the start, so the first new name gets id 1.
    static std::vector<std::string> names{""};
    return names;
}

} // namespace

PropertyId::PropertyId(std::string_view name)
{
    auto& names = PropertyNames();
    // For an unknown name this is the size of the list, the very place it is about to take.
    id = static_cast<int>(std::ranges::find(names, name) - names.begin());
    if (id == std::ssize(names))
        names.emplace_back(name);
}

const MaterialPropertyBlock::Entry* MaterialPropertyBlock::Find(PropertyId property) const
{
    for (const Entry& entry : mEntries)
        if (entry.id == property.id)
            return &entry;
    return nullptr;
}

const MaterialPropertyBlock::Entry& MaterialPropertyBlock::Get(PropertyId property) const
{
    static const Entry unset{0};
    const Entry* const entry = Find(property);
    return entry ? *entry : unset;
}

MaterialPropertyBlock::Entry& MaterialPropertyBlock::Make(PropertyId property)
{
    if (const Entry* const entry = Find(property))
        return mEntries[entry - mEntries.data()];
    // Growing the list may move it, so references from Get or Find do not outlast this.
    return mEntries.emplace_back(Entry{property.id});
}

} // namespace brigade
