#pragma once

#include "battle/map/movers/MoveComponent.h"

namespace brigade
{

class DataMoveObjectConfig;
struct MoveObjectPeriod;

/// A mover with a timetable: it runs the paths of the current period in a cycle, with a wait and a warning before each.
class MoveSplineComponent final : public MoveComponent
{
public:
    /// Without a timetable it never moves.
    MoveSplineComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record,
                        const DataMoveObjectConfig* timetable);

    /// Back to the first period; the time waited and the place in the cycle stay.
    void RoundReset() override;

private:
    static constexpr int DefaultWarningTime = 1500;

    void Idle(FP deltaTime) override;
    void BeforeStart(FP deltaTime) override;
    void Moving(FP deltaTime) override;
    void MoveEnd(FP deltaTime) override;

    const MoveObjectPeriod& Period() const;
    /// Goes on to a later period when the stage's time has passed this one.
    void FollowStageTime();
    /// Drops a timetable that names a path which cannot be run.
    void GiveUp();
    void Warn(MoveSystemStepType step);
    void SetObjectActive(bool isActive);

    const DataMoveObjectConfig* mTimetable;
    int mWarningTime;
    size_t mPeriod = 0;
    size_t mRunIndex = 0; ///< in the period's cycle
    int mWaitTime = 0;    ///< before the next run
    FP mWaited;
    bool mHasWarned = false;
};

} // namespace brigade
