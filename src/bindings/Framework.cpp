#include "bindings/Bindings.h"
#include "framework/device/PermissionManager.h"
#include "framework/device/Platform.h"
#include "framework/io/GFUtils.h"
#include "framework/io/HashHelper.h"
#include "framework/io/HttpHelper.h"
#include "framework/io/NoticeDownload.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/ResManager.h"
#include "framework/scene/EngineObjectExtension.h"
#include "framework/scene/FrameActionRunner.h"
#include "framework/scene/TimeTools.h"
#include "framework/scene/UtilsTime.h"
#include "framework/script/LuaBindingComponent.h"
#include "framework/script/LuaColliderHandler.h"
#include "framework/script/LuaComponent.h"
#include "framework/script/LuaEventHandler.h"
#include "framework/script/LuaPointerEventHandler.h"
#include "framework/script/LuaRaycast.h"
#include "framework/ui/TweenUtil.h"
#include "framework/ui/UIFollowingMenu.h"
#include "platform/io/FolderLock.h"
#include "platform/script/ScriptType.h"
#include "platform/ui/CanvasGroup.h"

namespace brigade
{
namespace
{

/// Scripts cannot await a routine: they pass a callback for its result.
template <class T>
Routine<> Answer(Routine<T> routine, ScriptSlot<void(T)> callback)
{
    callback(co_await routine);
}

/// The same for one without a result.
Routine<> Answer(Routine<> routine, ScriptSlot<void()> callback)
{
    co_await routine;
    callback();
}

/// A result that may be missing.
using Text = std::optional<std::string>;

void BindPreferences(ScriptMachine& scripts)
{
    using Prefs = PlayerprefsManager;
    ScriptType<Prefs>(scripts, "PlayerprefsManager")
        .Functions<&Prefs::SetInt, &Prefs::GetInt, &Prefs::SetFloat, &Prefs::GetFloat, &Prefs::SetString,
                   &Prefs::GetString, &Prefs::SetBool, &Prefs::GetBool, &Prefs::HasKey, &Prefs::Delete, &Prefs::Clear,
                   &Prefs::Save, &Prefs::WrapRoleId>();
}

void BindFilesAndDevice(ScriptMachine& scripts)
{
    ScriptType<AndroidObject>(scripts, "AndroidObject");
    ScriptType<GFUtils>(scripts, "GFUtils")
        .Functions<&GFUtils::Quit, &GFUtils::GetVersion, &GFUtils::GetDLLDescDirPath,
                   &GFUtils::InternalGetPersistentDataPath_Android, &GFUtils::DeleteDir, &GFUtils::WriteFile,
                   &GFUtils::CopyFile, &GFUtils::CopyDirectory, &GFUtils::isFileExist, &GFUtils::GetPlayerActivity,
                   &GFUtils::GetActivityChannel, &GFUtils::RestartApplication_Android, &GFUtils::CopyDirJava,
                   &GFUtils::CopyResAsyn, &GFUtils::SetActive, &GFUtils::IsPointerOverUI>()
        .Function<[](const std::string& folder)
                  {
                      std::vector<std::string> files;
                      GFUtils::Recursive(folder, files);
                      return files;
                  }>("Recursive")
        .Function<[](const std::string& folder, const ScriptFunction& update)
                  {
                      const FolderLock lock(folder);
                      update.Call();
                  }>("WhileLocked")
        .Function<[](std::string path, ScriptSlot<void(Text)> done) {
            Routines::Start(Answer(GFUtils::ReadFileBytes(std::move(path)), std::move(done)));
        }>("ReadFileBytes")
        .Function<[](std::string path, ScriptSlot<void(Text)> done)
                  { Routines::Start(Answer(GFUtils::ReadFile(std::move(path)), std::move(done))); }>("ReadFile")
        .Function<[](std::string address, std::string bytes, ScriptSlot<void()> ended) {
            Routines::Start(Answer(GFUtils::HttpPost(std::move(address), std::move(bytes)), std::move(ended)));
        }>("HttpPost");

    ScriptType<HashHelper>(scripts, "HashHelper")
        .Functions<&HashHelper::MD5File, &HashHelper::MD5String>()
        .Function<[](std::optional<std::string_view> bytes)
                  { return bytes ? HashHelper::MD5Data(*bytes) : std::string(); }>("MD5Data")
        .Function<[](std::optional<std::string_view> bytes) -> Text
                  {
                      if (!bytes)
                          return std::nullopt;
                      const auto digest = HashHelper::HashData(*bytes);
                      return std::string(digest.begin(), digest.end());
                  }>("HashData");
    ScriptType<Platform>(scripts, "Platform")
        .Functions<&Platform::CheckNotch, &Platform::CheckNotchBG, &Platform::GetDeviceSystemInfo,
                   &Platform::GetNetwokType, &Platform::GetPSS>();
    ScriptType<PermissionManager>(scripts, "PermissionManager")
        .Functions<&PermissionManager::HasUserAuthorizedPermission, &PermissionManager::RequestUserPermission>();

    ScriptType<HttpHelper>(scripts, "HttpHelper")
        .Function<[](std::string url, ScriptSlot<void(Text)> done)
                  { Routines::Start(Answer(HttpHelper::GetString(std::move(url)), std::move(done))); }>("GetString")
        .Function<[](std::string url, ScriptSlot<void(Text)> done)
                  { Routines::Start(Answer(HttpHelper::GetBytes(std::move(url)), std::move(done))); }>("GetBytes");
    ScriptType<NoticeDownload>(scripts, "NoticeDownload")
        .Functions<&NoticeDownload::DownloadString, &NoticeDownload::DownloadBytes, &NoticeDownload::Clear>();
}

void BindTime(ScriptMachine& scripts)
{
    ScriptType<UtilsTime>(scripts, "UtilsTime")
        .Functions<&UtilsTime::Init, &UtilsTime::SetGameServerTime, &UtilsTime::GetGameServerTime, &UtilsTime::GetTime,
                   &UtilsTime::Start, &UtilsTime::Stop>()
        .Property<&UtilsTime::HaveGameServerTime>("HaveGameServerTime")
        // The same fields as os.date("*t").
        .Function<[]
                  {
                      const std::tm time = UtilsTime::ToLocalDateTime();
                      return std::map<std::string, int>{{"year", time.tm_year + 1900}, {"month", time.tm_mon + 1},
                                                        {"day", time.tm_mday},         {"hour", time.tm_hour},
                                                        {"min", time.tm_min},          {"sec", time.tm_sec},
                                                        {"wday", time.tm_wday + 1},    {"yday", time.tm_yday + 1}};
                  }>("ToLocalDateTime");
    scripts.SetConstants("TimeStrType", {{"HHMMSS", 1}, {"Day", 2}, {"Day_L", 3}});
    ScriptType<TimeTools>(scripts, "TimeTools").Functions<&TimeTools::Time2TimeStr>();
    ScriptType<FrameActionRunner, Component>(scripts, "FrameActionRunner")
        .Property<&FrameActionRunner::Instance>("Instance")
        .Methods<&FrameActionRunner::StartAction>();
}

/// A scene that loads in the background.
struct SceneLoadingOfScript
{
    std::shared_ptr<const SceneLoading> loading;

