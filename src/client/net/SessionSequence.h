#pragma once

#include "client/net/BytePool.h"

#include <cstdint>
#include <map>

namespace brigade
{

/// Numbers the requests of a session, and keeps each one until its reply comes, so that it can be sent again.
class SessionSequence
{
public:
    /// Beyond so many cached requests every further one is warned about.
    static constexpr size_t MaxSequenceCount = 50;

    /// Starts at a random number.
    SessionSequence();

    /// Takes the next number.
    uint64_t GetSequence() { return mSequence++; }

    /// Caches a request, unless its number is 0: no reply could retire it. Throws std::invalid_argument when the number
    /// is cached already.
    void SetSequence(BytePool::Buffer packet, uint64_t seq);

    void RemoveCachedMsg(uint64_t seq) { mCached.erase(seq); }
    void ClearAllCachedMsg() { mCached.clear(); }

    /// By their numbers, which is the order in which they were made.
    const std::map<uint64_t, BytePool::Buffer>& GetAllCachedMsg() const { return mCached; }

private:
    uint64_t mSequence;
    std::map<uint64_t, BytePool::Buffer> mCached;
};

} // namespace brigade
