#pragma once

#include "framework/GfMain.h"

#include <memory>

namespace brigade
{

class SplashController;

/// The boot object: finishes the start-up as far as the splash, then drives the network and the battle's clock.
class Main : public GfMain<Main>
{
public:
    static constexpr const char* Scene = "SE_StepBoot";

    Handle<Transform> firstBg; ///< shows until the splash does

    Main();
    ~Main() override;

    /// Does nothing when it is closed already.
    void CloseSplash();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

protected:
    void Describe(Fields& fields) override;
    void Init() override;
    void Update() override;
    void OnDestroy() override;

private:
    Routine<> OpenResourcesAndSplash();
    void OnApplicationPause(bool paused);
    void TellScriptsOfPause();
    void OnLowMemory();

    std::unique_ptr<SplashController> mSplash;
    bool mHasTraceLowMemory = false;
    double mTraceLowMemoryTime = 0;
};

} // namespace brigade
