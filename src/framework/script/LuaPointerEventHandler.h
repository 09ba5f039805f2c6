#pragma once

#include "framework/script/LuaPointerSlots.h"

namespace brigade
{

/// Forwards the pointer events of its UI element to a script, but not drags.
class LuaPointerEventHandler : public LuaPointerSlots
{
protected:
    /// An element that disappears under a finger is released, so that the script's pressed state never sticks.
    void OnDisable() override { Release(std::nullopt); }
};

} // namespace brigade
