#pragma once

#include "support/CapturedLog.h"
#include "support/battle/ShownBattle.h"

#include <string>

namespace brigade
{

/// A sample stage with all views on, in a game of its own, whose log is kept.
class LoggedBattle : private CapturedLog, public SampleGame, public ShownBattle
{
public:
    explicit LoggedBattle(const RoomSetup& setup = {}, TablesOf whose = TablesOf::Tests)
        : SampleGame(whose), ShownBattle(*this, setup)
    {
    }

    /// The error lines so far, for `EXPECT_EQ(battle.Errors(), "")`.
    std::string Errors() const
    {
        std::string errors;
        for (const Line& line : lines)
            if (line.level == LogLevel::Error)
                errors += line.text + "\n";
        return errors;
    }
};

} // namespace brigade
