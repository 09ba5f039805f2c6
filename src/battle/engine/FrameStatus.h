#pragma once

#include <cstdint>

namespace brigade
{

/// A client's state hash after a step, as it is reported to the battle server.
struct FrameStatus
{
    int32_t frame = 0;
    uint64_t status_hash = 0;
    uint64_t uid = 0; ///< the client leaves it to the server
};

} // namespace brigade
