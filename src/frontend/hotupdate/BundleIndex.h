#pragma once

#include "frontend/hotupdate/ResInfo.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Bundles by name, in the order in which they were added. Unlike OrderedMap it is made for thousands.
class BundleIndex
{
public:
    /// Adds an entry, or replaces that of its name in place.
    void Put(ResInfo info)
    {
        const auto [place, isNew] = mPlaces.try_emplace(info.FileName, mEntries.size());
        (isNew ? mEntries.emplace_back() : mEntries[place->second]) = std::move(info);
    }

    /// Null when there is none; valid until the next Put.
    const ResInfo* Find(std::string_view name) const
    {
        const auto place = mPlaces.find(name);
        return place == mPlaces.end() ? nullptr : &mEntries[place->second];
    }

    size_t size() const { return mEntries.size(); }
    bool empty() const { return mEntries.empty(); }
    auto begin() const { return mEntries.begin(); }
    auto end() const { return mEntries.end(); }

private:
    std::vector<ResInfo> mEntries;
    std::map<std::string, size_t, std::less<>> mPlaces;
};

} // namespace brigade
