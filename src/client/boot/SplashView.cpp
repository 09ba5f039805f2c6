/*
 * Fetches the server configuration, decides whether the resources must be updated, and starts the
 * managers before handing over to GameLogin. The normal path is GetServerConfig, OnServerConfig,
 * CheckVersions, CheckBundles and GotoLogin; when there are files to fetch, the panel's callback
 * starts StartUpdateResource in between. The steps drive mUpdate, while Update polls the state of
 * that object to draw the progress. A failed configuration request may be repeated, whereas a
 * failed update ends in HotUpdateCheckFail.
 */
#include "client/boot/SplashView.h"

#include "client/boot/DebugConfig.h"
#include "client/boot/HotResource.h"
#include "client/config/ConfigServer.h"
#include "client/config/HotPatchManager.h"
#include "client/config/IniValues.h"
#include "client/config/SplashLogHelper.h"
#include "client/config/VersionManager.h"
#include "client/dialogs/Forceupdate.h"
#include "client/dialogs/ItemSplashDialog.h"
#include "client/net/NetManager.h"
#include "client/ports/DeveloperTools.h"
#include "client/states/GameLogin.h"
#include "client/states/GameStateManager.h"
#include "config/DataManager.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/resources/ResManager.h"
#include "framework/voice/VoiceManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "frontend/settings/SettingManager.h"
#include "frontend/ui/UIManager.h"
#include "platform/ui/controls/Slider.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

namespace
{

constexpr std::string_view SplashStateLabel = "image/_txt_Describe";

} // namespace

void SplashView::StartEx()
{
    EventManager1::Instance()->AddEvent(BaseEventType::ResourceErrorQuit,
                                        Listen<&SplashView::HotUpdateCheckFail>(this));
    SplashLogHelper::Log(LOG_POINT::SplashInit);
    // The language comes first, since the texts below are looked up in it.
    LocalizationManager::Instance()->InitLanguage();
    ShowVersion();
    ShowProgress(0);
    mDownloadTitle = LocalizationManager::GetString("Login_Downloading") + " ";
    SplashLogHelper::Log(LOG_POINT::GetServerConfigStart);
    StartRoutine(GetServerConfig(0));
}

void SplashView::OnDestroyEx()
{
    EventManager1::Instance()->RemoveEvent(BaseEventType::ResourceErrorQuit,
                                           Listen<&SplashView::HotUpdateCheckFail>(this));
}

Routine<> SplashView::GetServerConfig(double delay)
{
    SetSystemText(SplashStateLabel, "Login_check", true);
    if (delay > 0)
        co_await WaitRealSeconds(delay);
    // The answer can come after the view is gone, so the callback holds a Handle and tests it.
    ConfigServer::Init(
        [view = Handle<SplashView>(this)](bool isFetched)
        {
            if (view)
                view->OnServerConfig(isFetched);
        });
}

void SplashView::OnServerConfig(bool isFetched)
{
    if (isFetched)
    {
        StartRoutine(Guarded(CheckVersions()));
        return;
    }

    SetSystemText(SplashStateLabel, "", false);
    SplashLogHelper::Log(LOG_POINT::ConfigServerErrorDialog);
    const auto retry = [view = Handle<SplashView>(this)]
    {
        SplashLogHelper::Log(LOG_POINT::ConfigServerErrorClick);
        if (view)
            view->StartRoutine(view->GetServerConfig(RetryDelay));
    };
    if (ItemSplashDialog* const dialog = ItemSplashDialog::Open(LocalizationManager::GetString("Common_Disconnected"),
                                                                "Common_Disconnected_Button", retry))
        dialog->SetAutoClose(true);
}

Routine<> SplashView::Guarded(Routine<> steps)
{
    try
    {
        // An exception in the awaited steps comes out here. This covers just the one chain: a
        // routine started later from a callback needs a Guarded of its own, as CheckBundles gives
        // the download.
        co_await steps;
    }
    catch (const std::exception& error)
    {
        SplashLogHelper::Log(LOG_POINT::ResourceErrorException);
        Debugger::LogError(error.what());
        HotUpdateCheckFail();
    }
}

