#pragma once

#include <array>
#include <compare>
#include <set>
#include <vector>

namespace brigade
{

/// A square of a plan, one unit wide. (0, 0) is the lower left one; its coordinates are those of its centre.
struct Cell
{
    int x = 0;
    int z = 0;

    Cell operator+(Cell other) const { return {x + other.x, z + other.z}; }
    auto operator<=>(const Cell&) const = default;
};

/// The offsets of a cell's four neighbours, counter-clockwise from the east.
inline constexpr std::array<Cell, 4> Sides{{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};

/// A rectangle of cells; both corners belong to it.
struct CellRect
{
    Cell min;
    Cell max;

    int Width() const { return max.x - min.x + 1; }
    int Depth() const { return max.z - min.z + 1; }
    CellRect Moved(Cell offset) const { return {min + offset, max + offset}; }
    CellRect Grown() const { return {min + Cell{-1, -1}, max + Cell{1, 1}}; }
    std::vector<Cell> Cells() const;
};

using CellSet = std::set<Cell>;

/// The smallest rectangle around cells, of which there is at least one.
CellRect BoundsOf(const CellSet& cells);

/// Covers cells with few rectangles that do not overlap.
std::vector<CellRect> CoverWithRects(CellSet cells);

/// Splits cells into their 4-connected components.
std::vector<CellSet> ConnectedComponents(CellSet cells);

/// The cells that a component encloses.
CellSet HolesOf(const CellSet& component);

/// The corners of a component's outer boundary, counter-clockwise. Corner (x, z) is the lower left one of cell (x, z).
std::vector<Cell> OutlineOf(const CellSet& component);

} // namespace brigade
