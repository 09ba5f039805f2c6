#pragma once

#include <cstddef>
#include <span>
#include <utility>
#include <vector>

namespace brigade
{

/// One record for each of a few keys. Unlike a map it keeps its records when it is cleared, and with them the capacity
/// of their lists, so that the next battle allocates nothing.
template <class Key, class Record>
class RecordStore
{
public:
    using Entry = std::pair<Key, Record>;

    /// The record of a key, to read; an empty one when nothing was recorded.
    const Record& Of(Key key) const
    {
        const size_t index = IndexOf(key);
        return index < mUsed ? mEntries[index].second : Empty;
    }

    /// The record of a key, to write. A new key invalidates references to the others.
    Record& operator[](Key key)
    {
        const size_t index = IndexOf(key);
        if (index == mUsed)
            Add(key);
        return mEntries[index].second;
    }

    /// The keys with their records, in the order in which they were first written.
    std::span<const Entry> Entries() const { return {mEntries.data(), mUsed}; }

    void Clear() { mUsed = 0; }

private:
    size_t IndexOf(Key key) const
    {
        size_t index = 0;
        while (index < mUsed && mEntries[index].first != key)
            ++index;
        return index;
    }

    void Add(Key key)
    {
        if (mUsed == mEntries.size())
            mEntries.emplace_back();
        Entry& entry = mEntries[mUsed++];
        entry.first = key;
        entry.second = Empty; // copying keeps the capacity
    }

    static inline const Record Empty{};

    std::vector<Entry> mEntries;
    size_t mUsed = 0;
};

} // namespace brigade
