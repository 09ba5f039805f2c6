/*
 * Turns a path record into world points and time shares, and answers where a run stands at a given
 * time. The constructor does all the preparation; after it, each query first finds the segment and
 * ratio, then interpolates between that segment's points.
 */
#include "battle/map/movers/MovePathData.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

MovePathData::MovePathData(const PB_MapBezierInfo& record)
    : mEnableMove(record.enablemove()), mDegree(record.selfrotation()),
      mType(record.pathtype() == 0 ? SplineType::Line : SplineType::Bezier)
{
    // Summed before the division, so the total does not gather the rounding of each segment.
    // Lengths of 25 and 75 give 2.5 and 7.5, a total of 10, and shares of 0.25 and 1.
    FP tenths;
    for (const int length : record.pathlengths())
    {
        tenths += length;
        mLengths.push_back(MapRecords::FromTenths(length));
    }
    mLength = tenths / 10;

    FP share;
    for (const FP length : mLengths)
        mShares.push_back(share += length / mLength);
    // Rounded quotients may add up to slightly less than 1, and a finished run would then match no
    // segment and jump back to the start.
    if (!mShares.empty())
        mShares.back() = 1;

    const FPTrans3 localToWorld =
        MapRecords::LocalToWorld(MapRecords::Position(record.pos()), MapRecords::Euler(record.pos()));
    for (const PB_MapDataVec3& point : record.points())
        mPoints.push_back(localToWorld * MapRecords::FromTenths(point));
}

bool MovePathData::IsValid() const
{
    // Neighbouring segments share a point: two lines need 3 points, two curves 7. A path that does
    // not move needs one.
    const size_t segments = mEnableMove ? mLengths.size() : 0;
    return !mLengths.empty() && mPoints.size() > segments * PointsPerSegment();
}

MovePathData::Progress MovePathData::GetIndexAndRatio(FP t, FP totalTime) const
{
    const FP share = FPMath::Clamp01(t / totalTime);
    FP previous;
    for (size_t i = 0; i < mShares.size(); ++i)
    {
        // With shares 0.25 and 1, half the time gives segment 1 and ratio 0.25 / 0.75, a third. A
        // segment of no length cannot match, so its zero width is not divided by. Time 0 matches
        // nothing and gets the start below.
        if (share > previous && share <= mShares[i])
            return {static_cast<int>(i), (share - previous) / (mShares[i] - previous)};
        previous = mShares[i];
    }
    return {};
}

MovePathData::Pose MovePathData::GetPosAndDir(FP t, FP totalTime) const
{
    const Progress progress = GetIndexAndRatio(t, totalTime);
    const FPVector* const p = &mPoints[progress.index * PointsPerSegment()];
    if (mType == SplineType::Line)
        return {PositionAt(progress), (p[1] - p[0]).Normalized()};
    return {PositionAt(progress), FPMath::GetFirstDerivative(p[0], p[1], p[2], p[3], progress.ratio)};
}

FPVector MovePathData::PositionAt(Progress progress) const
{
    const FPVector* const p = &mPoints[progress.index * PointsPerSegment()];
    if (mType == SplineType::Line)
        return (1 - progress.ratio) * p[0] + progress.ratio * p[1];
    return FPMath::GetPoint(p[0], p[1], p[2], p[3], progress.ratio);
}

} // namespace brigade
