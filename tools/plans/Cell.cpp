/*
 * Works on sets of grid cells: their bounds, covers, connected parts, holes and outlines. The code
 * leans on the order of CellSet, by x and then by z, so that the first cell is the lowest one in
 * the leftmost column. CoverWithRects and ConnectedComponents use up their own copy of the set
 * until it is empty, and HolesOf is built from the bounds and the components.
 */
#include "plans/Cell.h"

#include <algorithm>

namespace brigade
{

std::vector<Cell> CellRect::Cells() const
{
    std::vector<Cell> cells;
    for (int x = min.x; x <= max.x; ++x)
        for (int z = min.z; z <= max.z; ++z)
            cells.push_back({x, z});
    return cells;
}

CellRect BoundsOf(const CellSet& cells)
{
    // The first and last cells in order already have the smallest and largest x, so the loop only
    // has to look at z.
    CellRect bounds{*cells.begin(), *cells.rbegin()};
    for (const Cell cell : cells)
    {
        bounds.min.z = std::min(bounds.min.z, cell.z);
        bounds.max.z = std::max(bounds.max.z, cell.z);
    }
    return bounds;
}

std::vector<CellRect> CoverWithRects(CellSet cells)
{
    const auto isFilled = [&](const CellRect& rect)
    {
        const auto all = rect.Cells();
        return std::all_of(all.begin(), all.end(), [&](Cell cell) { return cells.contains(cell); });
    };

    std::vector<CellRect> rects;
    while (!cells.empty())
    {
        // Grows a rectangle from the first cell left, along z as far as it goes and then along x.
        // For (0, 0), (0, 1) and (1, 0) the first rectangle takes both cells of column 0; it can't
        // widen because (1, 1) is missing, so (1, 0) becomes a second one.
        CellRect rect{*cells.begin(), *cells.begin()};
        for (const Cell step : {Cell{0, 1}, Cell{1, 0}})
            while (isFilled({rect.min, rect.max + step}))
                rect.max = rect.max + step;
        for (const Cell cell : rect.Cells())
            cells.erase(cell);
        rects.push_back(rect);
    }
    return rects;
}

std::vector<CellSet> ConnectedComponents(CellSet cells)
{
    std::vector<CellSet> components;
    while (!cells.empty())
    {
        CellSet& component = components.emplace_back();
        for (std::vector<Cell> open{*cells.begin()}; !open.empty();)
        {
            const Cell cell = open.back();
            open.pop_back();
            // A cell can be pushed several times, and so can neighbours outside the set. Erasing
            // fails for both, which makes it the test for membership and for earlier visits.
            if (!cells.erase(cell))
                continue;
            component.insert(cell);
            for (const Cell side : Sides)
                open.push_back(cell + side);
        }
    }
    return components;
}

CellSet HolesOf(const CellSet& component)
{
    // The margin of one cell joins everything outside into one component. A ring of eight cells
    // has a grown box of 25; of the 17 others, 16 are outside and the middle one is the hole.
    CellSet others;
    for (const Cell cell : BoundsOf(component).Grown().Cells())
        if (!component.contains(cell))
            others.insert(cell);

    // The first of the other components holds the corner of the margin: it is the outside.
    const CellSet outside = ConnectedComponents(others).front();
    std::erase_if(others, [&](Cell cell) { return outside.contains(cell); });
    return others;
}

std::vector<Cell> OutlineOf(const CellSet& component)
{
    // The cell to the left of the edge that leaves a corner in each direction; the next entry back is to its right.
    constexpr std::array<Cell, 4> leftOf{{{0, 0}, {-1, 0}, {-1, -1}, {0, -1}}};

    std::vector<Cell> corners{*component.begin()};
    int heading = 0;
    for (Cell at = corners.front() + Sides[0]; at != corners.front(); at = at + Sides[heading])
    {
        // Walks with the component on its left: turns left where the cell ahead on the left is
        // missing, right (3 quarter turns) where the one ahead on the right is filled, else goes
        // straight on. Cell (0, 0) alone gives (0, 0), (1, 0), (1, 1), (0, 1). No other cell
        // touches the start corner, so coming back to it means that the round is complete.
        const int turn = !component.contains(at + leftOf[heading])            ? 1
                         : component.contains(at + leftOf[(heading + 3) % 4]) ? 3
                                                                              : 0;
        if (turn != 0)
            corners.push_back(at);
        heading = (heading + turn) % 4;
    }
    return corners;
}

} // namespace brigade
