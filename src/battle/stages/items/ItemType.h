#pragma once

namespace brigade
{

/// The kinds of item in a map file.
enum class MapItemType : int
{
    Wall = 0,
    Plane = 1,
    Death = 2,
    Trap = 3,
    Move = 4,
    CherryBlossoms = 5,
    Train = 6,
    Energy = 7,
    Fishpond = 8
};

/// The kinds of item that have a view.
enum class ItemType : int
{
    Move = 0,
    Wall = 1,
    Train = 2,
    Energy = 3,
    Fishpond = 4
};

} // namespace brigade
