/*
 * Builds, drives and tears down the sessions, each kept in the array slot whose index is its
 * ESessionType. GetSession gives null until Init has run and again after Release.
 */
#include "client/net/NetworkMgr.h"

#include "client/net/Session.h"

#include <stdexcept>

namespace brigade
{

void NetworkMgr::Init()
{
    Release();
    for (size_t type = 0; type < mSessions.size(); ++type)
        mSessions[type] = std::make_shared<Session>(static_cast<ESessionType>(type));

    constexpr int BattleHeartbeatMs = 2000;
    ConnClient& battle = GetSession(ESessionType::Battle)->Connection();
    battle.SetKcpPingInterval(BattleHeartbeatMs);
    battle.SetTcpPingInterval(BattleHeartbeatMs);
    IsInit = true;
}

void NetworkMgr::Release()
{
    IsInit = false;
    // The array is emptied before a session is released, so code that runs during a release finds
    // null in GetSession instead of a session half gone.
    for (const auto& session : std::exchange(mSessions, {}))
        if (session)
            session->Release();
}

void NetworkMgr::Update()
{
    // The copy keeps the session alive through its own Update, even if a handler run there empties
    // the slot.
    for (const auto& slot : mSessions)
        if (const std::shared_ptr<Session> session = slot)
            session->Update();
}

void NetworkMgr::SwitchNetwork()
{
    for (const auto& session : mSessions)
        if (session && session->Connection().IsConnected())
            session->Connection().SwitchNetwork();
}

void NetworkMgr::SetNativeNetworkLogEnable(bool enable)
{
    for (const auto& session : mSessions)
        if (session)
            session->Connection().NativeLogEnable = enable;
}

void NetworkMgr::Clear()
{
    throw std::logic_error("NetworkMgr::Clear is not implemented");
}

} // namespace brigade