Routine<> SplashView::CheckVersions()
{
    SplashLogHelper::Log(LOG_POINT::CoroutineInNext);
    if (!IsMatchVersion())
    {
        SetSystemText(SplashStateLabel, "", false);
        SplashLogHelper::Log(LOG_POINT::Forceupdate);
        co_return Forceupdate::ShowPanel();
    }

    const std::string served = ConfigServer::Get("res_ver");
    const std::string local = VersionManager::GetResVersion();
    SplashLogHelper::Log(LOG_POINT::EnableHotUpdate, {{"param_1", served}, {"param_2", local}});
    if (!ConfigServer::GetBool("res_update"))
        co_return GotoLogin(false);

    // It would become part of a path.
    const std::optional<int> servedNumber = IniValues::PlainInt(served);
    if (!servedNumber)
    {
        Debugger::LogError("The served res_ver is no number: {0}", served);
        co_return GotoLogin(false);
    }

    const bool mayGoBack = ConfigServer::GetBool("hot_update_back");
    // An empty optional compares as less than any number, so an unreadable local version counts as
    // older and gets the update. With local 125 and served 120 the start-up goes straight to the
    // login, unless hot_update_back is set.
    const std::optional<int> localNumber = IniValues::PlainInt(local);
    if (!mayGoBack && localNumber > servedNumber)
    {
        SplashLogHelper::Log(LOG_POINT::NoResource1);
        co_return GotoLogin(false);
    }
    // With hot_update_back any difference counts, so 125 is out of date against a served 120;
    // without it only a higher served number does.
    const bool isOutOfDate = mayGoBack ? served != local : servedNumber > localNumber;
    co_await CheckBundles(isOutOfDate || mUpdate->ForceHotUpdate());
}

bool SplashView::IsMatchVersion()
{
    const std::string required = ConfigServer::Get("apk_ver");
    const std::string installed = VersionManager::GetApkVersion();
    Debugger::Log("{0} == {1}", required, installed);
    // The match is exact: a newer installed version is refused like an older one.
    return required == installed;
}

Routine<> SplashView::CheckBundles(bool checkAll)
{
    if (const bool hasCheckList = co_await mUpdate->CheckResourceForce(checkAll); !hasCheckList)
    {
        SplashLogHelper::Log(LOG_POINT::ResourceErrorCheckList);
        co_return HotUpdateCheckFail();
    }
    // When called from CheckVersions, checkAll already includes the flag as it was before
    // CheckResourceForce, so asking again matters only if that call has changed it.
    if (!checkAll && !mUpdate->ForceHotUpdate())
    {
        SplashLogHelper::Log(LOG_POINT::NoResource);
        co_return GotoLogin(false);
    }

    SplashLogHelper::Log(LOG_POINT::CheckResource);
    if (const bool hasList = co_await mUpdate->CheckResource(); !hasList)
    {
        SplashLogHelper::Log(LOG_POINT::ResourceErrorBundleList);
        co_return HotUpdateCheckFail();
    }
    // Even with nothing to fetch, Commit runs before the login, and IndexChanged decides whether
    // GotoLogin reloads the resources.
    if (mUpdate->Downloads().GetFileNumber() == 0)
    {
        SplashLogHelper::Log(LOG_POINT::HasResourceZero);
        mUpdate->Commit();
        co_return GotoLogin(mUpdate->IndexChanged());
    }

    SplashLogHelper::Log(LOG_POINT::HasResource);
    // The routine ends here; the download waits for the panel's callback and runs as a new one.
    HotResource::ShowPanel(mUpdate->Downloads().TotalSize(),
                           [view = Handle<SplashView>(this)]
                           {
                               if (view)
                                   view->StartRoutine(view->Guarded(view->StartUpdateResource()));
                           });
}

