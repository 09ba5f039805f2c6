#pragma once

#include "sdk/records/SdkValue.h"

namespace brigade
{

/// Sends battle events to the monitoring service, each with a head that describes the player and the client.
class XQGameClient
{
public:
    /// Sets a value of the head of all later events.
    static void RefreshHead(const std::string& key, const std::string& value) { mHeadDic[key] = value; }

    /// Adds "event_type" to the payload and sends it.
    static void BattleTraceEvent(const std::string& eventName, SdkMap& payload);

    /// Forgets the head.
    static void Shutdown() { mHeadDic.clear(); }

private:
    static inline SdkMap mHeadDic;
};

} // namespace brigade
