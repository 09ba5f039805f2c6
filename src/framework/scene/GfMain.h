#pragma once

#include "framework/ClientServices.h"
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

        ClientServices& client = ClientServices::Instance();
        client.LogPoint(10);
        client.LogAppDeviceInfo();
        SystemManager::SetSleepTimeout();
        TweenUtil::InitTween();

        client.LogPoint(11);
        client.CheckVersion();
        client.LogPoint(15);

        Init();
    }
};

} // namespace brigade