    float Progress() const { return loading->Progress(); }
    bool IsDone() const { return loading->IsDone(); }
};

std::optional<SceneLoadingOfScript> LoadSceneAsync(const std::string& scene)
{
    auto loading = ResManager::LoadSceneAsync(scene);
    return loading ? std::optional(SceneLoadingOfScript{std::move(loading)}) : std::nullopt;
}

void BindResources(ScriptMachine& scripts)
{
    using Loading = SceneLoadingOfScript;
    ScriptType<Loading>(scripts, "SceneLoading")
        .Property<&Loading::Progress>("progress")
        .Property<&Loading::IsDone>("isDone");
    scripts.SetConstants("ResLoaderType", {{"Temp", 0}, {"Add", 1}, {"PersistentAB", 2}});
    ScriptType<ResManager>(scripts, "ResManager")
        .Property<&ResManager::Instance>("Instance")
        .Property<&ResManager::persistentDataPath>("persistentDataPath")
        .Property<&ResManager::dataPath>("dataPath")
        .Property<&ResManager::streamingAssetsPath>("streamingAssetsPath")
        .Methods<&ResManager::ClearLoading>()
        .Functions<&ResManager::GetResourcePath, &ResManager::UnloadUnusedAssets, &ResManager::RemoveScene,
                   &ResManager::InstantiateForPath, &ResManager::InstantiateForPathId, &ResManager::DestroyImmediate,
                   &ResManager::LoadAtlasSprite, &ResManager::LoadAllSprite, &LoadSceneAsync>()
        .Function<Pick<void(const std::string&, bool)>(&ResManager::LoadScene),
                  Pick<void(int)>(&ResManager::LoadScene)>("LoadScene")
        // Scripts also call these on the manager itself.
        .Method<AsMethod<ResManager, Pick<void(const std::string&, bool)>(&ResManager::LoadScene)>(),
                AsMethod<ResManager, Pick<void(int)>(&ResManager::LoadScene)>()>("LoadScene")
        .Method<AsMethod<ResManager, &LoadSceneAsync>()>("LoadSceneAsync")
        .Method<AsMethod<ResManager, &ResManager::RemoveScene>()>("RemoveScene")
        .Method<AsMethod<ResManager, &ResManager::InstantiateForPathId>()>("InstantiateForPathId")
        .Function<[](const std::string& bundle)
                  {
                      std::string path = ResManager::GetABPath(bundle);
                      return path.empty() ? Text() : Text(std::move(path));
                  }>("GetABPath")
        .Function<Pick<std::shared_ptr<Asset>(const std::string&, ResLoaderType)>(&ResManager::Load<Asset>)>("LoadLua")
        .Function<[](SceneObject& original, Transform* parent, bool worldPositionStays)
                  { return ResManager::Instantiate(original, parent, worldPositionStays); },
                  Pick<Component*(Component&, Transform*, bool)>(&ResManager::Instantiate),
                  Pick<SceneObject*(const std::shared_ptr<Asset>&)>(&ResManager::Instantiate),
                  Pick<SceneObject*(const std::shared_ptr<Asset>&, Vector3, Quaternion)>(&ResManager::Instantiate)>(
            "Instantiate")
        .Function<Pick<void(const Handle<SceneObject>&)>(&ResManager::Destroy),
                  Pick<void(const Handle<SceneObject>&, float)>(&ResManager::Destroy),
                  Pick<void(const Handle<Component>&)>(&ResManager::Destroy),
                  Pick<void(const Handle<Component>&, float)>(&ResManager::Destroy)>("Destroy");

    using Pools = InstancePoolManager;
    ScriptType<Pools, Component>(scripts, "InstancePoolManager")
        .Property<&Pools::Instance>("Instance")
        .Method<Pick<SceneObject*(const std::string&, Transform*)>(&Pools::Get),
                Pick<SceneObject*(int, Transform*)>(&Pools::Get)>("Get")
        .Method<Pick<void(const std::string&, int)>(&Pools::PreLoad), Pick<void(int, int)>(&Pools::PreLoad)>("PreLoad")
        .Methods<&Pools::GetAsync, &Pools::Put, &Pools::StartPreLoad, &Pools::ReleaseAllUnused, &Pools::Clear>();
}

void BindTweens(ScriptMachine& scripts)
{
    using Util = TweenUtil;
    using Result = Util::TweenPointer;
    using Act = Util::Act;
    ScriptType<Util>(scripts, "TweenUtil")
        .Functions<&Util::GetSequence, &Util::AddForeverCache, &Util::RemoveForeverCache, &Util::KillAll, &Util::Clear,
                   &Util::ClearCallBack, &Util::CompleteCallBack, &Util::TweenPause, &Util::AppendTweener,
                   &Util::SetDelay, &Util::SetLoop, &Util::SetStepCompleteCallBack, &Util::InsertCallBack,
                   &Util::SetTimeScale>()
        .Functions<&Util::DelayCallBack, &Util::LoopCallBack, &Util::AnimationCallBack, &Util::ObjMoveToTarget,
                   &Util::RotMoveToTarget, &Util::rotateY, &Util::LocalPosToTarget, &Util::ScaleToTarget,
                   &Util::AnchorPosToTarget, &Util::DoMove, &Util::DOLocalRotate, &Util::DoMovePath,
                   &Util::DoAnchorPosY, &Util::DoFade, &Util::DoFloat, &Util::DoInt>()
        .Function<Pick<Result(Transform&, float, Vector3, Act, bool)>(&Util::PosMoveToTarget),
                  Pick<Result(Transform&, float, float, float, float, Act)>(&Util::PosMoveToTarget)>("PosMoveToTarget")
        .Function<Pick<Result(Transform&, Vector3, float, Act, float, Ease)>(&Util::DoScale),
                  Pick<Result(Transform&, float, float, float, float, Act, float, Ease)>(&Util::DoScale)>("DoScale")
        .Function<Pick<Result(Transform&, float, Vector3, Act)>(&Util::DOLookAt),
                  Pick<Result(Transform&, float, float, float, float, Act)>(&Util::DOLookAt)>("DOLookAt")
        .Function<Pick<Result(Transform&, Vector2, float, Act)>(&Util::DoAnchorPos),
                  Pick<Result(Transform&, float, float, float, Act)>(&Util::DoAnchorPos)>("DoAnchorPos")
        // Scripts name the movement first, which nothing uses.
        .Function<[](std::string_view, CanvasGroup& group, float endValue, float duration, Act finishCall)
                  { return Util::DoCanvasAlpha(group, endValue, duration, std::move(finishCall)); }>("DoCanvasAlpha");
    ScriptType<EngineObjectExtension>(scripts, "EngineObjectExtension").Functions<&EngineObjectExtension::IsNull>();
}

void BindFollowing(ScriptMachine& scripts)
{
    using Follower = UIFollowing3D;
    ScriptType<Follower, Component>(scripts, "UIFollowing3D")
        .Fields<&Follower::_focus>()
        .Method<Pick<void(SceneObject*, Camera*, Vector2)>(&Follower::SetFocus),
                Pick<void(Transform*, Camera*, Vector2)>(&Follower::SetFocus)>("SetFocus")
        .Methods<&Follower::SyncPos, &Follower::HideUI>();
    using Menu = UIFollowingMenu;
    ScriptType<Menu, Follower>(scripts, "UIFollowingMenu")
        .Fields<&Menu::scaleMin, &Menu::scaleMax, &Menu::fovMin, &Menu::fovMax>()
        .Method<&Menu::SetFocus,
                [](Menu& menu, Transform& focus, Camera* uiCamera) { menu.SetFocus(&focus.Object(), uiCamera); },
                Pick<void(SceneObject*, Camera*, Vector2)>(&Follower::SetFocus),
                Pick<void(Transform*, Camera*, Vector2)>(&Follower::SetFocus)>("SetFocus");
}

void BindLuaComponents(ScriptMachine& scripts)
{
    // Several members and classes go by two names.
    using Life = LuaComponent;
    ScriptType<Life, Component>(scripts, "LuaComponent")
        .Fields<&Life::awake, &Life::start, &Life::onEnable, &Life::onDisable, &Life::update, &Life::fixedUpdate,
                &Life::lateUpdate, &Life::onDestroy>()
        .Field<&Life::awake>("onCreate")
        .Field<&Life::start>("onStart")
        .Field<&Life::onEnable>("onActivate")
        .Field<&Life::onDisable>("onDeactivate")
        .Field<&Life::update>("onFrame")
        .Field<&Life::fixedUpdate>("onPhysicsTick")
        .Field<&Life::lateUpdate>("onLateFrame")
        .Field<&Life::onDestroy>("onRelease");

    using Pointer = LuaPointerSlots;
    ScriptType<Pointer, Component>(scripts, "LuaPointerSlots")
        .Fields<&Pointer::onPointerClick, &Pointer::onPointerDown, &Pointer::onPointerEnter, &Pointer::onPointerExit,
                &Pointer::onPointerUp, &Pointer::onPressDown, &Pointer::onPressUp>();
    ScriptType<LuaPointerEventHandler, Pointer>(scripts, "LuaPointerEventHandler");
    using Drag = LuaEventHandler;
    ScriptType<Drag, Pointer>(scripts, "LuaEventHandler")
        .Fields<&Drag::onBeginDrag, &Drag::onDrag, &Drag::onEndDrag, &Drag::onDrop>();

    using Contact = LuaColliderHandler;
    ScriptType<Contact, Component>(scripts, "LuaColliderHandler")
        .Fields<&Contact::onTriggerEnter, &Contact::onTriggerStay, &Contact::onTriggerExit, &Contact::onCollisionEnter,
                &Contact::onCollisionStay, &Contact::onCollisionExit>()
        .Field<&Contact::onTriggerEnter>("onSensorEnter")
        .Field<&Contact::onTriggerStay>("onSensorStay")
        .Field<&Contact::onTriggerExit>("onSensorExit")
        .Field<&Contact::onCollisionEnter>("onContactEnter")
        .Field<&Contact::onCollisionStay>("onContactStay")
        .Field<&Contact::onCollisionExit>("onContactExit");

    ScriptType<LuaRaycast, Component>(scripts, "LuaRaycast")
        .Fields<&LuaRaycast::OnRaycastHit>()
        .Methods<&LuaRaycast::CheckRaycast>();

    using Bindings = LuaBindingComponent;
    ScriptType<Binding>(scripts, "Binding").Fields<&Binding::component, &Binding::name>();
    // The component is its own list, so that a script which keeps the list sees what is added later.
    ScriptType<Bindings, Component>(scripts, "LuaBindingComponent")
        .List<[](const Bindings& list) { return list.bindings.size(); }, &Bindings::At>()
        .Methods<&Bindings::AddComponet, &Bindings::Init>()
        .Method<[](Bindings& list) { return &list; }>("GetBindingsComponents")
        .Property<[](Bindings& list) { return &list; }>("bindings");

    scripts.SetGlobal("LuaLifecycleHandler", scripts.Global<ScriptTable>("LuaComponent"));
    scripts.SetGlobal("LuaBindingHolder", scripts.Global<ScriptTable>("LuaBindingComponent"));
}

} // namespace

void BindFramework(ScriptMachine& scripts)
{
    BindPreferences(scripts);
    BindFilesAndDevice(scripts);
    BindTime(scripts);
    BindResources(scripts);
    BindTweens(scripts);
    BindFollowing(scripts);
    BindLuaComponents(scripts);
}

} // namespace brigade
