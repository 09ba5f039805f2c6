/*
 * Offers single calls into the game's services, among them ray picking, pointer checks, game
 * states, sound, time, sharing and physics. Much of it forwards to a manager after a null check,
 * but some calls keep state between them. OpenCmdLoading and CloseCmdLoading work as a pair on
 * sItemLoading and sDelayedShow: the first blocks input and shows the item, at once or after a
 * delay, and the second reverses that. SetMainCameraActive remembers the camera it switched off,
 * so that it can switch it on again.
 */
#include "battle/entities/AbstractMoveable.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "config/DataManager.h"
#include "core/Clock.h"
#include "framework/resources/ResManager.h"
#include "framework/scene/FrameActionRunner.h"
#include "framework/scene/UtilsTime.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/LoopAudioCue.h"
#include "framework/sound/MusicManager.h"
#include "framework/sound/PlayerStateAudio.h"
#include "framework/ui/EventSystemManager.h"
#include "framework/ui/TweenUtil.h"
#include "frontend/ports/GameStates.h"
#include "frontend/ui/ItemBrokenLineLoading.h"
#include "frontend/ui/LuaUtils.h"
#include "frontend/ui/UIManager.h"
#include "physics/PhysicsManager.h"
#include "platform/animation/Animator.h"
#include "platform/collision/ViewPhysics.h"
#include "platform/device/Device.h"
#include "platform/input/Clipboard.h"
#include "platform/input/Input.h"
#include "sdk/XQManager.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "activity.pb.h"

namespace brigade
{

namespace
{

// Created by the first OpenCmdLoading and then reused. If the item is destroyed meanwhile, the
// handle tests false and the next open creates another.
Handle<ItemBrokenLineLoading> sItemLoading;
// Kept so that a waiting show can be cancelled; otherwise it could bring the item up after
// CloseCmdLoading.
std::shared_ptr<Tween> sDelayedShow;

/// Camera::Main no longer finds it once it is inactive.
Handle<Camera> sDeactivatedCamera;

void ShowLoadingItem(bool show)
{
    if (sItemLoading)
        sItemLoading->DoShow(show);
}

std::optional<ColliderHit> HitThrough(const Camera* camera, Vector3 position)
{
    return camera ? ViewPhysics::Raycast(camera->ScreenPointToRay(position)) : std::nullopt;
}

bool IsGameState(GameStates::State state)
{
    return GameStates::Instance().Current() == state;
}

} // namespace

SceneObject* LuaUtils::Raycast(Camera* cam, Vector3 position)
{
    const auto hit = HitThrough(cam, position);
    return hit ? &hit->collider->Object() : nullptr;
}

// A miss gives the zero vector, which looks the same as a hit at the origin.
Vector3 LuaUtils::RaycastReturnPoint(Camera* cam, Vector3 position)
{
    const auto hit = HitThrough(cam, position);
    return hit ? hit->point : Vector3();
}

Vector3 LuaUtils::PlaneRaycast(const Plane& plane, Vector3 pos)
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return {};
    // The plane is purely mathematical, so no collider is needed. A ray that misses it gives the
    // zero vector, as does a missing main camera.
    const Ray ray = camera->ScreenPointToRay(pos);
    const auto distance = plane.Raycast(ray);
    return distance ? ray.GetPoint(*distance) : Vector3();
}

bool LuaUtils::IsScenePointer()
{
    return EventSystem::Enabled && !EventSystem::IsPointerOverUI();
}

bool LuaUtils::IsMobilePointer(int id)
{
    return EventSystem::Enabled && !EventSystem::IsPointerOverUI(id);
}

bool LuaUtils::CheckClickScene()
{
    // Without touch support a press of mouse button 0 counts. With it only the first touch does,
    // in the frame in which it begins, and the UI test then needs that finger's id.
    if (!Input::TouchSupported)
        return Input::GetMouseButtonDown(0) && IsScenePointer();
    const auto touches = Input::Touches();
    return !touches.empty() && touches[0].phase == TouchPhase::Began && IsMobilePointer(touches[0].fingerId);
}

void LuaUtils::SetDragThreshold(int threshold)
{
    EventSystem::DragThreshold = threshold;
}

void LuaUtils::ResetDragThreshold()
{
    SetDragThreshold(EventSystem::DefaultDragThreshold);
}

float LuaUtils::GetDpi()
{
    return Device::Current().screenDpi;
}

