#pragma once

#include "data/BattleFrame.h"
#include "data/MatchInfo.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ProtoComm
{
class SingleCommand;
} // namespace ProtoComm

namespace brigade
{

class Envelope;

/// Converts between battle messages and the simulation's plain records. An invalid command, and a seat beyond the
/// number of chefs, are logged and dropped, so that every client still runs the same step and none desyncs.
class BattleCodec
{
public:
    /// Reads the step of a frame notice; false when the envelope holds none.
    static bool ReadFrame(const Envelope& notice, int32_t chefCount, int64_t receiveTime, BattleFrame& frame);

    /// The missed steps that a history reply brings, in its order.
    static std::vector<BattleFrame> ReadHistory(const Envelope& reply, int32_t chefCount);

    /// Reads one step as files and observer data keep it; false when it is malformed.
    static bool DecodeFrame(std::string_view bytes, int32_t chefCount, BattleFrame& frame);

    /// Replaces the bytes by the step in the form that DecodeFrame reads.
    static void EncodeFrame(const BattleFrame& frame, std::string& bytes);

    /// Fills an empty message with a command.
    static void WriteCommand(const SingleCommand& command, ProtoComm::SingleCommand& message);

    /// The match of a match notice; nothing when the notice names none.
    static std::optional<MatchInfo> ReadMatch(const Envelope& notice);

    /// A match as observer data keeps it; nothing when there is none or it is malformed.
    static std::optional<MatchInfo> DecodeMatch(std::string_view bytes);
};

} // namespace brigade
