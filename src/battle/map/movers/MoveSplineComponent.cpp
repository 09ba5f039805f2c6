/*
 * Runs a mover by its timetable. Idle counts the wait, warns ahead of its end and then goes
 * through BeforeStart into Moving within the same call; MoveEnd sets the next wait and falls back
 * into Idle. The period and the index of the run in its cycle select path and wait, and they
 * change between runs or at a round reset. A null mTimetable means that the mover stays at rest
 * for good.
 */
#include "battle/map/movers/MoveSplineComponent.h"

#include "battle/entities/AbstractMoveable.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/tables/DataMoveObjectConfig.h"
#include "core/Debugger.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

// A timetable without periods counts as none, so that Period() has an entry to return whenever
// mTimetable is set. A warning time below 1 becomes the default.
MoveSplineComponent::MoveSplineComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record,
                                         const DataMoveObjectConfig* timetable)
    : MoveComponent(moveable, record),
      mTimetable(timetable && !timetable->MoveObjectPeriods().empty() ? timetable : nullptr),
      mWarningTime(record.move_warning_time() < 1 ? DefaultWarningTime : record.move_warning_time())
{
    if (mTimetable)
        mWaitTime = Period().beginWaitTime;
    else
        Debugger::LogError("A mover has no timetable and will not move, name = {0}", record.name());
}

void MoveSplineComponent::RoundReset()
{
    MoveComponent::RoundReset();
    if (!mTimetable)
        return;
    // The run that was broken off may have hidden it.
    SetObjectActive(true);
    mPeriod = 0;
    mWaitTime = Period().beginWaitTime;
    // The place in the cycle is kept if the first period has such a run: place 3 stays in a cycle
    // of five but becomes 0 in a cycle of two.
    if (mRunIndex >= Period().pathIndex.size())
        mRunIndex = 0;
}

const MoveObjectPeriod& MoveSplineComponent::Period() const
{
    return mTimetable->MoveObjectPeriods()[mPeriod];
}

void MoveSplineComponent::FollowStageTime()
{
    const int now = LogicStageManager::Instance()->ElapsedTime();
    const std::vector<int>& ends = mTimetable->PeriodList();
    size_t period = mPeriod;
    // Several periods may be passed at once, as a run is not interrupted by the end of its period.
    // With ends at 60, 120 and 180, time 130 leads from period 0 to 2, and time 60 already belongs
    // to period 1.
    while (period < ends.size() && now >= ends[period])
        ++period;

    // After the last end, the period that was reached stays.
    if (period == mPeriod || period == ends.size())
        return;
    mPeriod = period;
    mRunIndex = 0;
    mWaitTime = Period().beginWaitTime;
}

void MoveSplineComponent::Idle(FP deltaTime)
{
    MoveComponent::Idle(deltaTime);
    if (!mTimetable)
        return;

    FollowStageTime();
    mWaited += deltaTime;
    // With a wait of 5000 and a warning time of 1500, the warning comes at 3500. If the wait is
    // shorter than the warning time, it comes in the first step. The flag keeps it to one for each
    // wait.
    if (!mHasWarned && mWaitTime - mWaited <= mWarningTime)
    {
        mHasWarned = true;
        Warn(MoveSystemStepType::Start);
    }
    if (mWaited < mWaitTime)
        return;

    SetCurrMoveState(MoveState::BeforeStart);
    mWaited = 0;
    mHasWarned = false;
    // An object with move_disable is inactive during the run; MoveEnd, GiveUp or RoundReset makes
    // it active again.
    SetObjectActive(!MoveDataList().move_disable());
    BeforeStart(deltaTime);
}

void MoveSplineComponent::BeforeStart(FP deltaTime)
{
    const int number = Period().pathIndex[mRunIndex];
    const MovePathData* const path = FindPath(number);
    if (!path)
        return GiveUp();
    // The path number also indexes the durations, so a path can exist and still have no time to
    // run in.
    if (number >= std::ssize(mTimetable->PathUsingTimes()))
    {
        Debugger::LogError("The path {0} of a mover has no duration, key = {1}", number, BindObjectKey());
        return GiveUp();
    }

    InitMove(*path, mTimetable->PathUsingTimes()[number]);
    SetCurrMoveState(MoveState::Moving);
    Moving(deltaTime);
}

void MoveSplineComponent::Moving(FP deltaTime)
{
    MoveComponent::Moving(deltaTime);
    DoRotation(deltaTime);
    DoMove(deltaTime);
    if (IsRunFinished())
        SetCurrMoveState(MoveState::MoveEnd);
}

void MoveSplineComponent::MoveEnd(FP deltaTime)
{
    mWaited = 0;
    // Read before the index moves on, because the wait belongs to the run that has just ended. In
    // a cycle of three, run 2 is followed by run 0.
    mWaitTime = Period().afterWaitTime[mRunIndex];
    mRunIndex = (mRunIndex + 1) % Period().pathIndex.size();
    Warn(MoveSystemStepType::End);
    if (const AbstractMoveable* const object = BindMoveable(); object && !object->ActiveSelf())
        SetObjectActive(true);
    SetCurrMoveState(MoveState::Idle);
    Idle(deltaTime);
}

// Without the timetable, Idle and RoundReset return early, so the error is not logged again in
// each step. The object is shown because Idle may just have hidden it.
void MoveSplineComponent::GiveUp()
{
    mTimetable = nullptr;
    SetCurrMoveState(MoveState::Idle);
    SetObjectActive(true);
}

void MoveSplineComponent::Warn(MoveSystemStepType step)
{
    if (AbstractMoveable* const object = BindMoveable())
        object->OnMoveWaring(step, mWarningTime);
}

void MoveSplineComponent::SetObjectActive(bool isActive)
{
    if (AbstractMoveable* const object = BindMoveable())
        object->ChangeActive(isActive, false);
}

} // namespace brigade
