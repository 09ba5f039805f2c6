#pragma once

#include "platform/ui/layout/LayoutGroup.h"

namespace brigade
{

/// A row or a column. Children keep their sizes, unless they are stretched or have a flexible LayoutElement.
class LinearLayoutGroup : public LayoutGroup
{
public:
    float spacing = 0;
    bool stretches = false; ///< whether children are as high as the row, or as wide as the column

    std::optional<float> PreferredSize(int axis) override;

protected:
    explicit LinearLayoutGroup(int axis) : mAxis(axis) {}

    void Describe(Fields& fields) override;
    void Arrange(int axis) override;

private:
    int mAxis;
};

/// A row, from the left.
class HorizontalLayoutGroup : public LinearLayoutGroup
{
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

/// A column, from the top.
class VerticalLayoutGroup : public LinearLayoutGroup
{
public:
    VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

} // namespace brigade