void LuaUtils::OpenCmdLoading(float time)
{
    // Cancels the show of an earlier open, so a second call starts the delay anew and no two shows
    // are waiting.
    TweenUtil::ClearCallBack(std::exchange(sDelayedShow, nullptr));
    // Input is blocked at once, even if the item appears only after the delay.
    EventSystemManager::Instance()->SetEventSystemEnable(false);
    if (!sItemLoading)
    {
        sItemLoading = BaseItem::CreateFromPool<ItemBrokenLineLoading>(ItemBrokenLineLoading::ResourceId,
                                                                       UIManager::Instance()->LoadingCanvas());
        // Hidden first, so that a new item is not seen before the delay is over.
        ShowLoadingItem(false);
    }
    if (time > 0)
        sDelayedShow = TweenUtil::DelayCallBack(
            "Common.OpenCmdLoading", time, [] { ShowLoadingItem(true); }, true);
    else
        ShowLoadingItem(true);
}

// Opens are not counted here: the first close enables input and hides the item, however many opens
// came before.
void LuaUtils::CloseCmdLoading()
{
    EventSystemManager::Instance()->SetEventSystemEnable(true);
    ShowLoadingItem(false);
    TweenUtil::ClearCallBack(std::exchange(sDelayedShow, nullptr));
}

bool LuaUtils::IsGameStateLogin()
{
    return IsGameState(GameStates::State::Login);
}

bool LuaUtils::IsGameStateMain()
{
    return IsGameState(GameStates::State::Main);
}

bool LuaUtils::IsGameStatePlay()
{
    return IsGameState(GameStates::State::Play);
}

bool LuaUtils::IsGameStateRestaurant()
{
    return IsGameState(GameStates::State::Restaurant);
}

bool LuaUtils::IsGameStateLoading()
{
    return IsGameState(GameStates::State::Loading);
}

bool LuaUtils::GetFirstGameMain()
{
    return GameStates::Instance().FirstGameMain();
}

// Sound is stopped in every state, but in the main state nothing else happens, since there is no
// room to leave.
void LuaUtils::LeaveRoom()
{
    MusicManager::Instance()->StopAll();
    AudioManager::Instance()->StopAll();
    if (IsGameStateMain())
        return;
    // A slowed or halted clock would otherwise carry over into the lobby.
    Clock::SetTimeScale(1);
    GameStates::Instance().LoadLobby();
}

// Divides by the speed of the state now playing on layer 0, whichever clip was asked for: a clip
// of 3 seconds at speed 1.5 takes 2. Without an animator or controller the result is 0; for an
// unknown name the -1 remains and is divided as well. If several clips share the name, the last
// one counts.
float LuaUtils::GetAnimatorClipLength(Animator* ani, std::string_view name)
{
    if (!ani || !ani->Controller())
        return 0;
    float length = -1;
    for (const auto& each : ani->Controller()->Clips())
        if (each.name == name && each.clip)
            length = each.clip->Length();
    return length / ani->GetCurrentAnimatorStateInfo(0).speed;
}

std::shared_ptr<Tween> LuaUtils::SetAnimatorCallBack(Animator* ani, const std::string& name, std::function<void()> cb)
{
    // The max turns the negative length of an unknown clip into 0, so the callback is then
    // scheduled without a delay.
    return TweenUtil::DelayCallBack("SetAnimatorCallBack." + name, std::max(0.0f, GetAnimatorClipLength(ani, name)),
                                    std::move(cb), false);
}

void LuaUtils::SetAnimatorLayerWeight(Animator* ani, int layer, int weight)
{
    if (ani)
        ani->SetLayerWeight(layer, static_cast<float>(weight));
}

void LuaUtils::SetPlayerAudio(Transform* trans, bool enable)
{
    if (!trans)
        return;
    // Only the first component of each kind found is switched, and either kind may be absent.
    if (const auto voices = trans->Object().GetComponentsInChildren<PlayerStateAudio>(); !voices.empty())
        voices[0]->SetEnable(enable);
    if (const auto loops = trans->Object().GetComponentsInChildren<LoopAudioCue>(); !loops.empty())
        loops[0]->SetEnable(enable);
}

void LuaUtils::AddFrameAction(std::function<void()> cb)
{
    // An empty function is refused because calling it would throw. The others wait in the queue
    // for StartFrameActions.
    if (cb)
        FrameActionRunner::Instance()->ActionQueue.push_back(std::move(cb));
}

void LuaUtils::StartFrameActions()
{
    FrameActionRunner::Instance()->StartAction();
}

// Hours are counted from 1 to 24 in local time, and both ends belong to the range. At 13:30 the
// value is 14, so 14 to 14 means 13:00 to 13:59. If time1 is greater than time2 the result is
// false at any hour, so a range can't cross midnight.
bool LuaUtils::IsTimeToOpenActivity(int time1, int time2)
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return time1 <= local.tm_hour + 1 && local.tm_hour + 1 <= time2;
}

