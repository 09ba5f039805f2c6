#pragma once

#include "client/net/ESessionType.h"
#include "core/Singleton.h"

#include <array>
#include <memory>

namespace brigade
{

class Session;

/// Owns the three sessions.
class NetworkMgr : public Singleton<NetworkMgr>
{
public:
    /// Makes new sessions, after releasing those that exist.
    void Init();
    void Release();

    /// Updates the gateway's, the game's and the battle's session, in that order.
    void Update();

    /// Null before Init and after Release. Whoever calls into a session holds it, since a script that it runs may
    /// release it. Throws std::out_of_range for a type that is none.
    std::shared_ptr<Session> GetSession(ESessionType type) const { return mSessions.at(static_cast<size_t>(type)); }

    /// Moves the connections that are up to the device's new network.
    void SwitchNetwork();

    void SetNativeNetworkLogEnable(bool enable);

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    std::array<std::shared_ptr<Session>, 3> mSessions;
};

} // namespace brigade
