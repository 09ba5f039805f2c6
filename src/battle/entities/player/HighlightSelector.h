#pragma once

#include "fixedpoint/FPVector.h"

#include <span>
#include <vector>

namespace brigade
{

class Player;
class Station;

/// The battle options that tune a chef's aim.
struct HighlightOptions
{
    FP DistanceWeight;
    FP DegreeWeight;
    FP MaxDegreeWeight; ///< replaces DegreeWeight for a loaded conveyor
    FP MaxDetectDegree;
    FP MaxDetectDegreeCosValue; ///< its cosine plus 1
    FP MaxDetectDistance;
    FP MaxCheckDistance; ///< how far from the chef's edge a touched station may be
    FP AngleBuffer = 20; ///< within this many degrees two stations are faced equally well
    FP HighLightOffsetDistance;

    static HighlightOptions FromTables();
};

/// Chooses the station that a chef faces, in three variants. Keeps nothing from one call to the next.
class HighlightSelector
{
public:
    explicit HighlightSelector(const Player& chef);

    HighlightOptions options;

    /// The best score of closeness and facing among all stations in reach.
    Station* ByScore(FPVector position, FP angle);
    /// The best faced station of the side cells, otherwise of the diagonal cells.
    Station* BySideCells(FPVector position, FP angle);
    /// The station next to a point ahead of the chef.
    Station* ByLookAhead(FPVector position, FP angle);

    /// The best faced target; of two that are nearly equal, the nearer.
    Station* BestFaced(std::span<Station* const> targets, FPVector position, FP angle) const;
    /// The target with the nearest edge; the first on a tie.
    Station* Nearest(std::span<Station* const> targets, FPVector position) const;

private:
    /// From the chef's circle to the station's box; negative when they overlap.
    FP EdgeDistance(Station& station, FPVector position) const;

    const Player& mChef;
    std::vector<Station*> mCandidates;
};

} // namespace brigade
