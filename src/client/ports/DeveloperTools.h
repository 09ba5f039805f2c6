#pragma once

#include "core/Port.h"

namespace brigade
{

class SceneObject;

/// The debug console and the test harness, which only the local switch "gm" brings up.
class DeveloperTools : public Port<DeveloperTools>
{
public:
    /// Adds the debug console to the boot object.
    virtual void AddConsole(SceneObject& /*boot*/) {}

    /// Shows the test overlay, and applies the console's stored switches.
    virtual void ShowTestButton() {}

    /// Starts the next queued batch battle, if there is one.
    virtual void StartBatchTest() {}

    /// Hands the frames of a replay to the battle that has just been built, if it is one.
    virtual void FeedReplay() {}

    // Close the harness's panels of the lobby, and that of the battle.
    virtual void CloseGameMain() {}
    virtual void CloseGamePlay() {}
};

} // namespace brigade
