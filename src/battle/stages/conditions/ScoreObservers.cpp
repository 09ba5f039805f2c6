/*
 * Ties end conditions to the score of a team. Start subscribes to a score event, and ChangeScore
 * turns what arrives into the observer's value. ScoreObserver hands that value to the base, which
 * shows it, counts stars and checks the limit. ScoreReductionObserver also acts on the score:
 * Update takes points through TeamManager, while the check for the end sits in ChangeScore, so it
 * finishes on a score event and not on the step itself.
 */
#include "battle/stages/conditions/ScoreObservers.h"

#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"

#include <algorithm>

#include <keywords_client.pb.h>

namespace brigade
{

void ScoreObserver::Start()
{
    const bool lastMinute = ObserverType() == OverConditionType::ScoreLastMinute;
    ListenTo(lastMinute ? EventToLogic::EVT_CHANGE_SCORE_LAST_M : EventToLogic::EVT_CHANGED_SCORE,
             Listen<&ScoreObserver::ChangeScore>(this));
}

void ScoreObserver::CountStars()
{
    // The other outcomes use the base rule, which passes one threshold at a time and never goes
    // back.
    if (OutcomeType() != OverConditionWinType::Quit && OutcomeType() != OverConditionWinType::Continue)
        return ChangeStarUnidirectional();

    const std::span<const int> thresholds = StarParams();
    // The index of the first threshold above the value is the number reached, which holds only if
    // they ascend. With 100, 200, 300 and a value of 250 it is 2; a value of exactly 200 also
    // gives 2, and 300 or more gives 3.
    const auto missed = std::ranges::find_if(thresholds, [&](int threshold) { return threshold > mValue; });
    LogicStageManager::Instance()->RaceMode()->SetScoreStarCount(static_cast<int>(missed - thresholds.begin()));
}

void ScoreObserver::ChangeScore(int score, Team team)
{
    // Either team's change moves the lead, so here the team is not checked and the lead is worked
    // out anew from both scores.
    if (ObserverType() == OverConditionType::ScoreOverEnemy)
        ChangeValue(Lead());
    else if (team == GetTeam())
        ChangeValue(score);
}

int ScoreObserver::Lead() const
{
    const TeamManager& teams = *TeamManager::Instance();
    return std::max(0, teams.GetScore(GetTeam()) - teams.GetScore(TeamExtension::Opponent(GetTeam())));
}

ScoreReductionObserver::ScoreReductionObserver(const OverCondition& condition) : OverObserver(condition)
{
    if (!condition.specialParams.empty())
        mInitScore = condition.specialParams.front();
}

void ScoreReductionObserver::Start()
{
    // The optional tells a missing parameter from a start score of 0. The score is added before
    // the subscription at the end of this method.
    if (mInitScore)
        TeamManager::Instance()->AddScore(GetTeam(), *mInitScore, 0);
    else
        Debugger::LogError("End condition {} has no initial score", Id());

    DataManager& tables = *DataManager::Instance();
    mAttenuation = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_SHERIFF_VELOCITY_ATTENUATION);
    mGrowing = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_SHERIFF_VELOCITY_INCREASE);
    ListenTo(EventToLogic::EVT_CHANGED_SCORE, Listen<&ScoreReductionObserver::ChangeScore>(this));
}

void ScoreReductionObserver::Update(FP deltaTime)
{
    constexpr FP oneSecond = 1000;
    if (mDone)
        return;

    mTimer += deltaTime;
    if (mTimer < oneSecond)
        return;

    // What ran over the second is dropped: with steps of 300 ms the reduction comes after 1200 ms.
    mTimer = 0;
    const FP elapsed = LogicStageManager::Instance()->ElapsedTime();
    // With 5 points at first, 2 more for each second and 10000 ms elapsed, this takes 5 + 2 *
    // 10000 / 1000 = 25 points.
    TeamManager::Instance()->ReduceScore(GetTeam(), mAttenuation + mGrowing * elapsed / oneSecond);
}

void ScoreReductionObserver::ChangeScore(int score, Team team)
{
    if (team != GetTeam())
        return;

    // Sets the value without ChangeValue, which would count stars and check the limit; this kind
    // ends at zero instead. Value and display go on following the score once it is done.
    mValue = score;
    Show(score);
    if (!mDone && score <= 0)
        Finish();
}

} // namespace brigade
