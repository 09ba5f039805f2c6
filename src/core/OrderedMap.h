#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace brigade
{

/// A map that iterates in insertion order, which is deterministic. It is a flat list with linear search: made for a few
/// dozen entries. Adding or erasing invalidates pointers to its values; clearing keeps its capacity.
template <class Key, class Value>
class OrderedMap
{
public:
    using Entry = std::pair<Key, Value>;

    /// The value of a key, or null.
    const Value* Find(const Key& key) const
    {
        const auto found =
            std::find_if(mEntries.begin(), mEntries.end(), [&](const Entry& entry) { return entry.first == key; });
        return found == mEntries.end() ? nullptr : &found->second;
    }
    Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

    bool Contains(const Key& key) const { return Find(key) != nullptr; }

    /// The value of a key; a missing key is appended with a default value.
    Value& operator[](const Key& key)
    {
        Value* const found = Find(key);
        return found ? *found : mEntries.emplace_back(key, Value()).second;
    }

    /// Appends an entry; false, and no change, when the key is there already.
    bool Add(const Key& key, Value value)
    {
        if (Contains(key))
            return false;
        mEntries.emplace_back(key, std::move(value));
        return true;
    }

    /// Removes a key and keeps the order of the others; false when it was not there.
    bool Remove(const Key& key)
    {
        return std::erase_if(mEntries, [&](const Entry& entry) { return entry.first == key; }) > 0;
    }

    /// The entry at a position, for loops whose body may add entries.
    Entry& At(size_t index) { return mEntries[index]; }
    const Entry& At(size_t index) const { return mEntries[index]; }

    size_t size() const { return mEntries.size(); }
    bool empty() const { return mEntries.empty(); }
    void clear() { mEntries.clear(); }
    auto begin() { return mEntries.begin(); }
    auto end() { return mEntries.end(); }
    auto begin() const { return mEntries.begin(); }
    auto end() const { return mEntries.end(); }

private:
    std::vector<Entry> mEntries;
};

} // namespace brigade
