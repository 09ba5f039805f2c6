#pragma once

#include "client/ports/DeveloperTools.h"

namespace brigade
{

/// While it lives, the client reaches the debug console and the test harness. Neither exists before AddConsole.
class DeveloperPorts : public DeveloperTools
{
public:
    /// Also makes their components known to blueprints.
    DeveloperPorts();

    void AddConsole(SceneObject& boot) override;
    void ShowTestButton() override;
    void StartBatchTest() override;
    void FeedReplay() override;
    void CloseGameMain() override;
    void CloseGamePlay() override;

private:
    ScopedPlug<DeveloperTools> mPlug{*this};
};

} // namespace brigade
