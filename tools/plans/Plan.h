#pragma once

#include "plans/Cell.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A kitchen drawn in characters, with its legend. samples/README.md describes the notation.
struct Plan
{
    /// One run of a mover.
    struct Path
    {
        std::vector<Cell> offsets; ///< from the place where the mover is drawn
        bool isCurve = false;      ///< the offsets are the control points of cubic Bezier curves
        int turn = 0;              ///< degrees
    };

    /// What a character stands for.
    struct Symbol
    {
        std::string kind;
        int angle = 0;        ///< degrees from the north, clockwise
        std::string idPrefix; ///< put before the number in its station id
        std::string carrier;  ///< the key of the mover that it rides on
        std::vector<Path> paths;
        std::string fields;      ///< Protocol Buffers text, merged into its record
        std::string moverFields; ///< the same for its mover's record
    };

    /// A rectangle with a meaning of its own, laid over the grid.
    struct Area
    {
        std::string kind;
        int number = 0;
        CellRect cells;
    };

    /// Adds what a text says; a symbol that is defined again is replaced. Throws std::invalid_argument with the line
    /// that it cannot read.
    void Read(std::string_view text);

    std::vector<std::string> rows; ///< from north to south, without blanks
    std::map<char, Symbol> legend;
    std::map<char, std::string> looks; ///< the paths of the characters' models
    std::vector<Area> areas;
};

} // namespace brigade
