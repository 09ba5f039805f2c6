#pragma once

#include "battle/ai/navigation/MoveStatus.h"
#include "battle/ai/navigation/PathNode.h"
#include "core/PooledList.h"
#include "fixedpoint/FPVector.h"

#include <optional>
#include <span>

namespace brigade
{

class AbstractMoveable;
class NodeLink;
class Station;

/// The path follower: walks one chef or character to a station or a point, with one steering command a step.
class NavigateComponent
{
public:
    explicit NavigateComponent(AbstractMoveable* mover) : mMover(mover) {}

    /// Starts or continues a walk to the station that holds the object with that guid. A finished walk is reported
    /// once; the next call plans a new one. `refresh` makes no difference.
    MoveStatus MoveTo(int target, bool refresh = false);
    /// The same for a point of the floor.
    MoveStatus MoveTo(FPVector target);
    /// Drops the walk and stops the walker; always true.
    bool Stop();
    /// One step: follows a target that has changed station, and steers.
    void Update();
    /// Stops the walker and forgets it.
    void Clear();

    /// Whether a walk is under way.
    bool IsNavigating() const { return mCurBehavior.curStatus == MoveStatus::Running; }
    /// What is left of the path.
    std::span<const PathNode> CurPath() const { return mPath; }
    /// Despite its name: whether there is a path, and what is left of it is shorter than dist.
    bool CheckMoveDistanceBiggerThan(int dist) const;

private:
    /// The current walk; both guids are 0 on the way to a point.
    struct MoveBehavior
    {
        int target = 0;        ///< the object asked for
        int targetStation = 0; ///< the station that the path leads to
        FPVector2 targetPoint; ///< where that stood at planning, or the point asked for
        MoveStatus curStatus = MoveStatus::Invalid;
    };

    std::optional<MoveStatus> ContinueMove(int target, Station& station);
    MoveStatus Report();
    bool GetPathNodes(Station& table);
    bool GetPathNodes(FPVector2 target);
    void GetPathNodesByFinding(Station& table);
    void GetPathNodesByFinding(FPVector2 target);
    void StartMove();

    bool RefreshTarget();
    void CheckReachTarget();
    bool GetsNearer();
    void CheckReachPolyTarget();
    void RefreshNodeOnLink();
    std::optional<FP> DistanceToGo() const;
    void ReachLastNode(FPVector2 dir, FP distance);
    void ReachLastButOneNode(FPVector2 dir);
    void RevisionDirection(FPVector2 dir);
    FPVector2 GoThroughLink() const;
    bool CanUseTargetFrom(const NodeLink& link) const;
    bool IsNextNodeAtCenterOf(const NodeLink& link) const;

    void Finish(MoveStatus status);
    void DropNode() { mPath.erase(mPath.begin()); }
    FPVector2 Point() const;
    const NodeLink* LinkUnderMover() const;
    Station* HighLightTarget() const;

    AbstractMoveable* mMover;
    MoveBehavior mCurBehavior;
    PooledList<PathNode> mPath;
    FPVector mLastPos;       ///< where the walker was at the last check
    bool mChangeDir = false; ///< a node has just been dropped without steering
    int mStuckChecks = 0;    ///< checks in a row at which the walker had not moved
    size_t mNodesLeft = 0;   ///< at the last progress; 0 before the first
    FP mNearest;             ///< how far the next node was then
    int mVainChecks = 0;     ///< checks in a row without progress
};

} // namespace brigade
