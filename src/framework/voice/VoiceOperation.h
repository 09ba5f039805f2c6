#pragma once

#include <functional>

namespace brigade
{

/// What the first voice-chat service can be asked to do, one after the other.
enum class VoiceOperationType
{
    Login,
    Logout,
    JoinChannel,
    LeaveChannel
};

/// Where a request stands.
enum class RunningState
{
    Init,
    Started,
    Ended
};

/// One request that waits for its turn, and for the service to reach the state that ends it.
struct VoiceOperation
{
    VoiceOperationType type = VoiceOperationType::Login;
    std::function<void()> onEnd; ///< runs once the request's goal is reached
    RunningState state = RunningState::Init;
};

} // namespace brigade
