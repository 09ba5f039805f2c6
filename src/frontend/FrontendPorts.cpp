/*
 * Forwards calls that the battle and the framework make through their ports to the front end's
 * managers: scripts, texts, the loading indicator, settings, picking and Android broadcasts. Most
 * methods pass straight through. Only the broadcasts have state here, the ids of the listeners
 * added to the receiver's signal. The first listener creates the receiver, and clearing removes
 * the listeners together with their actions.
 */
#include "frontend/FrontendPorts.h"

#include "frontend/device/BroadcastReceiverManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "frontend/settings/SettingManager.h"
#include "frontend/ui/LuaUtils.h"
#include "frontend/ui/UIManager.h"
#include "platform/collision/ViewPhysics.h"

namespace brigade
{

FrontendPorts::FrontendPorts() = default;

// Without this, the signal, which is static, would keep the listeners after this object is gone.
// The qualified name calls this class's own version, with no virtual dispatch.
FrontendPorts::~FrontendPorts()
{
    if (!mBroadcastListeners.empty())
        FrontendPorts::ClearBroadcastReceivers();
}

void FrontendPorts::ListenToBroadcasts(const std::vector<std::string>& actions, Listener listener)
{
    // An empty list means that no receiver is in use, at the first call or after a clear, so one
    // is created. Later calls share it.
    if (mBroadcastListeners.empty())
        BroadcastReceiverManager::Init();
    mBroadcastListeners.push_back(BroadcastReceiverManager::OnAndroidEventReceived.AddListener(
        [listener = std::move(listener)](const auto& /*context*/, const auto& intent)
        {
            // The signal also fires for a null intent; listeners of this port are spared that.
            if (intent)
                listener(intent);
        }));
    for (const std::string& action : actions)
        BroadcastReceiverManager::AddIntentReceiver(action);
}

void FrontendPorts::ClearBroadcastReceivers()
{
    // The exchange empties the list before the loop, so the next ListenToBroadcasts creates a
    // receiver again.
    for (const int id : std::exchange(mBroadcastListeners, {}))
        BroadcastReceiverManager::OnAndroidEventReceived.RemoveListener(id);
    BroadcastReceiverManager::ClearReceivers();
}

void FrontendPorts::InitLuaBattle()
{
    LuaManager::Instance()->InitLuaBattle();
}

void FrontendPorts::ClearLuaBattle()
{
    LuaManager::Instance()->ClearLuaBattle();
}

int FrontendPorts::get_cur_round_finished_stage_count()
{
    return LuaManager::Instance()->get_cur_round_finished_stage_count();
}

std::string FrontendPorts::GetString(std::string_view key, bool logMissing)
{
    // The flag is inverted on the way: logMissing = true passes false.
    return LocalizationManager::GetString(key, !logMissing);
}

void FrontendPorts::OpenCmdLoading(float delay)
{
    LuaUtils::OpenCmdLoading(delay);
}

void FrontendPorts::CloseCmdLoading()
{
    LuaUtils::CloseCmdLoading();
}

int FrontendPorts::Setting(SettingItem item)
{
    // The cast keeps the number, so both enums must give a setting the same value.
    return SettingManager::GetSettingInt(static_cast<RES::SettingItemType>(item));
}

// Null when there is no UI camera as well as when the ray hits nothing within the distance.
SceneObject* FrontendPorts::HitFromUiCamera(Vector3 screenPosition, float distance)
{
    const Camera* const camera = UIManager::Instance()->NormalCanvasCamera();
    const auto hit = camera ? ViewPhysics::Raycast(camera->ScreenPointToRay(screenPosition), distance) : std::nullopt;
    return hit ? &hit->collider->Object() : nullptr;
}

} // namespace brigade
