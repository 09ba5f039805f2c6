#pragma once

#include "framework/ports/SceneScreens.h"
#include "platform/scene/Fields.h"

namespace brigade
{

/// Opens a panel of the scripts when its scene is loaded, and ends the splash screen.
class LuaSceneComponent : public Component
{
public:
    int panelType = 0; ///< below 1 for no panel

protected:
    void Describe(Fields& fields) override { fields("panelType", panelType); }

    void Awake() override
    {
        if (panelType > 0)
            SceneScreens::Instance().ShowPanel(panelType);
        SceneScreens::Instance().CloseSplash();
    }
};

} // namespace brigade
