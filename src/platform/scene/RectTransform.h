#pragma once

#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{

/// The x of a vector for axis 0, its y for axis 1.
constexpr float& Along(int axis, Vector2& vector)
{
    return axis == 0 ? vector.x : vector.y;
}
constexpr float Along(int axis, const Vector2& vector)
{
    return axis == 0 ? vector.x : vector.y;
}

/// The transform of a UI element: a rectangle that is anchored to the one of its parent.
class RectTransform : public Transform
{
public:
    Vector2 anchorMin{0.5f, 0.5f}; ///< the corners of the anchor, as parts of the parent's rectangle
    Vector2 anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};   ///< the point that is placed, and turned about, as a part of the own rectangle
    Vector2 anchoredPosition;    ///< of the pivot, seen from the same point of the anchor
    Vector2 sizeDelta{100, 100}; ///< how much larger than the anchor the rectangle is

    Vector2 Size() const;

    /// Sets its width (axis 0) or height (axis 1), whatever its anchors are.
    void SetSizeAlong(int axis, float size);

    /// Anchors it to the left or the top edge of its parent, so far from there and with that size.
    void PlaceAlong(int axis, float start, float size);

    /// Makes it cover its parent.
    void Fill();

    /// Its lower left corner, seen from that of the anchor, and likewise its upper right corner.
    Vector2 OffsetMin() const;
    Vector2 OffsetMax() const { return OffsetMin() + sizeDelta; }
    void SetOffsets(Vector2 min, Vector2 max);

    Vector3 LocalPosition() const override;
    void SetLocalPosition(Vector3 position) override;
    void ResetPlacement() override;

protected:
    void Describe(Fields& fields) override;

private:
    /// Reads "anchor", "size", "at" and "margin", the short way to write a rectangle.
    void ReadShorthand(Fields& fields);

    /// Where the pivot is without an anchored position.
    Vector2 Anchor() const;
};

} // namespace brigade
