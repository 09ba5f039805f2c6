/*
 * Places the children in equal cells, counted row by row. The number of columns depends on the
 * width, so the widths have to be settled before the heights are arranged.
 */
#include "platform/ui/layout/GridLayoutGroup.h"

#include <algorithm>

namespace brigade
{

void GridLayoutGroup::Describe(Fields& fields)
{
    LayoutGroup::Describe(fields);
    fields("cellSize", cellSize);
    fields("spacing", spacing);
    fields("columns", columns);
}

int GridLayoutGroup::ColumnCount() const
{
    if (columns > 0)
        return columns;
    // The last column needs no spacing, so one is added to the room: (320 + 10) / (100 + 10) gives
    // 3. The 0.01 keeps a rounding error from losing a column that just fits.
    const float fitting = (Room(0) + spacing.x + 0.01f) / (cellSize.x + spacing.x);
    // Limited before the conversion to int; a NaN fails the comparison and gives one column.
    return fitting >= 1 ? static_cast<int>(std::min(fitting, 1e6f)) : 1;
}

float GridLayoutGroup::GridSize(int axis)
{
    const int count = static_cast<int>(Children().size()), across = ColumnCount();
    if (count == 0)
        return 0;
    // 7 children in 3 columns are 3 cells wide and (7 - 1) / 3 + 1 = 3 high.
    const int cells = axis == 0 ? std::min(count, across) : (count - 1) / across + 1;
    return static_cast<float>(cells) * Along(axis, cellSize + spacing) - Along(axis, spacing);
}

void GridLayoutGroup::Arrange(int axis)
{
    const float start = AlignedStart(axis, GridSize(axis));
    const int across = ColumnCount();
    int index = 0;
    for (RectTransform* const child : Children())
    {
        const int cell = axis == 0 ? index % across : index / across;
        child->PlaceAlong(axis, start + static_cast<float>(cell) * Along(axis, cellSize + spacing),
                          Along(axis, cellSize));
        ++index;
    }
}

} // namespace brigade
