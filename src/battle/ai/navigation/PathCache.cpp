/*
 * Stores paths back to back in one node list and finds them by a linear search for the exact
 * target and the snapped start, so nearby starts share an entry.
 */
#include "battle/ai/navigation/PathCache.h"

namespace brigade
{
namespace
{

/// The half is five tenths, which is a little more than FP::Half.
FP SnapCoordinate(FP value)
{
    constexpr FP FiveTenths = 5 * FP::EN1;
    const FP whole = FP::Floor(value);
    const FP fraction = value - whole;
    // Fractions up to 0.3 go down, those above 0.7 go up, and the rest go to the half: 2.2 becomes
    // 2, 2.4 about 2.5.
    if (fraction > 7 * FP::EN1)
        return whole + FiveTenths + FiveTenths;
    return fraction > 3 * FP::EN1 ? whole + FiveTenths : whole;
}

} // namespace

FPVector2 PathCache::AdjustPoint(FPVector2 pos)
{
    return {SnapCoordinate(pos.X), SnapCoordinate(pos.Y)};
}

void PathCache::AddPath(int target, FPVector2 start, std::span<const PathNode> path)
{
    if (!GetPath(target, start).empty())
        return;
    // The entry holds an offset, since appending may move the nodes.
    mEntries.push_back({target, AdjustPoint(start), mNodes.size(), path.size()});
    mNodes.insert(mNodes.end(), path.begin(), path.end());
}

std::span<const PathNode> PathCache::GetPath(int target, FPVector2 start) const
{
    const FPVector2 snapped = AdjustPoint(start);
    for (const Entry& entry : mEntries)
    {
        if (entry.target == target && entry.start == snapped)
            return std::span(mNodes).subspan(entry.first, entry.count);
    }
    return {};
}

void PathCache::Clear()
{
    mEntries.clear();
    mNodes.clear();
}

} // namespace brigade
