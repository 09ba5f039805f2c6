#pragma once

#include "devtools/console/ScrollableDebuggerWindow.h"

#include <string>

namespace brigade
{

/// Cheats and settings of the battle.
class SkarnelWindowBattle : public ScrollableDebuggerWindow
{
public:
    float SpeedUpPercent = 0;
    std::string LocalStageIdTxt; ///< the stage to play in place of the next match's
    std::string AudioDeviceName;

protected:
    void OnDrawScrollableWindow() override;

private:
    void DrawCheats();
    static void DrawSwitches();
};

} // namespace brigade
