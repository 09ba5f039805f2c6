#pragma once

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace brigade
{

/// Values in numbered slots. A new value takes the slot that was vacated last, else a new one at the end: charts rely
/// on the order that this gives.
template <class T>
class SlotTable
{
public:
    void Add(T value)
    {
        if (mVacated.empty())
        {
            mSlots.emplace_back(std::move(value));
            return;
        }
        mSlots[mVacated.back()] = std::move(value);
        mVacated.pop_back();
    }

    /// Vacates an occupied slot.
    T Take(size_t slot)
    {
        mVacated.push_back(slot);
        return *std::exchange(mSlots[slot], std::nullopt);
    }

    /// The first slot whose value is wanted.
    template <class Predicate>
    std::optional<size_t> Find(const Predicate& isWanted) const
    {
        const auto found = std::ranges::find_if(mSlots, [&](const auto& slot) { return slot && isWanted(*slot); });
        return found == mSlots.end() ? std::nullopt : std::optional<size_t>(found - mSlots.begin());
    }

    /// Null for a vacant slot.
    T* At(size_t slot) { return mSlots[slot] ? &*mSlots[slot] : nullptr; }

    /// Vacant ones count too.
    size_t SlotCount() const { return mSlots.size(); }
    bool IsEmpty() const { return mSlots.size() == mVacated.size(); }

private:
    std::vector<std::optional<T>> mSlots;
    std::vector<size_t> mVacated;
};

} // namespace brigade
