/*
 * Builds end conditions from their descriptions and runs the life that all kinds share. The table
 * in KindOf links a type to its maker, which Create uses, and to its trace, which Clear uses.
 * Subclasses report numbers through ChangeValue, which shows them, has the stars counted and
 * finishes the condition at its limit. Passing a threshold can change the stage mode's star count,
 * and finishing can ask LogicStageManager to end the race, so the mode must be stored there before
 * values start to change.
 */
#include "battle/stages/conditions/OverObserver.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/conditions/CountingObserver.h"
#include "battle/stages/conditions/ScoreObservers.h"
#include "battle/stages/conditions/ServingObservers.h"
#include "battle/stages/conditions/TimeObservers.h"
#include "events/EventBus.h"
#include "events/EventToView.h"

#include <algorithm>
#include <optional>

namespace brigade
{

namespace
{

// Gives each constructor a plain function with one common signature, since a constructor's own
// address cannot be stored in the table.
template <class Observer>
std::unique_ptr<OverObserver> MakeObserver(const OverCondition& condition)
{
    return std::make_unique<Observer>(condition);
}

struct ObserverKind
{
    OverConditionType type;
    std::unique_ptr<OverObserver> (*make)(const OverCondition&);
    // Empty for kinds that log no entry of their own; Clear logs the shared OverObserverClear
    // either way.
    std::optional<TraceOf<>> clearTrace;
};

const ObserverKind* KindOf(OverConditionType type)
{
    using enum OverConditionType;
    using enum TraceId;
    // Static because KindOf returns a pointer into it. Several types share a class, so
    // CountingObserver has to look at its type again to choose its event. A type without a row
    // makes Create return null.
    static constexpr ObserverKind kinds[] = {
        {Timeout, MakeObserver<TimeOutObserver>, std::nullopt},
        {Score, MakeObserver<ScoreObserver>, TraceOf<>(ScoreObserverClear)},
        {Expire, MakeObserver<CountingObserver>, TraceOf<>(RecipeExpireObserverClear)},
        {Dead, MakeObserver<CountingObserver>, TraceOf<>(DeadObserverClear)},
        {Burn, MakeObserver<CountingObserver>, TraceOf<>(BurnObserverClear)},
        {Bin, MakeObserver<CountingObserver>, TraceOf<>(BinObserverClear)},
        {Forcewin, MakeObserver<TimeOutObserver>, std::nullopt},
        {ScoreLastMinute, MakeObserver<ScoreObserver>, TraceOf<>(LastMScoreObserverClear)},
        {TipScore, MakeObserver<CountingObserver>, TraceOf<>(TipScoreObserverClear)},
        {PassFood, MakeObserver<CountingObserver>, TraceOf<>(PassFoodObserverClear)},
        {GetFoodSecond, MakeObserver<CountingObserver>, TraceOf<>(GetFoodInMObserverClear)},
        {CutFoodSecond, MakeObserver<CountingObserver>, TraceOf<>(CutFoodInMObserverClear)},
        {CookSecond, MakeObserver<CountingObserver>, TraceOf<>(CookFoodInMObserverClear)},
        {WashSecond, MakeObserver<CountingObserver>, TraceOf<>(WashPlateInMObserverClear)},
        {GetFood, MakeObserver<CountingObserver>, TraceOf<>(GetFoodObserverClear)},
        {CutFood, MakeObserver<CountingObserver>, TraceOf<>(CutFoodObserverClear)},
        {Cook, MakeObserver<CountingObserver>, TraceOf<>(CookFoodObserverClear)},
        {Wash, MakeObserver<CountingObserver>, TraceOf<>(WashPlateObserverClear)},
        {FinishOrder, MakeObserver<CountingObserver>, TraceOf<>(FinishOrderObserverClear)},
        {FinishOrderInOrder, MakeObserver<FinishOrderInOrderObserver>, TraceOf<>(FinishOrderInOrderObserverClear)},
        {UseSkill, MakeObserver<CountingObserver>, TraceOf<>(UseSkillObserverClear)},
        {ScoreOverEnemy, MakeObserver<ScoreObserver>, TraceOf<>(ScoreOverEnemyObserverClear)},
        {WarningSecond, MakeObserver<WarningTimeObserver>, TraceOf<>(WarningTimeObserverClear)},
        {NextOrder, MakeObserver<FinishOrderTimeIntervalObserver>, TraceOf<>(FinishOrderTimeIntervalObserverClear)},
        {DeductionScore, MakeObserver<ScoreReductionObserver>, TraceOf<>(ScoreReductionObserverClear)},
        {FinishSpecificOrder, MakeObserver<FinishSpecificOrderObserver>, TraceOf<>(FinishSpecificOrderObserverClear)},
    };
    const auto kind = std::ranges::find(kinds, type, &ObserverKind::type);
    return kind == std::end(kinds) ? nullptr : kind;
}

/// The stars that passing a threshold is worth.
int StarsOfThreshold(OverConditionType type, OverConditionWinType outcome)
{
    using enum OverConditionWinType;
    // AddWin earns a star here only for Forcewin; with another type it goes on to the TakesStars
    // test below.
    if (outcome == AddQuit || outcome == AddContinue || (outcome == AddWin && type == OverConditionType::Forcewin))
        return 1;
    return TakesStars(outcome) ? -1 : 0;
}

} // namespace

std::unique_ptr<OverObserver> OverObserver::Create(const OverCondition& condition)
{
    const ObserverKind* kind = KindOf(condition.type);
    return kind ? kind->make(condition) : nullptr;
}

OverObserver::OverObserver(const OverCondition& condition)
    : mLimit(condition.limit), mType(condition.type), mOutcome(condition.outcome), mTeam(condition.team),
      mId(condition.id), mStarParams(condition.starParams.begin(), condition.starParams.end())
{
}

void OverObserver::Clear()
{
    // The lookup needs no null check, because Create makes only types that have a row and mType is
    // not reset here.
    if (const auto trace = KindOf(mType)->clearTrace)
        EvolutionManager::LogTrack(*trace);
    EvolutionManager::LogTrack(TraceId::OverObserverClear);

    // Cancelled so that no later event reaches the cleared observer: with mDone false and the
    // limit at 0, a value of 0 or more would finish it again.
    mSubscription.Cancel();
    mOutcome = OverConditionWinType::Invalid;
    mStarParams.clear();
    mStarsPassed = 0;
    mDone = false;
    mId = 0;
    mLimit = 0;
    AbstractEventable::Clear();
}

void OverObserver::ConvertForReport(int battleTime)
{
    // The flag is set by the same call that tests it, so a second report cannot convert a value
    // that is already converted.
    if (!std::exchange(mConverted, true))
        mValue = ReportedValue(battleTime);
}

void OverObserver::NextStartParam()
{
    if (StarsToCome() > 0)
        ++mStarsPassed;
}

void OverObserver::ChangeStarUnidirectional()
{
    // A threshold of 0 or less is not treated as one. This is a single test, not a loop, so one
    // call passes at most one threshold.
    if (CurStartParam() > 0 && mValue >= CurStartParam())
        PassThreshold();
}

bool OverObserver::CheckNeedQuit() const
{
    using enum OverConditionWinType;
    return mOutcome == AddQuit || mOutcome == DeductionQuit || mOutcome == Quit;
}

void OverObserver::ChangeValue(int value)
{
    mValue = value;
    // Stands before the mDone test, so the display keeps following the value after the condition
    // has finished, while stars and limit are no longer judged.
    Show(value);
    if (mDone)
        return;

    // Stars come before the limit, because Finish may end the race: a value that reaches the last
    // threshold and the limit together is still judged for its star first.
    CountStars();
    if (mValue >= mLimit)
        Finish();
}

void OverObserver::Show(int number) const
{
    EventManager.DispatchLuaEvent(EventToView::EVT_CHANGE_GAME_OVER_CONDITION, static_cast<int>(mType), number);
}

void OverObserver::PassThreshold()
{
    // An outcome worth 0 stars leaves the mode alone, but the threshold is still used up by
    // NextStartParam below.
    if (const int stars = StarsOfThreshold(mType, mOutcome); stars != 0)
    {
        AbstractStageMode& mode = *LogicStageManager::Instance()->RaceMode();
        mode.SetStartCount(mode.StartCount() + stars);
    }
    NextStartParam();
}

void OverObserver::Finish()
{
    // Set before RaceOver, so a value that changes while the race is being ended cannot finish the
    // condition twice. Outcomes that do not quit only mark it as done, and the battle goes on.
    mDone = true;
    if (CheckNeedQuit())
        LogicStageManager::Instance()->RaceOver();
}

} // namespace brigade
