#pragma once

#include "platform/scene/Instances.h"

namespace brigade
{

/// Base of what draws with Dear ImGui over the game, in every frame for as long as it exists.
class DebugWindow : public Instances<DebugWindow>
{
public:
    virtual ~DebugWindow() = default;

    virtual void OnGUI() = 0;

protected:
    DebugWindow() : Instances(this) {}
};

} // namespace brigade
