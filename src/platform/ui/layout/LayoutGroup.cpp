/*
 * Gathers the children that a layout group places, and works out where an aligned block of them
 * begins. The list is rebuilt on every call, so children switched on or off in between are picked
 * up.
 */
#include "platform/ui/layout/LayoutGroup.h"

#include "platform/ui/layout/LayoutElement.h"

namespace brigade
{

void LayoutGroup::Describe(Fields& fields)
{
    fields("padding", padding);
    DescribeAlignment(fields, "childAlignment", childAlignment);
}

std::span<RectTransform* const> LayoutGroup::Children()
{
    mChildren.clear();
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
    {
        auto* const child = dynamic_cast<RectTransform*>(GetTransform().GetChild(i));
        if (!child || !child->IsAlive() || !child->Object().ActiveSelf())
            continue;
        if (const auto* const element = child->GetComponent<LayoutElement>(); !element || !element->ignoreLayout)
            mChildren.push_back(child);
    }
    return mChildren;
}

float LayoutGroup::AlignedStart(int axis, float size) const
{
    const Vector2 pivot = PivotOf(childAlignment);
    // The pivot decides how much of the leftover room comes first: with a room of 100, a size of
    // 40, a pivot.x of 0.5 and a padding.min.x of 10, the start is 10 + 60 * 0.5 = 40. The
    // vertical start counts down from the top, hence 1 - pivot.y.
    return axis == 0 ? padding.min.x + (Room(0) - size) * pivot.x : padding.max.y + (Room(1) - size) * (1 - pivot.y);
}

} // namespace brigade
