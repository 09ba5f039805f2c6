#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace brigade
{

/// Finds things by number in one flat array, so that a look-up touches one place in memory. A key is added once and
/// stays.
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
        Slot& slot = mSlots[Place(key)];
        if (slot.value)
            return false;
        slot = {key, value};
        return true;
    }

    /// What was added under the key, or null.
    T* Find(int64_t key) const { return mSlots[Place(key)].value; }

private:
    struct Slot
    {
        int64_t key = 0;
        T* value = nullptr;
    };

    /// The slot of the key, or the free one where it belongs.
    size_t Place(int64_t key) const
    {
        // The upper bits of the product depend on all bits of the key.
        size_t place = (static_cast<uint64_t>(key) * 0x9E3779B97F4A7C15u) >> mShift;
        while (mSlots[place].value && mSlots[place].key != key)
            place = (place + 1) & (mSlots.size() - 1);
        return place;
    }

    std::vector<Slot> mSlots;
    int mShift;
};

} // namespace brigade
