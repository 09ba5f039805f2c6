#pragma once

#include <span>
#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

/// Recycles the buffers of packets, first in, first out. Main thread only.
class BytePool
{
public:
    /// Zero-filled bytes, which go back to the pool when this ends.
    class Buffer
    {
    public:
        Buffer(Buffer&&) = default;
        ~Buffer() { Put(std::move(mBytes)); }

        std::span<char> Bytes() { return mBytes; }
        std::string_view View() const { return {mBytes.data(), mBytes.size()}; }

    private:
        friend class BytePool;
        explicit Buffer(std::vector<char> bytes) : mBytes(std::move(bytes)) {}

        std::vector<char> mBytes;
    };

    /// Exactly so many bytes, in the oldest pooled memory if that is large enough. Throws std::invalid_argument for
    /// none.
    static Buffer Get(size_t size);

private:
    static void Put(std::vector<char> bytes);
};

} // namespace brigade
