#pragma once

namespace brigade
{

/// The kinds of path record that matter to the path finder.
enum class PathType : int
{
    Block = 0, ///< a region, or with a width a station's rectangle
    Area = 1,
    Exchange = 2,
    Link = 3
};

} // namespace brigade
