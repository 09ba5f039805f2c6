#pragma once

#include "client/net/ConnClient.h"
#include "client/net/ESessionType.h"
#include "client/net/SessionSequence.h"

#include <vector>

namespace brigade
{

class Envelope;

/// The session with one server. Requests over the reliable stream are numbered, and sent again after a reconnection
/// until they are answered. What arrives goes to MsgHandler, and unless that is done with it, to the scripts.
class Session
{
public:
    /// Receives Connected, or the FiniReason with which a connection ended.
    using ConnectCallback = std::function<void(int code)>;

    /// A new connection is up, and the scripts are to log in.
    static constexpr int Connected = -1;

    explicit Session(ESessionType type);
    ~Session();

    /// Ends the connection for good, and drops the cache and the callbacks.
    void Release();

    /// Delivers the connection codes of the last poll, then polls.
    void Update();

    ConnClient& Connection() { return mConnClient; }

    /// Connects to the addresses that the connection was given. Codes of the connection before are dropped.
    void AsyncMultiIPConnect(ConnectCallback action);
    void SetAsyncCallback(ConnectCallback action) { mAction = std::move(action); }

    /// Takes the number for a request that the scripts encode themselves.
    uint64_t GetSequence() { return mSequence.GetSequence(); }

    /// Forgets the requests that are unanswered.
    void ClearSequence() { mSequence.ClearAllCachedMsg(); }

    /// Over the reliable stream, numbered and cached even without a connection; or over KCP, if there is one.
    void Send(Envelope& msg, bool tcp);

    /// Sends and caches a request that carries the number `seq`.
    void SendLua(std::string_view data, uint64_t seq);

    /// Handles one packet. A failure is logged, and ends only that packet.
    void OnRecv(std::string_view packet, int64_t time);

private:
    void SendImpl(std::string_view packet, bool tcp);
    size_t SendAllCachedMsg();
    void Dispatch(Envelope& msg, std::string_view packet, int64_t time);

    void OnConnectSuccess();
    void OnReconnectSuccess();
    void OnConnectFini(FiniReason reason);

    const ESessionType mType;
    ConnClient mConnClient;
    SessionSequence mSequence;
    bool mIsSendLogin = false; ///< from a new connection until its end; a reconnection meanwhile is transparent
    std::vector<int> mOnConnectFiniList;
    int mConnects = 0; ///< counts the attempts that the scripts have begun
    ConnectCallback mAction;
    std::unique_ptr<Envelope> mSpareEnvelope; ///< reused for each packet; null while one is handled
};

} // namespace brigade
