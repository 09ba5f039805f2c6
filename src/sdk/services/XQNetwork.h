#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "sdk/XQSDKCallback.h"

namespace brigade
{

enum class XQReachable
{
    None = 0,
    Wifi = 1,
    WWAN = 2
};

/// The SDK's own HTTP requests. They live as long as this component, and answer on the main thread; a handler may be
/// empty.
class XQNetwork : public PersistentComponentSingleton<XQNetwork>
{
public:
    static XQReachable Reachable();

    /// Posts JSON and reads the answer's envelope {"code", "msg", "payload", "data"}. Without a network it answers at
    /// once.
    void POST(const std::string& url, const SdkMap& content, SdkHandler<XQDataResult> handler);

    /// Replaces the file by what the URL serves, unless that is an envelope with an error. The code is 0 only when the
    /// file was written.
    void Download(const std::string& url, const std::string& path, SdkHandler<XQResult> handler);

    /// Reports the reachability every second, changed or not.
    void ObserveReachable(SdkHandler<XQReachable> handler);

    /// Cancels all requests and observers.
    void Clear() override { Routines::StopAll(*this); }
};

} // namespace brigade
