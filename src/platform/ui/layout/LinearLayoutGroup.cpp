/*
 * Measures a row or column and places its children, one axis at a time. Across the main axis the
 * largest child sets the size; along it the sizes add up with the spacing between them, and
 * flexible children count as nothing. Arrange builds on PreferredSize, then divides the room that
 * is left among the flexible children.
 */
#include "platform/ui/layout/LinearLayoutGroup.h"

#include "platform/ui/layout/ContentSizeFitter.h"
#include "platform/ui/layout/LayoutElement.h"

#include <algorithm>
#include <utility>

namespace brigade
{
namespace
{

float FlexibilityOf(const RectTransform& child)
{
    const auto* const element = child.GetComponent<LayoutElement>();
    return element ? std::max(element->flexible, 0.0f) : 0;
}

} // namespace

void LinearLayoutGroup::Describe(Fields& fields)
{
    LayoutGroup::Describe(fields);
    fields("spacing", spacing);
    fields("stretches", stretches);
}

std::optional<float> LinearLayoutGroup::PreferredSize(int axis)
{
    // The gap is 0 before the first child and the spacing from then on, so three children of 10
    // with a spacing of 5 give 10 + 15 + 15 = 40. Flexible children still get their gap.
    float size = 0, gap = 0;
    for (const RectTransform* const child : Children())
        if (axis != mAxis)
            size = std::max(size, ContentSizeFitter::FittedSize(*child, axis));
        else
            size += std::exchange(gap, spacing) +
                    (FlexibilityOf(*child) > 0 ? 0 : ContentSizeFitter::FittedSize(*child, axis));
    return size + PaddingAlong(axis);
}

void LinearLayoutGroup::Arrange(int axis)
{
    if (axis != mAxis)
    {
        for (RectTransform* const child : Children())
        {
            const float size = stretches ? Room(axis) : ContentSizeFitter::FittedSize(*child, axis);
            child->PlaceAlong(axis, AlignedStart(axis, size), size);
        }
        return;
    }

    const float fixed = *PreferredSize(axis) - PaddingAlong(axis);
    // Fetched after PreferredSize, which calls Children() itself and would invalidate a span taken
    // earlier.
    const std::span<RectTransform* const> children = Children();
    float shares = 0;
    for (const RectTransform* const child : children)
        shares += FlexibilityOf(*child);
    // With 60 to spare and flexible values of 1 and 2, the children get 20 and 40. When the fixed
    // part overflows the room, the spare is 0 and they shrink to nothing.
    const float spare = shares > 0 ? std::max(Room(axis) - fixed, 0.0f) : 0;

    float start = AlignedStart(axis, fixed + spare);
    for (RectTransform* const child : children)
    {
        const float share = FlexibilityOf(*child);
        const float size = share > 0 ? spare * share / shares : ContentSizeFitter::FittedSize(*child, axis);
        child->PlaceAlong(axis, start, size);
        start += size + spacing;
    }
}

} // namespace brigade
