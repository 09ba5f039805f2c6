#pragma once

#include "devtools/console/ScrollableDebuggerWindow.h"

namespace brigade
{

/// The versions, the device, and what the client takes of it.
class InformationWindow : public ScrollableDebuggerWindow
{
public:
    void OnEnter() override;

protected:
    void OnDrawScrollableWindow() override;

private:
    int mMemory = 0; ///< in megabytes; too slow to measure in every frame
};

} // namespace brigade
