#pragma once

#include "core/Port.h"
#include "framework/voice/RtcEngine.h"

#include <memory>
#include <string>

namespace brigade
{

/// Plugged in by a build that has the second voice-chat service's library.
class RtcEngineFactory : public Port<RtcEngineFactory>
{
public:
    /// The engine of an application id; null without the library.
    virtual std::unique_ptr<RtcEngine> Create(const std::string& /*appId*/, IRtcListener& /*listener*/)
    {
        return nullptr;
    }
};

} // namespace brigade
