#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace brigade
{

/// An insert-only hash table with open addressing and linear probing, so that a look-up mostly touches one cache line.
template <class T>
class KeyIndex
{
public:
    /// Makes room for that many keys.
    explicit KeyIndex(size_t count = 0)
    {
        size_t size = 2;
        mShift = 63;
        for (; size < 2 * count; size *= 2)
            --mShift;
        mSlots.resize(size);
    }

    /// Adds what belongs to a key; false when the key is taken. There must be room.
    bool Add(int64_t key, T* value)
    {
        Slot& slot = mSlots[SlotOf(key)];
        if (slot.value)
            return false;
        slot = {key, value};
        return true;
    }

    /// What was added under the key, or null.
    T* Find(int64_t key) const { return mSlots[SlotOf(key)].value; }

private:
    struct Slot
    {
        int64_t key = 0;
        T* value = nullptr;
    };

    /// The slot of the key, or the free one where it belongs.
    size_t SlotOf(int64_t key) const
    {
        // Fibonacci hashing: the upper bits of the product depend on all bits of the key.
        size_t index = (static_cast<uint64_t>(key) * 0x9E3779B97F4A7C15u) >> mShift;
        while (mSlots[index].value && mSlots[index].key != key)
            index = (index + 1) & (mSlots.size() - 1);
        return index;
    }

    std::vector<Slot> mSlots;
    int mShift;
};

} // namespace brigade
