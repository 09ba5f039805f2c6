#pragma once

#include "physics/common/WorkList.h"

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

#if __has_include(<sanitizer/asan_interface.h>)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

namespace brigade::physics
{

/// A slab allocator with a free list and deferred destruction. Whoever creates an object retires it.
template <typename T>
class Slab
{
public:
    Slab() { AddBlock(); }
    ~Slab() { DestroyRetired(); }
    Slab(const Slab&) = delete;
    Slab& operator=(const Slab&) = delete;

    template <typename... Arguments>
    T* Create(Arguments&&... arguments)
    {
        if (!mFree)
            AddBlock();
        Cell* cell = mFree;
        ASAN_UNPOISON_MEMORY_REGION(cell, sizeof(Cell));
        mFree = cell->Next;
        return new (cell->Bytes) T(std::forward<Arguments>(arguments)...);
    }

    /// Queues the object for DestroyRetired: callers up the stack may still read it.
    void Retire(T& object) { mRetired.push_back(&object); }
    void DestroyRetired()
    {
        for (T* object : mRetired)
        {
            object->~T();
            auto* cell = new (object) Cell;
            cell->Next = std::exchange(mFree, cell);
            // Lets the address sanitizer catch a use after free.
            ASAN_POISON_MEMORY_REGION(cell, sizeof(Cell));
        }
        mRetired.clear();
    }

private:
    static constexpr int BlockSize = 64;

    union Cell
    {
        Cell* Next;
        alignas(T) std::byte Bytes[sizeof(T)];
    };

    void AddBlock()
    {
        Cell* block = mBlocks.emplace_back(std::make_unique<Cell[]>(BlockSize)).get();
        for (int i = BlockSize; i-- > 0;)
            block[i].Next = std::exchange(mFree, &block[i]);
    }

    std::vector<std::unique_ptr<Cell[]>> mBlocks;
    WorkList<T*> mRetired;
    Cell* mFree = nullptr;
};

} // namespace brigade::physics
