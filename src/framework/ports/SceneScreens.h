#pragma once

#include "core/Port.h"

namespace brigade
{

/// What covers a scene when it has loaded.
class SceneScreens : public Port<SceneScreens>
{
public:
    /// Opens a panel of the script layer.
    virtual void ShowPanel(int /*panelType*/) {}

    /// Closes the splash screen.
    virtual void CloseSplash() {}
};

} // namespace brigade
