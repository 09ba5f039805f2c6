#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Fades a UI element with all that is below it, or takes it out of the player's reach.
class CanvasGroup : public Component
{
public:
    float alpha = 1;
    bool interactable = true;   ///< whether the controls below answer
    bool blocksRaycasts = true; ///< whether presses stop at anything below

protected:
    void Describe(Fields& fields) override
    {
        fields("alpha", alpha);
        fields("interactable", interactable);
        fields("blocksRaycasts", blocksRaycasts);
    }
};

} // namespace brigade
