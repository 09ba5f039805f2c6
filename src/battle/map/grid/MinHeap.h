#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace brigade
{

/// A binary heap of pointers, ordered by T::CompareTo. Unlike the standard library's, it settles ties in the same way
/// everywhere, and it bears a key that drops while its element waits.
template <class T>
class MinHeap
{
public:
    /// False for null.
    bool Enqueue(T* item)
    {
        if (!item)
            return false;
        mItems.push_back(item);
        for (size_t slot = mItems.size() - 1; slot > 0 && Less(slot, (slot - 1) / 2); slot = (slot - 1) / 2)
            std::swap(mItems[slot], mItems[(slot - 1) / 2]);
        return true;
    }

    /// Takes the least element; null when there is none.
    T* Dequeue()
    {
        if (mItems.empty())
            return nullptr;
        T* const least = std::exchange(mItems.front(), mItems.back());
        mItems.pop_back();
        SiftDown();
        return least;
    }

    T* Peek() const { return mItems.empty() ? nullptr : mItems.front(); }
    bool Contains(const T* item) const { return std::ranges::find(mItems, item) != mItems.end(); }
    int Count() const { return static_cast<int>(mItems.size()); }
    void Clear() { mItems.clear(); }

private:
    bool Less(size_t a, size_t b) const { return mItems[a]->CompareTo(*mItems[b]) < 0; }

    void SiftDown()
    {
        for (size_t slot = 0, child = 1; child < mItems.size(); slot = child, child = 2 * slot + 1)
        {
            if (child + 1 < mItems.size() && Less(child + 1, child))
                ++child;
            if (!Less(child, slot))
                return;
            std::swap(mItems[slot], mItems[child]);
        }
    }

    std::vector<T*> mItems;
};

} // namespace brigade
