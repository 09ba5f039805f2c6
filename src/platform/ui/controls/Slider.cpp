/*
 * Turns the pointer's place on a track into a value, and the value into the anchors of the fill
 * and the handle. Loading, dragging and the check in each frame all go through SetValue, which
 * limits the value, shows it and reports a change.
 */
#include "platform/ui/controls/Slider.h"

#include "platform/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace brigade
{

void Slider::Describe(Fields& fields)
{
    Selectable::Describe(fields);
    fields("minValue", minValue);
    fields("maxValue", maxValue);
    fields("wholeNumbers", wholeNumbers);
    fields("value", mValue);
}

void Slider::Awake()
{
    Selectable::Awake();
    mFill = FindBelow<RectTransform>("Fill");
    mHandle = FindBelow<RectTransform>("Handle");
    SetValue(mValue);
}

void Slider::LateUpdate()
{
    Selectable::LateUpdate();

    // The range may have changed.
    SetValue(mValue);
}

void Slider::SetValue(float value)
{
    // Rounded before it is limited, so the range holds even with fractional ends: 2.6 becomes 3
    // and then 2.5 if that is the maximum. If the ends are the wrong way round, minValue wins.
    value = std::max(minValue, std::min(wholeNumbers ? std::round(value) : value, maxValue));
    const bool hasChanged = std::exchange(mValue, value) != value;
    Show();
    if (hasChanged)
        onValueChanged.Invoke(value);
}

void Slider::Show()
{
    // An empty range counts as 0 and is not divided by.
    const float part = maxValue > minValue ? (mValue - minValue) / (maxValue - minValue) : 0;
    if (mFill)
    {
        mFill->anchorMin.x = 0;
        mFill->anchorMax.x = part;
    }
    if (mHandle)
        mHandle->anchorMin.x = mHandle->anchorMax.x = part;
}

void Slider::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::Follow(const PointerEvent& event)
{
    // The track is the handle's parent, whose width the handle's anchors refer to, or else the
    // slider itself.
    const auto* const parent = mHandle ? dynamic_cast<const RectTransform*>(mHandle->Parent()) : nullptr;
    const RectTransform& track = parent ? *parent : GetRectTransform();
    if (!Accepts(event) || track.Size().x <= 0)
        return;
    // Local places count from the pivot: at 50 on a track 200 wide with its pivot in the middle,
    // the part is 0.25 + 0.5 = 0.75.
    const float part = Canvas::FrameOf(track).ToLocal(event.position).x / track.Size().x + track.pivot.x;
    SetValue(Lerp(minValue, maxValue, part));
}

} // namespace brigade
