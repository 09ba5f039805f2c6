#pragma once

#include <array>
#include <cstdint>

namespace brigade
{

enum class OperateCommandType : int32_t
{
    Invalid = 0,
    Joystick = 1,
    Operation = 2,
    Skill = 3,
    Status = 4,
    Signal = 5,
    Gm = 6
};

enum class StatusCommandType : int32_t
{
    Offline = 0,
    Online = 1
};

enum class SignalCommandType : int32_t
{
    QuickChat = 0,
    Ping = 1
};

enum class GMCommandType : int32_t
{
    Victory = 0,
    Failure = 1
};

/// One input of a player, which every client executes in the same lockstep frame.
struct SingleCommand
{
    OperateCommandType type = OperateCommandType::Invalid;

    /// A value of the kind's own enumeration, such as SignalCommandType.
    int32_t subType = 0;

    /// Joystick: X and Z in thousandths, and the step it is meant for. Operation: the target's guid. Skill: the step it
    /// is meant for. Quick chat: its id. Ping: the guids of chef and station. What a command lacks is 0.
    std::array<int32_t, 3> args{};

    /// What a ping means; only the scripts know.
    int32_t pingType = 0;

    /// The sender's UTC clock, in 100 nanoseconds since the year 1; 0 when it did not say.
    int64_t startTime = 0;

    /// When this client received it, in milliseconds since 1970; 0 when it did not come in a frame notice.
    int64_t receiveTime = 0;
};

} // namespace brigade
