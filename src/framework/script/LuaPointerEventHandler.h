#pragma once

#include "framework/script/LuaPointerSlots.h"

namespace brigade
{

/// Tells a script of the pointers on its UI element, but not of drags.
class LuaPointerEventHandler : public LuaPointerSlots
{
protected:
    /// An element that disappears under a finger is released, so that the script's pressed state never sticks.
    void OnDisable() override { Release(std::nullopt); }
};

} // namespace brigade
