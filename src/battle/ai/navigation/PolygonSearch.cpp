/*
 * Finds a way round walls with A*, taking points next to the walls' corners as nodes. GetWay
 * starts with empty lists, then closes the front of the sorted open list until a closed node sees
 * the goal, or the open nodes or close slots run out. Each node remembers its father as a slot of
 * the close list, so closed nodes must never move. TraceBack follows those slots from the last
 * closed node, which fills the result backwards, and SetPathPoint turns it round.
 */
#include "battle/ai/navigation/PolygonSearch.h"

#include "battle/ai/navigation/PathPolygon.h"
#include "battle/ai/navigation/PolyPathMath.h"

#include <algorithm>
#include <bit>

namespace brigade
{

bool PolygonSearch::GetWay(std::span<const PathPolygon* const> walls, int moverGuid, FPVector2 start, FPVector2 goal)
{
    mWalls = walls;
    mMoverGuid = moverGuid;
    mGoal = goal;
    mEndWay.clear();
    mCloseList.clear();
    mOpenList.assign(1, {start, start, 0, 0});

    while (!mOpenList.empty())
    {
        // The list is sorted by estimate, so its front is the most promising node. Its corner may
        // have been closed since it was opened, by a node of another wall with the same corner.
        const PointLen node = mOpenList.front();
        mOpenList.erase(mOpenList.begin());
        if (IsClosed(node.corner))
            continue;
        if (mCloseList.size() == CloseSlots)
            return false;
        mCloseList.push_back(node);

        // The goal counts towards the limit: seeing it from the 127th closed node succeeds, from
        // the 128th fails.
        if (!LineCheckPolyBlock(node.point, goal))
        {
            // The goal needs a slot of its own.
            if (mCloseList.size() == CloseSlots)
                return false;
            mEndWay.push_back(goal);
            TraceBack();
            return true;
        }
        ExpandLastClosed();
        // The capacity outlives a search until Clear resets it. 256 gives a depth limit of 2 * 9 =
        // 18, 512 gives 20.
        SortByEstimate(mOpenList, 2 * static_cast<int>(std::bit_width(mOpenCapacity)));
    }

    if (mCloseList.back().point != goal)
        return false;
    TraceBack();
    return true;
}

void PolygonSearch::SetPathPoint(std::span<const FPVector2> way, std::vector<PathNode>& nodes)
{
    nodes.clear();
    for (size_t i = way.size(); i-- > 0;)
        nodes.push_back({way[i]});
}

void PolygonSearch::Clear()
{
    mWalls = {};
    mOpenCapacity = InitialOpenCapacity;
    mEndWay.clear();
}

bool PolygonSearch::LineCheckPolyBlock(FPVector2 start, FPVector2 end) const
{
    return std::ranges::any_of(mWalls, [&](const PathPolygon* wall)
                               { return wall->Owner() != mMoverGuid && wall->Blocks(start, end); });
}

bool PolygonSearch::IsClosed(FPVector2 corner) const
{
    return std::ranges::find(mCloseList, corner, &PointLen::corner) != mCloseList.end();
}

void PolygonSearch::ExpandLastClosed()
{
    for (const PathPolygon* const wall : mWalls)
    {
        if (wall->Owner() == mMoverGuid)
            continue;
        const auto corners = wall->GetPolyList();
        for (size_t i = 0; i < corners.size(); ++i)
        {
            if (!IsClosed(corners[i]))
                CheckPathNode(corners[i] + wall->CornerDirection(i) * FP::Half, corners[i]);
        }
    }
}

void PolygonSearch::CheckPathNode(FPVector2 candidate, FPVector2 corner)
{
    // An open node keeps its father, even when this way to it is shorter.
    const PointLen& father = mCloseList.back();
    if (std::ranges::find(mOpenList, candidate, &PointLen::point) != mOpenList.end() ||
        LineCheckPolyBlock(father.point, candidate))
        return;

    if (mOpenList.size() == mOpenCapacity)
        mOpenCapacity *= 2;
    // A father 5 from the start, a leg of 3 and 4 more to the goal give walked 8 and estimate 12.
    const FP walked = father.walked + PolyPathMath::dis_PP(father.point, candidate);
    const FP estimate = walked + PolyPathMath::dis_PP(mGoal, candidate);
    mOpenList.push_back({candidate, corner, walked, estimate, static_cast<int>(mCloseList.size()) - 1});
}

void PolygonSearch::TraceBack()
{
    for (int slot = static_cast<int>(mCloseList.size()) - 1; slot >= 0; slot = mCloseList[slot].fatherIndex)
        mEndWay.push_back(mCloseList[slot].point);
}

} // namespace brigade
