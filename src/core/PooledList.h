#pragma once

#include "core/ClassPoolManager.h"

#include <vector>

namespace brigade
{

/// A short-lived vector whose storage comes from the class pool and goes back to it, so it allocates nothing once warm.
template <class T>
class PooledList : public std::vector<T>
{
public:
    PooledList()
    {
        this->swap(*mLender);
        // Storage changes hands between lists of all lengths; a common minimum keeps it from growing again and again.
        this->reserve(MinCapacity);
    }
    PooledList(PooledList&&) noexcept = default;
    PooledList& operator=(PooledList&& other) noexcept
    {
        this->swap(other);
        return *this;
    }
    ~PooledList()
    {
        if (mLender)
            this->swap(*mLender);
    }

private:
    static constexpr size_t MinCapacity = 128;

    Pooled<std::vector<T>> mLender = ClassPoolManager::Take<std::vector<T>>();
};

} // namespace brigade
