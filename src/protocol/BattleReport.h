#pragma once

#include "protocol/Envelope.h"

#include <memory>
#include <string>

namespace brigade
{

struct BattleStatistics;
struct FighterStatistics;
struct StageStatistics;
struct TeamStatistics;

/// Turns the report of a battle into the messages that carry it.
class BattleReport
{
public:
    /// The request for the battle server.
    static std::unique_ptr<Envelope> ReportBattleReq(const BattleStatistics& statistics);

    /// The request for the game server, after a story stage that had no battle server.
    static std::unique_ptr<Envelope> PveStageEndReq(const BattleStatistics& statistics);

    /// The report alone, as the frame trace keeps it, and its parts.
    static std::string Encode(const BattleStatistics& statistics);
    static std::string Encode(const StageStatistics& statistics);
    static std::string Encode(const TeamStatistics& statistics);
    static std::string Encode(const FighterStatistics& statistics);
};

} // namespace brigade
