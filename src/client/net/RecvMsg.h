#pragma once

#include <cstdint>

namespace brigade
{

class Envelope;

/// The handlers of the battle's messages. Each gets the time of arrival, in milliseconds since 1970, and ignores what
/// does not fit the state of the battle.
class RecvMsg
{
public:
    /// The commands of one step.
    static void BattleFrameNtf(const Envelope& msg, int64_t time);

    /// Steps that were missed.
    static void GetHistoryFrameRsp(const Envelope& msg, int64_t time);

    /// The start time of an observed battle, or a page of its steps.
    static void GetObserverBattleDataRsp(const Envelope& msg, int64_t time);

    /// How far each player has loaded.
    static void ReportLoadingNtf(const Envelope& msg, int64_t time);

    /// Begins the battle, or has it begin as soon as it is built.
    static void BattleStartNtf(const Envelope& msg, int64_t time);

    /// The clients have desynced: reports it and, if the server says so, offers to enter the battle again.
    static void BattleHashInconsistentNtf(const Envelope& msg, int64_t time);

    /// The server's final word, which ends the battle session.
    static void BattleReportNtf(const Envelope& msg, int64_t time);

    static void MakeMatchNtf(const Envelope& msg, int64_t time);
    static void PlayerInfoNtf(const Envelope& msg, int64_t time);

    /// The desync statistics of a version, for the developers' log.
    static void GetBattleCheckStatRsp(const Envelope& msg, int64_t time);
};

} // namespace brigade
