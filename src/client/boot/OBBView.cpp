/*
 * Takes the game from its first view to the boot scene through a chain of stages.
 * ChangeStageCallBack is the hub: it runs the work of a stage and then changes to the next, so
 * with a network, the permission and the expansion file in place, StartEx leads straight to the
 * loading of Main::Scene. A missing network or permission stops the chain at a dialog whose button
 * re-enters the stage that failed. For a missing expansion file, Update takes over and watches
 * mExpansion, mIsPaused and mIsDownloadDialogOpen until the file is there.
 */
#include "client/boot/OBBView.h"

#include "client/boot/DebugConfig.h"
#include "client/boot/Main.h"
#include "client/boot/SplashView.h"
#include "client/config/Config.h"
#include "client/config/IPManager.h"
#include "client/config/SplashLogHelper.h"
#include "client/config/VersionManager.h"
#include "core/Debugger.h"
#include "framework/device/PermissionManager.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/scene/UtilsTime.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/input/SystemLanguage.h"
#include "sdk/XQGameClient.h"
#include "sdk/XQManager.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

namespace
{

const std::string NoNetworkDialog = "_transform_dialog2";
const std::string PermissionDialog = "_transform_dialog5";
const std::string ExpansionDialog = "_transform_dialog6";

constexpr const char* StoragePermission = "android.permission.READ_EXTERNAL_STORAGE";
constexpr const char* MicrophonePermission = "android.permission.RECORD_AUDIO";

// The initialisers below are positional, so the order of the fields is the order of the
// translations; a swapped pair would still compile and show the wrong language.
struct BuiltInText
{
    const char* simplified;
    const char* traditional;
    const char* thai;
    const char* english;

    const char* InDeviceLanguage() const
    {
        // Chinese without a stated script counts as simplified, and a language with no text of its
        // own gets English.
        switch (DeviceLanguage())
        {
        case SystemLanguage::Chinese:
        case SystemLanguage::ChineseSimplified:
            return simplified;
        case SystemLanguage::ChineseTraditional:
            return traditional;
        case SystemLanguage::Thai:
            return thai;
        default:
            return english;
        }
    }
};

// clang-format off
constexpr BuiltInText NoNetTitle{
    "网络连接不可用，请稍后再试",
    "網絡連接不可用，請稍後再試",
    "การเชื่อมต่อเครือข่ายใช้งานไม่ได้ กรุณาลองใหม่อีกครั้ง",
    "Network connection unavailable. Please try again later"};
constexpr BuiltInText NoNetButton{"重试", "重試", "ลองใหม่", "RETRY"};
constexpr BuiltInText DownloadOnWifiTitle{
    "发现客户端资源缺失，需要更新。是否继续？",
    "發現客戶端資源缺失，需要更新。是否繼續？",
    "ตัวเกมขาดทรัพยากรบางอย่างและจำเป็นต้องได้รับการอัปเดต คุณต้องการดำเนินการต่อหรือไม่?",
    "The game client lacks some resources and needs to be updated. Would you like to continue?"};
constexpr BuiltInText DownloadOnCarrierTitle{
    "发现客户端资源缺失，需要更新，当前您使用的是移动网络，推荐在WIFI环境下进行更新。是否依然选择继续？",
    "發現客戶端資源缺失，需要更新，當前您使用的是移動網絡，推薦在WIFI環境下進行更新。是否依然選擇繼續？",
    "ตัวเกมขาดทรัพยากรบางอย่างและจำเป็นต้องได้รับการอัปเดต คุณกำลังใช้เครือข่ายมือถือและเราขอแนะนำให้คุณอัปเดตโดยใช้ไวไฟ คุณยังต้องการดำเนินการต่อหรือไม่?",
    "The game client lacks some resources and needs to be updated. You are currently using a mobile network and we recommend you update in a WIFI network. Do you still wish to continue?"};
constexpr BuiltInText DownloadButton{"确认", "確認", "ยืนยัน", "OK"};
// clang-format on

/// The store's downloader of expansion files, which lives in the application's Android half.
struct ExpansionDownloader
{
    /// Empty without external storage.
    static std::string Folder() { return AndroidHost::Instance().Activity()->Call<std::string>("ExpansionFolder"); }

    /// Empty while it is absent.
    static std::string MainFile() { return AndroidHost::Instance().Activity()->Call<std::string>("MainExpansionFile"); }

    /// Opens the store's download screen.
    static void Start() { AndroidHost::Instance().Activity()->Call("DownloadExpansionFile"); }
};

void ReportSdkAnswer(const std::string& key, int code, const std::string& message)
{
    DataStatManager& statistics = *DataStatManager::Instance();
    statistics.StartParam();
    statistics.AddParam("key", key);
    statistics.AddParam("code", code);
    statistics.AddParam("message", message);
    statistics.LogAppEvent("XQManager");
}

} // namespace

