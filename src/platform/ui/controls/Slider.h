#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/controls/Selectable.h"

namespace brigade
{

/// A number between two others, from left to right. The element "Fill" below it spans the value's part of its parent,
/// and "Handle" stands at the value within its own.
class Slider : public Selectable, public DragHandler
{
public:
    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    Signal<float> onValueChanged;

    float Value() const { return mValue; }

    /// Keeps it within the range, and tells the listeners of a change.
    void SetValue(float value);

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { Follow(event); }

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void LateUpdate() override;

private:
    void Follow(const PointerEvent& event);
    void Show();

    float mValue = 0;
    Handle<RectTransform> mFill, mHandle;
};

} // namespace brigade
