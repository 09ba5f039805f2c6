#pragma once

#include "framework/ports/AppTelemetry.h"
#include "framework/ports/VersionCheck.h"
#include "framework/scene/ComponentSingleton.h"
#include "framework/scene/SystemManager.h"
#include "framework/ui/TweenUtil.h"

namespace brigade
{

/// Base of the component that starts the client: `class Main : public GfMain<Main>`. It comes with the first scene.
template <class T>
class GfMain : public PersistentComponentSingleton<T>
{
protected:
    /// The game's own start.
    virtual void Init() = 0;

    void Awake() override
    {
        this->Object().KeepAcrossScenes();

        AppTelemetry& telemetry = AppTelemetry::Instance();
        telemetry.LogPoint(10);
        telemetry.LogAppDeviceInfo();
        SystemManager::SetSleepTimeout();
        TweenUtil::InitTween();

        telemetry.LogPoint(11);
        VersionCheck::Instance().CheckVersion();
        telemetry.LogPoint(15);

        Init();
    }
};

} // namespace brigade
