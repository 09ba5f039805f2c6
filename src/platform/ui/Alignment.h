#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Where in a rectangle something smaller stands.
enum class Alignment
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight
};

/// The same place as parts of the rectangle, from its lower left corner.
constexpr Vector2 PivotOf(Alignment alignment)
{
    const int column = static_cast<int>(alignment) % 3;
    const int row = static_cast<int>(alignment) / 3;
    return {static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};
}

inline void DescribeAlignment(Fields& fields, std::string_view name, Alignment& alignment)
{
    fields(name, alignment,
           {"topLeft", "top", "topRight", "left", "center", "right", "bottomLeft", "bottom", "bottomRight"});
}

} // namespace brigade