// Days are a total, while hours, minutes and seconds are what remains below the next larger unit:
// 93784 seconds give d = 1, h = 2, m = 3 and s = 4. The sign is dropped, so past and future look
// alike. An unknown flag gives 1.
int LuaUtils::GetTimeDifference(std::string_view str, std::string_view flag)
{
    const auto seconds = static_cast<int64_t>(std::abs(UtilsTime::GetTime(str)));
    const auto days = static_cast<int>(seconds / 86400);
    // Rounds to the nearest whole number, with a year of 365 days and a month of 30: 50 days are
    // 1.67 months and give 2.
    if (flag == "y" || flag == "M")
        return static_cast<int>(std::nearbyint(days / (flag == "y" ? 365.0 : 30.0)));
    if (flag == "d")
        return days;
    // A remainder of less than an hour still gives 1.
    if (flag == "h")
        return std::max(1, static_cast<int>(seconds / 3600 % 24));
    if (flag == "m")
        return static_cast<int>(seconds / 60 % 60);
    return flag == "s" ? static_cast<int>(seconds % 60) : 1;
}

std::vector<int> LuaUtils::GetActivityStatusByBitMap(int bit, int count)
{
    std::vector<int> values;
    // Each status takes two bits, lowest first: 9 is 1001 in binary and gives 1, then 2. An int
    // has room for 16, and the remainder keeps the shift at 30 or below, so the values repeat from
    // index 16 on.
    for (int i = 0; i < count; ++i)
        values.push_back(bit >> (i % 16 * 2) & 3);
    return values;
}

void LuaUtils::SetMainCameraActive(bool enableActive)
{
    // The remembered camera steps in when there is no main one, so switching off twice does not
    // lose it. If both are null, SetActive does nothing.
    Camera* const camera = Camera::Main() ? Camera::Main() : sDeactivatedCamera.Get();
    sDeactivatedCamera = enableActive ? nullptr : camera;
    SetActive(camera, enableActive);
}

void LuaUtils::CopyToClipboard(const std::string& str)
{
    if (!str.empty())
        Clipboard::Instance().SetText(str);
}

// Without a table row nothing is shared and the callback is not called. If only the picture fails
// to load, the share goes ahead without one.
void LuaUtils::SharePhoto(int type, int id, std::function<void(const XQResult&)> cb)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_ShareFacebook>(id);
    if (!row)
        return;
    std::optional<AndroidObject::Bytes> image;
    if (const auto file = ResManager::Load<TextAsset>(row->icon()))
        image.emplace(file->Bytes().begin(), file->Bytes().end());
    XQManager::SharePhoto(XQSocialType(type), std::move(image), GetStringForKey(row->title()), std::move(cb));
}

// Title and message are keys, looked up when the notification is handed over and not when it
// appears.
void LuaUtils::AddLocalNotification(std::string_view title, std::string_view content, int time)
{
    XQManager::SendLocalNotification(
        {.Title = GetStringForKey(title), .Message = GetStringForKey(content), .Delay = time});
}

std::optional<std::string> LuaUtils::GetKpiAttrsCountry()
{
    // Kept for good once found. Until then each call asks the SDK again, as the attributes may not
    // be there yet.
    static std::optional<std::string> country;
    if (country)
        return country;
    const auto attributes = XQInternal::KPIAttrs();
    if (const SdkValue* const value = attributes ? attributes->Find("country") : nullptr; value && !value->IsNull())
        country = value->ToText();
    return country;
}

IPhysicsComponent* LuaUtils::GetPhysicsComponent(int guid)
{
    return PhysicsManager::Instance()->GetPhysicsComponent(guid);
}

void LuaUtils::RemovePhysicsComponent(IPhysicsComponent* c)
{
    if (c)
        PhysicsManager::Instance()->RemovePhysicsComponent(*c);
}

void LuaUtils::RunDropImitate(IPhysicsComponent* c, bool canStop)
{
    if (c)
        PhysicsManager::Instance()->RunDropImitate(*c, canStop);
}

void LuaUtils::EndDropImitate(IPhysicsComponent* c)
{
    if (c)
        PhysicsManager::Instance()->EndDropImitate(*c);
}

bool LuaUtils::IsContactGround(IPhysicsComponent* c)
{
    if (!c || !c->Body())
        return false;
    // The 0.7 comes from dividing two FP values, so no floating-point number enters the test.
    const physics::AABB inner = c->Body()->GetAABB(FP(7) / FP(10));
    static std::vector<AbstractMoveable*> grounds; // runs inside the step, which allocates nothing
    // Clearing keeps the capacity, so the list needs new memory only when there are more grounds
    // than it has held before. The list is shared by all calls, so they must not overlap.
    grounds.clear();
    MoveableManager::Instance()->GetAllGround(grounds);
    return std::ranges::any_of(grounds,
                               [&](const AbstractMoveable* ground)
                               {
                                   // A ground without a physics component or a body can't be
                                   // touched and is passed over.
                                   const PhysicsComponent* const floor = ground->GetPhysicsComponent();
                                   return floor && floor->Body() && inner.Overlaps(floor->Body()->GetAABB());
                               });
}

} // namespace brigade