Routine<> SplashView::StartUpdateResource()
{
    SplashLogHelper::Log(LOG_POINT::ResourceStart);
    co_await mUpdate->StartDownload();
    SplashLogHelper::Log(LOG_POINT::ResourceSuccess2);
    DataStatManager::Instance()->Track("resource_loaded");
    // The version may be new after the download; the frame that follows lets it be drawn before
    // GotoLogin starts the managers.
    ShowVersion();
    co_await NextFrame();
    GotoLogin(true);
}

void SplashView::GotoLogin(bool hasUpdate)
{
    SplashLogHelper::Log(LOG_POINT::GotoLogin);
    // What was loaded before the update may be out of date, so the tables are dropped and the
    // resources set up anew before the managers below start.
    if (hasUpdate)
    {
        DataManager::Instance()->Clear();
        ResManager& resources = *ResManager::Instance();
        resources.Clear();
        resources.Init();
        resources.LoadPublicRes();
    }

    LocalizationManager::Instance()->Init();
    HotPatchManager::Instance()->Init();
    SettingManager::CheckDeviceQuality();
    LuaManager::Instance()->Init();
    VoiceManager::Instance()->Init();
    NetManager::Instance()->Init();

    constexpr int SkipGuide = 3;
    LuaManager::Instance()->set_debug(SkipGuide, ConfigServer::GetBool("guide_skip"));
    UIManager::Instance()->ShowFPS(ConfigServer::GetBool("fps_show"));
    if (DebugConfig::SHOW_GM)
        DeveloperTools::Instance().ShowTestButton();
    VersionManager::SetFightCheckNum();
    // Comes last, so that the login state starts with the managers above initialised.
    GameStateManager::Instance()->ChangeState<GameLogin>(false);
}

// Shared end of the update's failures: a missing list, an exception caught by Guarded and the
// ResourceErrorQuit event. It starts no retry.
void SplashView::HotUpdateCheckFail()
{
    SetSystemText(SplashStateLabel, "", false);
    ItemSplashDialog::OpenFatal("ResErrorTip1");
}

void SplashView::Update()
{
    switch (mUpdate->State())
    {
    case UpdateState::Downloading:
        ShowDownloadSize();
        break;
    case UpdateState::Animing:
        ShowDownloadSize();
        // ShowDownloadSize returns early when no bytes were added, so the bar is filled here
        // regardless of it.
        ShowProgress(1);
        mUpdate->EndAnim();
        break;
    default:
        break;
    }
}

void SplashView::ShowVersion()
{
    SetSystemText("image/_txt_VersionNum", "v" + VersionManager::GetFullVersion(), false);
}

void SplashView::ShowDownloadSize()
{
    const int64_t total = mUpdate->Downloads().TotalSize();
    const int64_t done = mUpdate->Downloads().GetDownSize();
    // A bundle that is fetched again starts from nothing; the display does not go back.
    if (done <= mShownSize)
        return;
    // Reached only with done above zero: 30 of 120 bytes set the bar to 0.25.
    mShownSize = done;
    ShowProgress(static_cast<float>(done) / static_cast<float>(total));
    // The unit, {3}, is used twice and taken from the total for both amounts: title "Loading ",
    // amounts 3 and 12 and unit "MB" give "Loading 3MB/12MB".
    SetSystemText(SplashStateLabel,
                  fmt::format("{0}{1}{3}/{2}{3}", mDownloadTitle, HotResource::Amount(done, total),
                              HotResource::Amount(total, total), HotResource::Unit(total)),
                  false);
}

void SplashView::ShowProgress(float progress)
{
    // A layout without the slider is tolerated. The callers pass 0 for an empty bar and 1 for a
    // full one.
    if (Slider* const bar = GetUIComponent<Slider>("image/Slider"))
        bar->SetValue(progress);
}

} // namespace brigade
