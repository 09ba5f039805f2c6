/*
 * Settles a race between teams and logs it. SetDone stores the winner that the virtual
 * DecideWinner names, and GameOver must come after it, as LogFinish asks whether the local team
 * won. Events go out only for a battle that needs a server.
 */
#include "battle/stages/modes/RankedRaceMode.h"

#include "battle/engine/EngineBattle.h"
#include "battle/ports/BattleAnalytics.h"
#include "battle/ports/LocalPlayer.h"
#include "battle/stages/TeamManager.h"

namespace brigade
{

namespace
{

void LogRaceEvent(std::string_view name)
{
    if (!EngineBattle::Instance()->CheckNeedServer())
        return;

    const LocalPlayerInfo player = LocalPlayer::Instance().SelfPlayerInfo();
    const AnalyticsParam params[] = {
        {"playerLevel", player.level}, {"rankLevel", player.rank}, {"chefId", player.heroIdInUse}};
    BattleAnalytics::Instance().LogAppEvent(name, params);
}

} // namespace

bool RankedRaceMode::SetDone()
{
    if (!AbstractStageMode::SetDone())
        return false;

    // A subclass that decides by something other than the score must have that data ready by now,
    // because DecideWinner runs inside SetDone.
    TeamManager::Instance()->SetWinnerTeam(DecideWinner());
    return true;
}

void RankedRaceMode::GameOver()
{
    AbstractStageMode::GameOver();
    LogFinish();
}

Team RankedRaceMode::DecideWinner()
{
    const int scoreA = TeamManager::Instance()->GetScore(Team::TeamA);
    const int scoreB = TeamManager::Instance()->GetScore(Team::TeamB);
    if (scoreA == scoreB)
        return Team::NoTeam;
    return scoreA > scoreB ? Team::TeamA : Team::TeamB;
}

void RankedRaceMode::LogEnter() const
{
    LogRaceEvent(mEvents.enter);
}

void RankedRaceMode::LogFinish() const
{
    LogRaceEvent(mEvents.finish);
    if (LocalTeamWon())
        LogRaceEvent(mEvents.win);
}

} // namespace brigade
