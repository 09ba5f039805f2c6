#include "client/net/BytePool.h"

#include <stdexcept>

namespace brigade
{

namespace
{

/// Oldest first. It holds a handful, and unlike a deque a vector allocates nothing in steady traffic.
std::vector<std::vector<char>>& PooledBuffers()
{
    // Never freed: a buffer may come back while the process ends.
    static auto& buffers = *new std::vector<std::vector<char>>;
    return buffers;
}

} // namespace

BytePool::Buffer BytePool::Get(size_t size)
{
    if (size < 1)
        throw std::invalid_argument("expectedSize must > 0!");

    std::vector<char> bytes;
    if (auto& pool = PooledBuffers(); !pool.empty())
    {
        bytes = std::move(pool.front());
        pool.erase(pool.begin());
    }
    bytes.assign(size, 0);
    return Buffer(std::move(bytes));
}

void BytePool::Put(std::vector<char> bytes)
{
    if (!bytes.empty())
        PooledBuffers().push_back(std::move(bytes));
}

} // namespace brigade
