#pragma once

#include "battle/ai/navigation/PathNode.h"

#include <span>
#include <vector>

namespace brigade
{

/// The paths found so far, by target station and snapped start point. All walkers share them.
class PathCache
{
public:
    /// Snaps each coordinate to a whole or a half unit.
    static FPVector2 AdjustPoint(FPVector2 pos);

    /// Keeps a path, unless one from that start is there already.
    void AddPath(int target, FPVector2 start, std::span<const PathNode> path);
    /// The path to a target from about that start, valid until the next change; empty when there is none.
    std::span<const PathNode> GetPath(int target, FPVector2 start) const;
    /// Forgets all paths.
    void Clear();

private:
    /// A path: a stretch of mNodes.
    struct Entry
    {
        int target;
        FPVector2 start;
        size_t first;
        size_t count;
    };

    std::vector<Entry> mEntries;
    std::vector<PathNode> mNodes;
};

} // namespace brigade
