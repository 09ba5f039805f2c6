/*
 * Computes the size and position of a UI rectangle from its anchors, pivot and offsets, on demand
 * and without a cache, so a change to a parent shows at the next call. Size asks the parent while
 * the anchors are apart, and LocalPosition adds the anchored position to the point that Anchor
 * finds. The base Transform keeps only z; its x and y stay 0.
 */
#include "platform/scene/RectTransform.h"

#include "platform/scene/Fields.h"

namespace brigade
{
namespace
{

/// The rectangle of a parent that is no UI element has no size.
Vector2 SizeOf(const Transform* parent)
{
    const auto* const rect = dynamic_cast<const RectTransform*>(parent);
    return rect ? rect->Size() : Vector2{};
}

} // namespace

Vector2 RectTransform::Size() const
{
    // A parent 200 wide, anchors at 0.25 and 0.75 and a sizeDelta of -20 give 200 * 0.5 - 20 = 80.
    return anchorMin == anchorMax ? sizeDelta : Scale(SizeOf(Parent()), anchorMax - anchorMin) + sizeDelta;
}

void RectTransform::SetSizeAlong(int axis, float size)
{
    Along(axis, sizeDelta) = size - Along(axis, Scale(SizeOf(Parent()), anchorMax - anchorMin));
}

void RectTransform::PlaceAlong(int axis, float start, float size)
{
    Along(axis, anchorMin) = Along(axis, anchorMax) = static_cast<float>(axis);
    Along(axis, sizeDelta) = size;
    // The y axis points up, so distances from the top are negative: start 10, size 40 and pivot
    // 0.5 give -10 - 20 = -30.
    Along(axis, anchoredPosition) = axis == 0 ? start + size * pivot.x : -start - size * (1 - pivot.y);
}

void RectTransform::Fill()
{
    anchorMin = anchoredPosition = sizeDelta = {};
    anchorMax = {1, 1};
}

Vector2 RectTransform::OffsetMin() const
{
    return anchoredPosition - Scale(sizeDelta, pivot);
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max)
{
    sizeDelta = max - min;
    // Needs the sizeDelta of the line before; this is the inverse of OffsetMin.
    anchoredPosition = min + Scale(sizeDelta, pivot);
}

Vector2 RectTransform::Anchor() const
{
    const auto* const parent = dynamic_cast<const RectTransform*>(Parent());
    if (!parent)
        return {};
    const Vector2 place = anchorMin + Scale(anchorMax - anchorMin, pivot);
    // Local positions count from the parent's pivot, hence the subtraction: an anchor at 0 in a
    // parent 200 wide with pivot 0.5 lies at -100.
    return Scale(parent->Size(), place - parent->pivot);
}

Vector3 RectTransform::LocalPosition() const
{
    const Vector2 position = Anchor() + anchoredPosition;
    return {position.x, position.y, Transform::LocalPosition().z};
}

void RectTransform::SetLocalPosition(Vector3 position)
{
    anchoredPosition = Vector2{position.x, position.y} - Anchor();
    Transform::SetLocalPosition({0, 0, position.z});
}

void RectTransform::ResetPlacement()
{
    Transform::ResetPlacement();
    anchorMin = anchorMax = pivot = {0.5f, 0.5f};
    anchoredPosition = {};
    sizeDelta = {100, 100};
}

void RectTransform::ReadShorthand(Fields& fields)
{
    // Four ways along each axis: at the low end, in the middle, at the high end, and stretched.
    constexpr int Stretched = 3, Filling = 15;
    // A margin alone implies "fill", unless the anchors are already apart; -1 leaves them as they
    // are.
    int preset = fields.Has("margin") && !fields.Has("size") && anchorMin == anchorMax ? Filling : -1;
    fields("anchor", preset,
           {"bottomLeft", "bottom", "bottomRight", "fillBottom", "left", "center", "right", "fillMiddle", "topLeft",
            "top", "topRight", "fillTop", "fillLeft", "fillCenter", "fillRight", "fill"});
    for (int axis = 0; axis < 2 && preset >= 0; ++axis)
    {
        // The index is the way along x plus 4 times that along y: "fillTop" is 11, so 3
        // (stretched) in x and 2 (the high end) in y.
        const int way = axis == 0 ? preset % 4 : preset / 4;
        const float place = way == Stretched ? 0.5f : static_cast<float>(way) / 2;
        Along(axis, pivot) = place;
        Along(axis, anchorMin) = way == Stretched ? 0 : place;
        Along(axis, anchorMax) = way == Stretched ? 1 : place;
        if (way == Stretched)
            Along(axis, sizeDelta) = 0;
    }
    fields("anchorMin", anchorMin);
    fields("anchorMax", anchorMax);
    fields("pivot", pivot);
    fields("size", sizeDelta);
    fields("at", anchoredPosition);

    Padding margin;
    fields("margin", margin);
    // Comes last because it needs the final anchors and pivot. Margins of 10 and 30 with pivot 0.5
    // give a sizeDelta of -40 and a position of 10 - 20 = -10. An axis that is not stretched
    // ignores its margin.
    for (int axis = 0; axis < 2 && fields.Has("margin"); ++axis)
        if (Along(axis, anchorMin) != Along(axis, anchorMax))
        {
            Along(axis, sizeDelta) = -Along(axis, margin.min + margin.max);
            Along(axis, anchoredPosition) = Along(axis, margin.min + Scale(sizeDelta, pivot));
        }
}

void RectTransform::Describe(Fields& fields)
{
    if (!fields.IsWriting())
        ReadShorthand(fields);
    fields("anchorMin", anchorMin);
    fields("anchorMax", anchorMax);
    fields("pivot", pivot);
    fields("anchoredPosition", anchoredPosition);
    fields("sizeDelta", sizeDelta);

    float z = Transform::LocalPosition().z;
    fields("z", z);
    Transform::SetLocalPosition({0, 0, z});
    DescribeTurnAndScale(fields);
}

} // namespace brigade
