/*
 * Starts the client, drives it in each frame and answers the system's events. Init subscribes to
 * the life cycle, creates the UI root and starts a routine that collects the resources, opens the
 * splash and hands it the updater. The splash then lives until CloseSplash or the destruction of
 * this component. Each frame updates the network before the lock step. Warnings of low memory are
 * throttled: the first one handled is only reported, while later ones also free memory.
 */
#include "client/boot/Main.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepManager.h"
#include "client/boot/DebugConfig.h"
#include "client/boot/SplashController.h"
#include "client/config/ChannelManager.h"
#include "client/config/SplashLogHelper.h"
#include "client/net/NetManager.h"
#include "config/DataManager.h"
#include "framework/device/Platform.h"
#include "framework/io/GFUtils.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "framework/resources/UniqueString.h"
#include "framework/voice/VoiceManager.h"
#include "frontend/lua/LuaManager.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/scene/Fields.h"
#include "sdk/XQManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

namespace
{

// Shared by the reports below, so that the same keys appear in each of them.
std::vector<std::pair<std::string, int>> MemoryFigures()
{
    const Device& device = Device::Current();
    return {{"pss", Platform::GetPSS()},
            {"system_memory_size", device.systemMemory},
            {"graphics_memory_size", device.graphicsMemory}};
}

void ReportFirstLowMemory()
{
    APMManager& monitoring = *APMManager::Instance();
    DataStatManager& statistics = *DataStatManager::Instance();
    // Read once, so that both reports carry the same numbers.
    const auto figures = MemoryFigures();

    monitoring.RUMStartParam();
    for (const auto& [key, value] : figures)
        monitoring.RUMAddParam(key, value);
    monitoring.RUM("LOW_MEMORY_EVENT");

    statistics.StartQdaParam();
    for (const auto& [key, value] : figures)
        statistics.AddQdaParam(key, value);
    statistics.LogAppQdaEvent("low_memory", false);
}

void ReportAndFreeMemory()
{
    DataStatManager& statistics = *DataStatManager::Instance();
    statistics.StartParam();
    statistics.AddParam("device", Device::Current().model);
    for (const auto& [key, value] : MemoryFigures())
        statistics.AddParam(key, value);
    statistics.LogAppEvent("LOW_MEMORY1");

    // The pools, the data and the strings let go of what they hold before the unused assets are
    // unloaded; in the other order, assets they still refer to would count as used.
    InstancePoolManager::Instance()->ReleaseAllUnused();
    DataManager::Instance()->Clear();
    UniqueString::Clear();
    ResManager::UnloadUnusedAssets();
    // A warning may come before the script machine exists, so there may be nothing to collect.
    if (const ScriptMachine* const scripts = LuaManager::Instance()->luaEnv())
        lua_gc(scripts->Lua(), LUA_GCCOLLECT);
}

/// Opens the bundles of the loader's index, and the splash. Null, with an error line, when they do not suffice for
/// that.
std::unique_ptr<SplashController> OpenSplash()
{
    ResManager& resources = *ResManager::Instance();
    SplashLogHelper::Log(LOG_POINT::ResManagerInit1);
    try
    {
        resources.Init();
    }
    catch (const std::runtime_error& error)
    {
        // Only a runtime_error counts as bundles that do not suffice; other exceptions pass
        // through to the caller.
        Debugger::LogError(error.what());
        return nullptr;
    }
    SplashLogHelper::Log(LOG_POINT::ResManagerInit2);
    resources.LoadPublicRes();
    SplashLogHelper::Log(LOG_POINT::ResManagerInit);

    auto splash = std::make_unique<SplashController>();
    // A controller without its view is of no use, so it is dropped here and the caller sees the
    // same null as after a failed Init.
    return splash->GetView<SplashView>() ? std::move(splash) : nullptr;
}

} // namespace

Main::Main() = default;
Main::~Main() = default;

void Main::Describe(Fields& fields)
{
    fields("firstBg", firstBg);
}

