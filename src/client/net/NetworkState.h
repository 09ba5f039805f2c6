#pragma once

#include "core/Singleton.h"
#include "platform/device/Device.h"

namespace brigade
{

/// Notices that the device has changed its network.
class NetworkState : public Singleton<NetworkState>
{
public:
    /// Looks at the device once a second.
    void Update();

    NetworkReachability CurNetworkState() const { return mNetworkReachability; }

    /// On a change to any network, the connections move there and the public address is looked up again.
    void SetCurNetworkState(NetworkReachability reachability);

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    float mNetStateCheckElapse = 0;
    NetworkReachability mNetworkReachability = Device::Reachability();
};

} // namespace brigade
