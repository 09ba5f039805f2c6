#pragma once

#include "platform/input/InputEvent.h"

namespace brigade
{

/// What a component derives from whose element has the focus from a press on it until a press elsewhere.
class FocusHandler
{
public:
    virtual ~FocusHandler() = default;

    virtual void OnKey(const InputEvent& /*event*/) {} ///< a key went down, or text was typed
    virtual void OnFocusLost() {}

    /// Whether it wants text now: the window then shows the keyboard of a phone.
    virtual bool IsTyping() const { return false; }
};

} // namespace brigade
