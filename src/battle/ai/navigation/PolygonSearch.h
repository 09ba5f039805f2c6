#pragma once

#include "battle/ai/navigation/PathNode.h"
#include "battle/ai/navigation/PointLen.h"

#include <span>
#include <vector>

namespace brigade
{

class PathPolygon;

/// A* over the corners of polygons: finds a way of straight legs that meets no polygon's edge.
class PolygonSearch
{
public:
    /// The nodes that one search may close, the goal among them.
    static constexpr size_t CloseSlots = 128;

    /// Searches among the walls, ignoring the polygon that the mover owns; true when there is a way.
    bool GetWay(std::span<const PathPolygon* const> walls, int moverGuid, FPVector2 start, FPVector2 goal);
    /// The last way found, the goal first and the start last; empty after a failure.
    std::span<const FPVector2> Result() const { return mEndWay; }
    /// Replaces the nodes by the points of a way, the start first.
    static void SetPathPoint(std::span<const FPVector2> way, std::vector<PathNode>& nodes);

    /// Forgets all searches so far.
    void Clear();

private:
    static constexpr size_t InitialOpenCapacity = 256;

    bool LineCheckPolyBlock(FPVector2 start, FPVector2 end) const;
    bool IsClosed(FPVector2 corner) const;
    void ExpandLastClosed();
    void CheckPathNode(FPVector2 candidate, FPVector2 corner);
    void TraceBack();

    std::span<const PathPolygon* const> mWalls;
    int mMoverGuid = 0;
    FPVector2 mGoal;
    std::vector<PointLen> mOpenList;
    std::vector<PointLen> mCloseList;
    /// Doubles as a list's storage would. It sets the sort's depth limit, and so the order of ties.
    size_t mOpenCapacity = InitialOpenCapacity;
    std::vector<FPVector2> mEndWay;
};

} // namespace brigade
