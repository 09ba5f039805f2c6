#pragma once

#include "battle/map/MapRecords.h"
#include "battle/map/movers/MoveTypes.h"

#include <vector>

namespace brigade
{

/// One path of a mover in the world: lines or cubic Bezier curves, each with a share of the time as of the length.
class MovePathData
{
public:
    /// A segment, and how far along it from 0 to 1.
    struct Progress
    {
        int index = 0;
        FP ratio;
    };

    struct Pose
    {
        FPVector position;
        FPVector direction; ///< of length 1 on a line only
    };

    explicit MovePathData(const PB_MapBezierInfo& record);

    /// Whether the record had the lengths and points that a run needs. No position may be asked of it otherwise.
    bool IsValid() const;
    /// False for a path that only places the object at its first point, and turns it there.
    bool EnableMove() const { return mEnableMove; }
    /// By how many degrees the object turns during a run.
    FP Degree() const { return mDegree; }
    SplineType GetSplineType() const { return mType; }
    FP Length() const { return mLength; }
    const std::vector<FP>& PathLengths() const { return mLengths; }
    /// The share of the whole at the end of each segment; the last is 1.
    const std::vector<FP>& TimeRadios() const { return mShares; }

    FPVector GetInitPos() const { return mPoints.front(); }
    /// Where a run stands after the time t. A boundary belongs to the segment that ends there.
    Progress GetIndexAndRatio(FP t, FP totalTime) const;
    FPVector GetPos(FP t, FP totalTime) const { return PositionAt(GetIndexAndRatio(t, totalTime)); }
    Pose GetPosAndDir(FP t, FP totalTime) const;

private:
    size_t PointsPerSegment() const { return mType == SplineType::Line ? 1 : 3; }
    FPVector PositionAt(Progress progress) const;

    bool mEnableMove;
    FP mDegree;
    SplineType mType;
    FP mLength;
    std::vector<FP> mLengths;
    std::vector<FP> mShares;
    std::vector<FPVector> mPoints;
};

} // namespace brigade
