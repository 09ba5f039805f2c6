#pragma once

#include "platform/render/GpuResource.h"

#include <cstdint>
#include <memory>
#include <unordered_map>

namespace brigade
{

/// A value for each resource, kept for as long as the resource lives.
template <class Value>
class ResourceMap
{
public:
    /// Made when there is none yet.
    Value& operator[](const GpuResource& resource)
    {
        const auto [found, isNew] = mEntries.try_emplace(resource.ResourceId());
        if (isNew)
            found->second.lifetime = resource.Lifetime();
        return found->second.value;
    }

    bool Contains(const GpuResource& resource) const { return mEntries.contains(resource.ResourceId()); }

    /// Frees the values of the resources that are gone.
    void FreeUnused()
    {
        std::erase_if(mEntries, [](const auto& entry) { return entry.second.lifetime.expired(); });
    }

private:
    struct Entry
    {
        std::weak_ptr<const void> lifetime;
        Value value;
    };

    std::unordered_map<std::uint64_t, Entry> mEntries;
};

} // namespace brigade
