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
    return Scale(SizeOf(Parent()), anchorMax - anchorMin) + sizeDelta;
}

Vector2 RectTransform::OffsetMin() const
{
    return anchoredPosition - Scale(sizeDelta, pivot);
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max)
{
    sizeDelta = max - min;
    anchoredPosition = min + Scale(sizeDelta, pivot);
}

Vector2 RectTransform::Anchor() const
{
    const auto* const parent = dynamic_cast<const RectTransform*>(Parent());
    if (!parent)
        return {};
    const Vector2 place = anchorMin + Scale(anchorMax - anchorMin, pivot);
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

void RectTransform::Describe(Fields& fields)
{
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
