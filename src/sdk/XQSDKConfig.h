#pragma once

#include "sdk/records/SdkValue.h"

namespace brigade
{

/// The values of the SDK's configuration, a JSON document that the native side owns. Nothing is cached.
class XQSDKConfig
{
public:
    /// The whole document; nothing when it is no JSON object.
    static std::optional<SdkMap> Config();

    /// The section of one service; nothing when it is no JSON object.
    static std::optional<SdkMap> Section(const std::string& name);

    /// Chooses the debug project of the monitoring service; on unless the document says otherwise.
    static bool Debug() { return Flag("Talvek", "debug", true); }
    static SdkText GameId() { return Text("Talvek", "gameId"); }

    /// Whether monitoring knows the user by the game's id, rather than by the SDK's client id.
    static bool RUMUID() { return Flag("RUM", "uid", false); }
    static SdkText RUMAppId() { return Text("RUM", Debug() ? "appId_debug" : "appId"); }
    static SdkText RUMToken() { return Text("RUM", Debug() ? "token_debug" : "token"); }
    static SdkText RUMUrl() { return Text("RUM", "url"); }

    static SdkText CustomerServiceAppId() { return Text("CustomerService", "appId"); }
    static SdkText CustomerServiceAppKey() { return Text("CustomerService", "appKey"); }
    static SdkText CustomerServiceDomain() { return Text("CustomerService", "domain"); }

    /// The attribution token of in-app-ad events.
    static SdkText AdjustIAA_IS() { return Text("Adjust", "iaa_is"); }

    /// The signing key of event uploads, and their host and path without a scheme.
    static SdkText BIKey() { return Text("BI", "key"); }
    static SdkText BIUrl() { return Text("BI", "url"); }

    static SdkText IronSourceAppKey() { return Text("IronSource", "appKey"); }

private:
    static SdkText Text(const std::string& section, const std::string& key);

    /// A value that is no boolean is logged and counts as missing.
    static bool Flag(const std::string& section, const std::string& key, bool fallback);
};

} // namespace brigade
