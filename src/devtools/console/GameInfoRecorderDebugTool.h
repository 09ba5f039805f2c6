#pragma once

#include "platform/scene/Component.h"
#include "screen/DebugWindow.h"

#include <string>

namespace brigade
{

/// For a scene to carry: the W key logs the fight mode and the battle's time, and a small window sets the test PA.
class GameInfoRecorderDebugTool : public Component, public DebugWindow
{
public:
    std::string paText;

    void OnGUI() override;

protected:
    void Update() override;
};

} // namespace brigade
