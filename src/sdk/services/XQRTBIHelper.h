#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "sdk/XQSDKCallback.h"

namespace brigade
{

/// Uploads business-intelligence events straight to the configured endpoint, over HTTPS with a signed URL.
class XQRTBIHelper : public PersistentComponentSingleton<XQRTBIHelper>
{
public:
    /// The handler, which may be empty, is called in a later frame: with 0 for the status 200, else with 10000. Without
    /// a configured address nothing is sent. No event is tried twice.
    void TraceEvent(const std::string& tag, bool gzip, const SdkMap& payload, SdkHandler<XQResult> handler);

    /// Cancels all uploads.
    void Clear() override { Routines::StopAll(*this); }
};

} // namespace brigade
