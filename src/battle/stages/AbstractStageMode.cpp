/*
 * Runs the clock, the stars and the end of a battle for the concrete modes. Initialize takes the
 * rules and sets the clock, Update moves it and sounds the countdown, and SetDone marks the end
 * once and tells the engine. GameOver then builds the final report, sends it and informs the other
 * services. Clear returns the mode to an empty state, after which Initialize has to supply rules
 * again.
 */
#include "battle/stages/AbstractStageMode.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr int CountdownSeconds = 5;

FP NoTimeWithoutData(std::string_view operation)
{
    Debugger::LogError("[{}] _dataRace is null Error !!!", operation);
    return 0;
}

} // namespace

AbstractStageMode::AbstractStageMode() = default;
AbstractStageMode::~AbstractStageMode() = default;

void AbstractStageMode::Initialize(const DataFormula* data)
{
    mDataRace = data;
    // Despite its name, the member counts milliseconds.
    mSeconds = data->BattleTime();
    // With a battle time of 180000 and a final time of 30000 the timer is set to 150000. Its
    // callback holds a bare pointer to this mode, which must therefore outlive the timer.
    if (!data->FinalTimeBuffKey().empty() && data->FinalTime() > 0)
        LogicStageManager::Instance()->AddTimer(mSeconds - data->FinalTime(), [this] { StartSuperMode(); });
}

void AbstractStageMode::Update(FP deltaTime)
{
    // Both clocks move by the same whole number, so a dropped fraction does not make them drift
    // apart.
    mSeconds -= deltaTime.AsInt();
    mElapsedTime += deltaTime.AsInt();
    LeftSecondsAudio();
}

bool AbstractStageMode::SetDone()
{
    // The flag is set before the engine is told, so a repeated call, even one from within that
    // step, returns false and does nothing more.
    if (std::exchange(mDone, true))
        return false;

    EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagEnd);
    return true;
}

void AbstractStageMode::GameOver()
{
    DispatchEvent(EventToView::EVT_TIME_UP);
    BattleServer::Instance().SendResult(Settle(true));
    ReportOutcome();
}

void AbstractStageMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::StageModeClear);
    AbstractEventable::Clear();
    mDataRace = nullptr;
    mDone = false;
    mSeconds = 0;
    mElapsedTime = 0;
    mSettleMsg.reset();
    mInSuperMode = false;
    SetStartCount(0);
    mScoreStarCount = 0;
}

FP AbstractStageMode::GetIncreaseTime(FP curTime) const
{
    if (!mDataRace)
        return NoTimeWithoutData("GetIncreaseTime");
    // With a battle time of 60000, a clock at 58000 and an increase of 5000, only 2000 is granted.
    return std::min(mDataRace->FinishIncreaseTime(), mDataRace->BattleTime() - curTime.AsInt());
}

FP AbstractStageMode::GetReduceTime(FP leftTime) const
{
    if (!mDataRace)
        return NoTimeWithoutData("GetReduceTime");
    // A reduction of 5000 on a clock with 3000 left takes 3000.
    return std::min(mDataRace->FinishReduceTime(), leftTime.AsInt());
}

FP AbstractStageMode::GetOrderOutReduceTime(FP leftTime) const
{
    if (!mDataRace)
        return NoTimeWithoutData("GetOrderOutReduceTime");
    return std::min(mDataRace->OutReduceTime(), leftTime.AsInt());
}

void AbstractStageMode::SetStartCount(int count)
{
    // The event says whether the count rises, so it must go out before the old count is
    // overwritten. Going from 2 to 3 sends true; an equal or lower count sends false.
    EventManager.DispatchLuaEvent(EventToView::EVT_CHANGE_STAR_COUNT, count > mStartCount);
    mStartCount = count;
}

void AbstractStageMode::LeftSecondsAudio()
{
    // The division truncates, so second 0 reaches from 999 to -999.
    const int second = mSeconds / 1000;
    // At 5000 the second is 5 and nothing plays; at 4999 it is 4 and the first sound comes.
    // Remembering the second keeps later steps within it silent.
    if (second < 0 || second >= CountdownSeconds || second == mLastAlarmSecond)
        return;

    DispatchEvent(EventToView::EVT_PLAY_SOUND, second > 0 ? CountdownSound : LastSecondSound);
    mLastAlarmSecond = second;
}

void AbstractStageMode::AddClockCondition(OverConditionWinType outcome) const
{
    // The present clock value becomes the time limit, so the clock has to be set before this is
    // called.
    LogicStageManager::Instance()->AddOverObserver(OverConditionType::Timeout, mSeconds, 0, outcome, {}, {},
                                                   Team::NoTeam);
}

const BattleStatistics& AbstractStageMode::Settle(bool isEnd)
{
    // Replaces the previous report, so a reference returned by an earlier call is no longer valid.
    mSettleMsg = std::make_unique<BattleStatistics>(GameInfoRecorder::Instance()->GetSendMsg(isEnd));
    return *mSettleMsg;
}

void AbstractStageMode::ReportOutcome()
{
    if (EngineBattle::Instance()->CheckNeedServer())
        GameInfoRecorder::Instance()->SendBattleRecordToRUM();
    // Who watches has no mission of their own.
    if (GameRoom::Instance()->MissionId != 0 && !EngineBattle::Instance()->IsWatched())
        BattleServer::Instance().SendMissionEnd(LocalTeamWon(), false);
}

bool AbstractStageMode::LocalTeamWon()
{
    return MoveableManager::Instance()->CheckSelfSameTeam(TeamManager::Instance()->GetWinnerTeam());
}

void AbstractStageMode::StartSuperMode()
{
    for (const auto& [team, record] : TeamManager::Instance()->TeamDataDict())
        ILuaSkillManager::Instance().CreateStageState(mDataRace->FinalTimeBuffKey(), record->Data());
    // Set before the event, so that its listeners already find InSuperMode true.
    mInSuperMode = true;
    DispatchEvent(EventToView::EVT_START_SUPER_MODE);
}

} // namespace brigade
