#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

namespace brigade::physics
{

/// Objects of one type side by side in blocks that are kept and used again. Whoever creates an object destroys it.
template <typename T>
class Slab
{
public:
    template <typename... Arguments>
    T* Create(Arguments&&... arguments)
    {
        if (!mFree)
            AddBlock();
        Cell* cell = std::exchange(mFree, mFree->Next);
        return new (cell->Bytes) T(std::forward<Arguments>(arguments)...);
    }

    void Destroy(T* object)
    {
        object->~T();
        auto* cell = new (object) Cell;
        cell->Next = std::exchange(mFree, cell);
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
    Cell* mFree = nullptr;
};

} // namespace brigade::physics
