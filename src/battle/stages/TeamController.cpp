/*
 * Keeps one team's running score and holds its property set between Reset and Clear. Scores arrive
 * as fixed-point numbers, are reduced to integers and are clamped at zero; gains in the last
 * minute also feed a second total. Reset must come before InitData, which uses the property set
 * without a check.
 */
#include "battle/stages/TeamController.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

namespace
{

bool InLastTenSecondsOfScoreRace()
{
    // The mode test comes first, so the stage mode is needed only in a score race. A value of 9999
    // passes, 10000 does not.
    return EngineBattle::Instance()->GetFightMode() == FightMode::ScoreRace &&
           LogicStageManager::Instance()->RaceMode()->Seconds() < 10000;
}

bool HasChef(Team team)
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllPlayers(),
                               [&](const Player* chef) { return chef->GetTeam() == team; });
}

} // namespace

void TeamController::Reset(Team team)
{
    EvolutionManager::LogTrack(TraceId::TeamControllerReset, team);
    ResetGuid();
    mState = {.team = team};
    mState.data = static_cast<TeamData*>(PropertyDataFactory::Get(PropGroup::TeamProp, team, this));
}

void TeamController::InitData()
{
    mState.data->InitProperty();
}

void TeamController::Update(FP deltaTime)
{
    if (mState.data)
        mState.data->UpdateState(deltaTime);

    // The player scan comes last and runs only in the final ten seconds, until the score is taken.
    // A team without a chef is tried again on later updates.
    if (mState.team == Team::NoTeam || mState.hasRecordScore || !InLastTenSecondsOfScoreRace() || !HasChef(mState.team))
        return;
    mState.scoreLeft10s = mState.score;
    mState.hasRecordScore = true;
}

void TeamController::AddScore(FP score, uint64_t playerId)
{
    const int points = score.AsInt();
    // A deduction beyond zero is forgotten, not owed: 5 with -8 gives 0, and a following 4 gives
    // 4.
    mState.score = std::max(0, mState.score + points);

    const FightMode mode = EngineBattle::Instance()->GetFightMode();
    if ((mode != FightMode::ScoreRace && mode != FightMode::Pve) || !LogicStageManager::Instance()->InLastMinute())
        return;

    // Clamped apart from the total: if the first change of the last minute is -10 at a score of
    // 50, the total falls to 40 while this stays 0.
    mState.scoreInLast60s = std::max(0, mState.scoreInLast60s + points);
    if (playerId != 0)
        GameInfoRecorder::Instance()->RecordPlayerFinishOrderLast1M(playerId, points);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_CHANGE_SCORE_LAST_M, mState.scoreInLast60s, mState.team);
}

void TeamController::ReduceScore(FP score)
{
    mState.score = std::max(0, mState.score - score.AsInt());
}

void TeamController::Clear()
{
    EvolutionManager::LogTrack(TraceId::TeamControllerClear);
    AbstractGuidObject::Clear();
    PropertyDataFactory::Put(mState.data);
    // Also drops the pointer to the set just given back, so Data() is null and Update skips the
    // property step until the next Reset.
    mState = {};
}

void TeamController::SetRoundWin(bool roundWin)
{
    mState.roundWin = roundWin;
    DispatchEvent(EventToView::EVT_ROUND_WIN, mState.team);
}

} // namespace brigade
