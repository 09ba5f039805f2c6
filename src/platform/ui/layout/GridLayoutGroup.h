#pragma once

#include "platform/ui/layout/LayoutGroup.h"

namespace brigade
{

/// Cells of one size, row by row from the upper left.
class GridLayoutGroup : public LayoutGroup
{
public:
    Vector2 cellSize{100, 100};
    Vector2 spacing;
    int columns = 0; ///< 0 for as many as fit

    std::optional<float> PreferredSize(int axis) override { return GridSize(axis) + PaddingAlong(axis); }

protected:
    void Describe(Fields& fields) override;
    void Arrange(int axis) override;

private:
    int ColumnCount() const;
    float GridSize(int axis);
};

} // namespace brigade
