#pragma once

#include "platform/scene/Handle.h"

namespace brigade
{

/// What scripts ask about the objects that they keep.
class EngineObjectExtension
{
public:
    /// Whether there is no object, or the scene has destroyed it.
    static bool IsNull(const Handle<EngineObject>& object) { return !object; }
};

} // namespace brigade
