#pragma once

#include "platform/net/FiniReason.h"

#include <string>
#include <string_view>

namespace brigade
{

/// What a connection tells its owner: from inside Update, but for the end that Close reports. A callback may call the
/// connection, but not destroy it.
class ConnectionListener
{
public:
    virtual ~ConnectionListener() = default;

    /// Valid during the call, and never empty.
    virtual void OnMessage(std::string_view /*message*/) {}

    virtual void OnConnectSuccess() {}
    virtual void OnKcpConnectSuccess() {} ///< UDP gets through
    virtual void OnDisconnect() {}
    virtual void OnReconnect() {} ///< follows OnDisconnect, once for all attempts
    virtual void OnReconnectSuccess() {}

    // OnFini follows either.
    virtual void OnConnectFailed() {}
    virtual void OnReconnectFailed() {}
    virtual void OnFini(FiniReason /*reason*/) {}

    virtual void OnLogDebug(const std::string& /*text*/) {}
    virtual void OnLogError(const std::string& /*text*/) {}
};

} // namespace brigade
