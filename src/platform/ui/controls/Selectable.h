#pragma once

#include "platform/ui/PointerHandler.h"
#include "platform/ui/UiComponent.h"

namespace brigade
{

/// What the controls have in common: they can be switched off, and tint the graphic of their element while a pointer is
/// over it or presses it.
class Selectable : public UiComponent, public PointerHandler
{
public:
    bool interactable = true;
    Color highlightedColor{1.06f, 1.06f, 1.06f, 1};
    Color pressedColor{0.82f, 0.82f, 0.82f, 1};
    Color disabledColor{0.8f, 0.8f, 0.8f, 0.55f};

    /// Whether it answers: it is interactable, and so are the canvas groups above.
    bool IsInteractable() const;

    void OnPointerEnter(const PointerEvent& /*event*/) override { mIsHovered = true; }
    void OnPointerExit(const PointerEvent& /*event*/) override { mIsHovered = false; }
    void OnPointerDown(const PointerEvent& event) override { mIsPressed = Accepts(event); }
    void OnPointerUp(const PointerEvent& /*event*/) override { mIsPressed = false; }

protected:
    // Overrides of these call them.
    void Describe(Fields& fields) override;
    void OnDisable() override;
    void LateUpdate() override;

    /// Whether it answers to this pointer: a finger, or the left button.
    bool Accepts(const PointerEvent& event) const { return event.button == 0 && IsInteractable(); }

private:
    bool mIsHovered = false;
    bool mIsPressed = false;
};

} // namespace brigade
