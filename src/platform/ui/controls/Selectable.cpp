/*
 * Works out whether a control answers and tints the graphic on its own object every frame, from
 * the hover and press flags that the pointer handlers keep.
 */
#include "platform/ui/controls/Selectable.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"

namespace brigade
{

void Selectable::Describe(Fields& fields)
{
    fields("interactable", interactable);
    fields("highlightedColor", highlightedColor);
    fields("pressedColor", pressedColor);
    fields("disabledColor", disabledColor);
}

bool Selectable::IsInteractable() const
{
    // Each search starts above the group found last, so a single group that is off is enough at
    // any height.
    for (const auto* group = FindActiveAbove<CanvasGroup>(&GetTransform()); group;
         group = FindActiveAbove<CanvasGroup>(group->GetTransform().Parent()))
        if (!group->interactable)
            return false;
    return interactable;
}

void Selectable::OnDisable()
{
    // Cleared so that an old hover or press does not show when the control is enabled again.
    mIsHovered = mIsPressed = false;
    if (auto* const graphic = GetComponent<Graphic>())
        graphic->tint = {};
}

void Selectable::LateUpdate()
{
    auto* const graphic = GetComponent<Graphic>();
    if (!graphic)
        return;
    // Only the control's own flag gives the disabled color; a group that is off merely prevents
    // the highlight.
    if (!interactable)
        graphic->tint = disabledColor;
    else if (mIsPressed)
        graphic->tint = pressedColor;
    else
        graphic->tint = mIsHovered && IsInteractable() ? highlightedColor : Color{};
}

} // namespace brigade
