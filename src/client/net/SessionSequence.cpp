/*
 * Keeps sent packets by number, owning their buffers until they are removed or cleared.
 */
#include "client/net/SessionSequence.h"

#include "core/Debugger.h"
#include "platform/scene/EngineRandom.h"

#include <stdexcept>

namespace brigade
{

SessionSequence::SessionSequence() : mSequence(EngineRandom::Range(1, INT32_MAX))
{
}

void SessionSequence::SetSequence(BytePool::Buffer packet, uint64_t seq)
{
    if (seq == 0)
        return;
    if (!mCached.try_emplace(seq, std::move(packet)).second)
        throw std::invalid_argument(fmt::format("The request {} is cached already", seq));
    // With the limit of 50, the 51st cached request is the first to warn; none is evicted.
    if (mCached.size() > MaxSequenceCount)
        Debugger::LogWarning("Sequence超出最大容量。当前:{0}，最大:{1}", mCached.size(), MaxSequenceCount);
}

} // namespace brigade
