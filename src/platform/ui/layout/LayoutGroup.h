#pragma once

#include "platform/scene/Padding.h"
#include "platform/ui/Alignment.h"
#include "platform/ui/layout/LayoutController.h"

#include <span>
#include <vector>

namespace brigade
{

/// Places the active children of its element, in their order. By itself it leaves them alone.
class LayoutGroup : public LayoutController
{
public:
    Padding padding;
    Alignment childAlignment = Alignment::TopLeft;

protected:
    void Describe(Fields& fields) override;
    void Arrange(int /*axis*/) override {}

    /// The children that take part. Good until the next call.
    std::span<RectTransform* const> Children();

    float PaddingAlong(int axis) const { return Along(axis, padding.min) + Along(axis, padding.max); }

    /// The room inside the padding.
    float Room(int axis) const { return Along(axis, GetRectTransform().Size()) - PaddingAlong(axis); }

    /// Where something of that size begins when it is aligned, from the left or the top edge.
    float AlignedStart(int axis, float size) const;

private:
    std::vector<RectTransform*> mChildren;
};

} // namespace brigade
