#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/controls/Selectable.h"

namespace brigade
{

/// Tells of a press that begins and ends on its element.
class Button : public Selectable
{
public:
    Signal<> onClick;

    void OnPointerClick(const PointerEvent& event) override
    {
        if (Accepts(event))
            onClick.Invoke();
    }
};

} // namespace brigade