void OBBView::StartEx()
{
    DebugConfig::SetDebug(DebugConfig::IsDevelopmentBuild);
    Lifecycle::OnPause.AddListener([this](bool paused) { mIsPaused = paused; }, this);
    // The dialogs must have their texts and buttons before the first stage runs, since
    // CheckNetwork may show one at once.
    InitUI();
    ChangeStage(CheckingNetwork, true);
}

void OBBView::InitUI()
{
    SetSystemText(NoNetworkDialog + "/_txt_notice", NoNetTitle.InDeviceLanguage(), false);
    SetSystemText(NoNetworkDialog + "/_btn_ok/_txt_ok", NoNetButton.InDeviceLanguage(), false);
    SetRetryButton(NoNetworkDialog, CheckingNetwork);
    SetRetryButton(PermissionDialog, CheckingPermission);

    // Chosen once, when the view starts. Only a local network gets the short text; every other
    // answer adds the advice to use Wi-Fi.
    const BuiltInText& notice =
        Device::Reachability() == NetworkReachability::LocalArea ? DownloadOnWifiTitle : DownloadOnCarrierTitle;
    SetSystemText(ExpansionDialog + "/_txt_notice", notice.InDeviceLanguage(), false);
    SetSystemText(ExpansionDialog + "/_btn_ok/_txt_ok", DownloadButton.InDeviceLanguage(), false);
    SetButton(ExpansionDialog + "/_btn_ok", [this] { StartDownload(); });
}

void OBBView::SetRetryButton(const std::string& dialog, Stage stage)
{
    // The handler runs after this call has returned, so it captures the dialog's name and the
    // stage by value. If the check fails again, the stage shows the dialog anew.
    SetButton(dialog + "/_btn_ok",
              [this, dialog, stage]
              {
                  SetActive(dialog, false);
                  StartRoutine(Retry(stage));
              });
}

Routine<> OBBView::Retry(Stage stage)
{
    co_await WaitRealSeconds(SplashView::RetryDelay);
    ChangeStage(stage, true);
}

void OBBView::ChangeStageCallBack(int stage)
{
    switch (stage)
    {
    case CheckingNetwork:
        CheckNetwork();
        break;
    case StartingSdk:
        StartSdk();
        ChangeStage(CheckingPermission, true);
        break;
    case CheckingPermission:
        // CheckPermission reports the state before the player answers its request. A missing
        // permission therefore leads to NoPermission even if the player then agrees, and the
        // dialog's button repeats the check.
        ChangeStage(CheckPermission() ? CheckingExpansion : NoPermission, true);
        break;
    case CheckingExpansion:
        SplashLogHelper::Log(LOG_POINT::CheckOBB);
        mExpansion = CheckOBB();
        // MISSING hands over to PrepareDownload and Update. With NO_PERMISSION the chain stops
        // here, after CheckOBB has shown its message.
        if (mExpansion == CheckOBBType::NORMAL)
            ChangeStage(Booting, true);
        else if (mExpansion == CheckOBBType::MISSING)
            PrepareDownload();
        break;
    case Booting:
        SplashLogHelper::Log(LOG_POINT::GoBootScene);
        SceneManager::LoadScene(Main::Scene);
        break;
    default:
        break;
    }
}

void OBBView::CheckNetwork()
{
    if (Device::Reachability() != NetworkReachability::None)
        return ChangeStage(StartingSdk, true);
    // The count is kept in the preferences, so it outlasts a restart until StartSdk reports and
    // resets it. From zero, two failed attempts and then a success send param_1 as "2".
    const char* const failures = PlayerprefsConst::T_KEY_LOG_NO_NET;
    PlayerprefsManager::SetInt(failures, PlayerprefsManager::GetInt(failures, 0) + 1);
    SetActive(NoNetworkDialog, true);
    ChangeStage(NoNetwork, true);
}

void OBBView::StartSdk()
{
    UtilsTime::Start("InitSDK");
    InitSDK();
    UtilsTime::Stop("InitSDK");
    Routines::Start(IPManager::TryGetIp());
    UtilsTime::Init();
    SetTelemetryHeads();

    const char* const failures = PlayerprefsConst::T_KEY_LOG_NO_NET;
    SplashLogHelper::Log(LOG_POINT::InitSDK, {{"param_1", std::to_string(PlayerprefsManager::GetInt(failures, 0))}});
    PlayerprefsManager::SetInt(failures, 0);
}

// A failing SDK does not stop the start-up: the exception is logged and StartSdk goes on. If Init
// throws, ErrorLogTrace is left as it was, because it is set afterwards.
void OBBView::InitSDK()
{
    try
    {
        XQManager::Init(VersionManager::GetApkVersion(), VersionManager::GetResVersion());
        XQManager::ErrorLogTrace = &ReportSdkAnswer;
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("InitSDK {0}", error.what());
    }
}

