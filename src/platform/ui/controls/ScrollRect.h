#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/PointerHandler.h"
#include "platform/ui/UiComponent.h"

namespace brigade
{

/// Moves the element "Content" below it within its parent, the viewport, by drags and by the wheel. The content glides
/// on after a drag and springs back from beyond its ends. A Mask on the viewport hides the rest.
class ScrollRect : public UiComponent, public DragHandler, public WheelHandler
{
public:
    bool horizontal = false, vertical = true;
    bool isElastic = true;           ///< whether it can be pulled beyond its ends
    float decelerationRate = 0.135f; ///< the part of its speed that is left after a second
    float wheelStep = 60;            ///< for each notch
    Signal<Vector2> onValueChanged;  ///< the normalized position, once in a frame in which the content moved

    /// Null when there is none.
    RectTransform* Content();

    /// How far it is scrolled along each axis: 0 shows the left or the bottom end, 1 the other.
    Vector2 NormalizedPosition();
    void SetNormalizedPosition(Vector2 position);

    void StopMovement() { mVelocity = {}; }

    void OnGrab(const PointerEvent& /*event*/) override { StopMovement(); }
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

protected:
    // Overrides of these call them.
    void Describe(Fields& fields) override;
    void OnDisable() override;
    void LateUpdate() override;

    /// The rectangle of the viewport, and that of the content within it; only with content.
    UiRect ViewRect() const;
    UiRect ContentRect() const;

    /// Moves the content, but not beyond its ends.
    void MoveWithinEnds(int axis, float by);

private:
    bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }

    /// The content's rectangle, grown about its pivot where it is smaller than the view.
    UiRect Bounds() const;

    /// The move that brings the content back between its ends.
    float Overshoot(int axis) const;

    void Glide(int axis, float seconds);

    Handle<RectTransform> mContent;
    std::optional<int> mDraggingPointer;
    Vector2 mGrip; ///< the content's anchored position less the place of the pointer
    Vector2 mVelocity;
    Vector2 mLastPosition;
};

} // namespace brigade
