#pragma once

#include "battle/stages/AbstractStageMode.h"
#include "battle/types/Team.h"

#include <string_view>

namespace brigade
{

/// What the modes have in common in which teams race each other.
class RankedRaceMode : public AbstractStageMode
{
public:
    /// Also decides the winner.
    bool SetDone() override;

    void GameOver() override;

protected:
    /// The names of a mode's analytics events.
    struct AnalyticsEvents
    {
        std::string_view enter;
        std::string_view finish;
        std::string_view win;
    };

    explicit RankedRaceMode(const AnalyticsEvents& events) : mEvents(events) {}

    /// The winner of the finished race: whichever of TeamA and TeamB has the higher score; NoTeam for a draw.
    virtual Team DecideWinner();

    /// Tell the analytics service of a battle on a server.
    void LogEnter() const;
    void LogFinish() const;

private:
    AnalyticsEvents mEvents;
};

} // namespace brigade
