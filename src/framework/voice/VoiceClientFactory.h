#pragma once

#include "core/Port.h"
#include "framework/voice/VoiceClient.h"

#include <memory>

namespace brigade
{

/// Plugged in by a build that has the first voice-chat service's library.
class VoiceClientFactory : public Port<VoiceClientFactory>
{
public:
    /// A client that is ready to use; null without the library.
    virtual std::unique_ptr<VoiceClient> Create() { return nullptr; }
};

} // namespace brigade