void Main::Init()
{
    SplashLogHelper::Log(LOG_POINT::MainInit);
    Lifecycle::OnPause.AddListener([this](bool paused) { OnApplicationPause(paused); }, this);
    // The flag is ignored because TellScriptsOfPause asks Lifecycle for the state itself.
    Lifecycle::OnFocus.AddListener([this](bool) { TellScriptsOfPause(); }, this);
    Lifecycle::OnLowMemory.AddListener([this] { OnLowMemory(); }, this);
    // A missing root is logged and the start goes on.
    if (!ResManager::Instantiate(PackagedResources::Load<Asset>("UIRoot.model")))
        Debugger::LogError("The package has no UIRoot.model");
    DebugConfig::Init(Object());
    StartRoutine(OpenResourcesAndSplash());
}

Routine<> Main::OpenResourcesAndSplash()
{
    // The routine owns the updater across its waits and uses the same one for a second collection.
    // It gives it away only at the end, to the splash.
    auto update = std::make_unique<HotResourceManager>();
    co_await update->CollectResource();
    SplashLogHelper::Log(LOG_POINT::CollectResource);
    ChannelManager::Instance()->Init();
    ResManager::InitPath();

    // Only the splash can fetch better bundles, so bad ones must not keep it away for ever.
    mSplash = OpenSplash();
    // The stored version is discarded only after a failure, and a false result skips the second
    // try. The splash is thus tried at most twice.
    if (!mSplash && HotResourceManager::DiscardStoredVersion())
    {
        // Cleared before collecting again, so that nothing read under the discarded version is
        // carried over.
        DataManager::Instance()->Clear();
        co_await update->CollectResource();
        mSplash = OpenSplash();
    }
    // Reached with null when the second try failed too or there was no stored version to discard.
    // The routine must end here, since the lines below use mSplash.
    if (!mSplash)
    {
        XQManager::ShowDialog("Error", "The package " + ResManager::streamingAssetsPath() +
                                           " is damaged. Install the game again.");
        co_return GFUtils::Quit();
    }
    // Hidden only now, so that the first background covers the screen until the splash is open. It
    // may be unset.
    GFUtils::SetActive(firstBg ? &firstBg->Object() : nullptr, false);
    mSplash->GetView<SplashView>()->SetUpdate(std::move(update));
}

void Main::CloseSplash()
{
    // Resetting an empty pointer does nothing, so OnDestroy can call this after the splash has
    // already been closed.
    mSplash.reset();
}

void Main::Update()
{
    NetManager::Instance()->Update();
    LockStepManager::Instance()->Update();
}

void Main::OnApplicationPause(bool paused)
{
    if (paused)
        EngineBattle::Instance()->SetEngineLoadingReady(false);
    else
        XQManager::CancelAllNotifications();
    TellScriptsOfPause();
    VoiceManager::Instance()->OnPause(paused);
}

/// A player who has turned to another program is as far away as one who has minimised the game.
void Main::TellScriptsOfPause()
{
    // Scripts that are not initialised yet are not told.
    if (const LuaManager& scripts = *LuaManager::Instance(); scripts.IsInit)
        scripts.OnApplicationPause(Lifecycle::IsInBackground());
}

void Main::OnLowMemory()
{
    constexpr double QuietSeconds = 60;
    Console::Write(LogLevel::Error, "OnLowMemory");
    const double now = Clock::RealTime();
    // Every warning is logged above, but at most one a minute is handled. After one handled at 100
    // s, another at 130 s is dropped and one at 160 s is handled. A dropped warning leaves the
    // time as it was, so frequent warnings cannot prolong the quiet period.
    if (now - mTraceLowMemoryTime < QuietSeconds)
        return;
    mTraceLowMemoryTime = now;
    // The exchange returns the old value while setting the flag, so only the first handled warning
    // takes the branch that merely reports.
    if (std::exchange(mHasTraceLowMemory, true))
        ReportAndFreeMemory();
    else
        ReportFirstLowMemory();
}

void Main::OnDestroy()
{
    CloseSplash();
    NetManager::Instance()->Shutdown();
}

void Main::Clear()
{
    throw std::logic_error("Main::Clear is not implemented");
}

} // namespace brigade
