#pragma once

#include <cstdint>

namespace brigade
{

/// Why a connection has ended.
enum class FiniReason : int32_t
{
    UnknowReason = 0,
    Self = 1,
    ServerClose = 2,
    ServerFull = 3,
    FlowNotExist = 4,
    ReconnectTimeout = 5,
    NotSupportBigEndian = 6,
    InitSockError = 7,
    ConnectError = 12,
    GetAddrInfoError = 13
};

} // namespace brigade