void OBBView::SetTelemetryHeads()
{
    const Device& device = Device::Current();
    const char* const deviceId = PlayerprefsConst::T_XQSDK_DEVICE_ID;
    // The device's id is stored once and then reused, so "device_id" stays the same as long as the
    // preferences last, even if the platform later reports another uniqueId.
    if (PlayerprefsManager::GetString(deviceId, "").empty())
        PlayerprefsManager::SetString(deviceId, device.uniqueId);

    XQGameClient::RefreshHead("env", Config::Get("server_channel"));
    XQGameClient::RefreshHead("version", VersionManager::GetFullVersion());
    XQGameClient::RefreshHead("apk_res", VersionManager::GetApkResVersion());
    XQGameClient::RefreshHead("country", LuaUtils::GetKpiAttrsCountry().value_or(""));
    XQGameClient::RefreshHead("device_name", device.model);
    XQGameClient::RefreshHead("device_id", PlayerprefsManager::GetString(deviceId, ""));
}

bool OBBView::CheckPermission()
{
    SplashLogHelper::Log(LOG_POINT::Permission);
    // Stays true if the query throws: the exception is logged and the start-up goes on to
    // CheckingExpansion.
    bool isGranted = true;
    try
    {
        isGranted = PermissionManager::HasUserAuthorizedPermission(StoragePermission);
        if (!isGranted)
        {
            SplashLogHelper::Log(LOG_POINT::PermissionError);
            SetActive(PermissionDialog, true);
            PermissionManager::RequestUserPermission(StoragePermission);
        }
        // The flag has the microphone asked for once, not at each start, whether or not the
        // storage was granted. The answer does not affect the result.
        if (!PlayerprefsManager::GetBool(PlayerprefsConst::T_PERMISSION, false))
        {
            PlayerprefsManager::SetBool(PlayerprefsConst::T_PERMISSION, true);
            PermissionManager::RequestUserPermission(MicrophonePermission);
        }
    }
    catch (const std::exception& error)
    {
        Debugger::LogError(error.what());
    }
    return isGranted;
}

OBBView::CheckOBBType OBBView::CheckOBB()
{
    if (Config::HasObb())
    {
        // Remembers that the file was found once. If it is missing in a later start, the log says
        // "old" instead of "new", which tells a lost file from one that was never found.
        PlayerprefsManager::SetBool(PlayerprefsConst::T_KEY_check_obb, true);
        SplashLogHelper::Log(LOG_POINT::NormalOBB);
        return CheckOBBType::NORMAL;
    }
    if (PermissionManager::HasUserAuthorizedPermission(StoragePermission))
    {
        const bool wasPresent = PlayerprefsManager::GetBool(PlayerprefsConst::T_KEY_check_obb, false);
        SplashLogHelper::Log(LOG_POINT::MissingOBB, {{"param_1", wasPresent ? "old" : "new"}});
        return CheckOBBType::MISSING;
    }
    SplashLogHelper::Log(LOG_POINT::NOPermission);
    XQManager::ShowDialog(
        "Error", "No access to files outside from games, please make sure the access to outside files is granted.");
    return CheckOBBType::NO_PERMISSION;
}

void OBBView::PrepareDownload()
{
    if (ExpansionDownloader::Folder().empty())
    {
        PermissionManager::RequestUserPermission(StoragePermission);
        SplashLogHelper::Log(LOG_POINT::NoExpansionFilePath);
        // CheckOBB answered MISSING, which would have Update ask for the file each frame; this
        // value stops that.
        mExpansion = CheckOBBType::NO_PERMISSION;
        return XQManager::ShowDialog("Error", "External storage is not available!");
    }
    SplashLogHelper::Log(LOG_POINT::DownloadOBBInit);
    OpenDownLoadOBBDialog(true);
}

void OBBView::StartDownload()
{
    SplashLogHelper::Log(LOG_POINT::DownloadOBBStart);
    OpenDownLoadOBBDialog(false);
    // Set before the store's screen opens, because Update may run again before the pause event
    // arrives; it would find no file and reopen the dialog just closed. The resume clears it
    // through the listener from StartEx.
    mIsPaused = true;
    try
    {
        ExpansionDownloader::Start();
    }
    catch (const std::exception& error)
    {
        Debugger::LogError(error.what());
        // No screen has opened, so no resume will come.
        mIsPaused = false;
    }
}

void OBBView::OpenDownLoadOBBDialog(bool open)
{
    mIsDownloadDialogOpen = open;
    SetActive(ExpansionDialog, open);
}

void OBBView::Update()
{
    // The file is looked for only once the player is back from the store's screen and no dialog is
    // open. Coming back without the file shows the dialog again, and the cycle repeats.
    if (mExpansion != CheckOBBType::MISSING || mIsPaused || mIsDownloadDialogOpen)
        return;
    if (ExpansionDownloader::MainFile().empty())
    {
        SplashLogHelper::Log(LOG_POINT::DownloadOBBReInit);
        return OpenDownLoadOBBDialog(true);
    }
    SplashLogHelper::Log(LOG_POINT::DownloadOBBSuccess);
    // Ends the watch, so that the next frame does not log the success and change to Booting again.
    mExpansion = CheckOBBType::NORMAL;
    ChangeStage(Booting, true);
}

} // namespace brigade
