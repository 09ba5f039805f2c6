/*
 * Polls the device's reachability and, on a change, moves the connections and starts a new lookup
 * of the public address.
 */
#include "client/net/NetworkState.h"

#include "client/config/IPManager.h"
#include "client/net/NetworkMgr.h"
#include "core/Clock.h"
#include "core/Debugger.h"

#include <stdexcept>

namespace brigade
{

void NetworkState::Update()
{
    constexpr float CheckInterval = 1;
    // Unscaled time keeps the rate of the checks when game time is slowed or paused.
    mNetStateCheckElapse += Clock::UnscaledDeltaTime();
    if (mNetStateCheckElapse <= CheckInterval)
        return;
    mNetStateCheckElapse = 0;
    SetCurNetworkState(Device::Reachability());
}

void NetworkState::SetCurNetworkState(NetworkReachability reachability)
{
    // None is stored too, so going from Carrier to None and back to Carrier switches the
    // connections at the second change.
    if (std::exchange(mNetworkReachability, reachability) == reachability)
        return;

    // Indexed by the enum's value, so the names must keep the order of NetworkReachability.
    constexpr const char* Names[] = {"None", "Carrier", "LocalArea"};
    Debugger::Log("NetStateChange to {0}", Names[static_cast<int>(reachability)]);
    if (reachability == NetworkReachability::None)
        return;
    NetworkMgr::Instance()->SwitchNetwork();
    Routines::Start(IPManager::TryGetIp());
}

void NetworkState::Clear()
{
    throw std::logic_error("NetworkState::Clear is not implemented");
}

} // namespace brigade
