#pragma once

#include "client/boot/OBBView.h"
#include "frontend/ui/BaseController.h"

namespace brigade
{

/// On the root of the first scene: once that has been drawn, makes it an OBBView.
class OBBMono : public Component
{
public:
    static constexpr const char* Scene = "SE_StepFirst";

protected:
    void Start() override { StartRoutine(Open()); }

private:
    Routine<> Open()
    {
        for (int frame = 0; frame < 3; ++frame)
            co_await NextFrame();
        mController.Init<OBBView>(&Object(), nullptr);
    }

    BaseController mController;
};

} // namespace brigade
