/*
 * Ties a scene component to a script module: Init loads the module and keeps its frame functions,
 * the frame calls pass through them, and Destroy lets go of them. The other functions are static
 * helpers that keep nothing between calls and work on their arguments, the main camera and the
 * pointer.
 */
#include "frontend/restaurant/RestaurantManager.h"

#include "framework/io/GFUtils.h"
#include "frontend/lua/LuaManager.h"
#include "platform/animation/Tween.h"
#include "platform/collision/ViewPhysics.h"
#include "platform/input/Input.h"
#include "platform/render/Camera.h"

#include <utility>

namespace brigade
{

void RestaurantManager::Describe(Fields& fields)
{
    fields("RootTrans", RootTrans);
    fields("CameraDefaultPos", CameraDefaultPos);
}

void RestaurantManager::Init()
{
    mModule = LuaManager::Instance()->LuaDoFile("Lua.manager.restaurant", "restaurant_manager");
    mOnUpdate = mModule.Get<ScriptFunction>("on_update");
    mOnLateUpdate = mModule.Get<ScriptFunction>("on_lateupdate");
    mOnDestroy = mModule.Get<ScriptFunction>("on_destroy");
    // Kept in a local because it runs once per Init; by then the three slots are filled.
    const ScriptSlot<void(ScriptTable, RestaurantManager*)> initialize = mModule.Get<ScriptFunction>("initialize");
    initialize(mModule, this);
}

void RestaurantManager::Update()
{
    mOnUpdate(mModule, Clock::DeltaTime());
}

void RestaurantManager::Destroy()
{
    // The frame slots are emptied first, because the component goes on getting frames after this.
    // The exchange empties mOnDestroy before its function runs, so a second Destroy, even one from
    // within "on_destroy", does not call it again.
    mOnUpdate = {};
    mOnLateUpdate = {};
    std::exchange(mOnDestroy, {})(mModule);
}

std::shared_ptr<Tween> RestaurantManager::DelayActiveTarget(GridUnlockBindPos* bindPos, float firstTime,
                                                            float secondTime,
                                                            std::function<void(GridUnlockBindPos*)> finishCall)
{
    // The callbacks run later, when the area may be gone, so they hold a handle and test it
    // instead of keeping the raw pointer.
    const Handle<GridUnlockBindPos> area = bindPos;
    auto sequence = Tween::Sequence();
    sequence->InsertCallback(firstTime,
                             [area]
                             {
                                 if (area && area->Effect)
                                     area->Effect->Object().SetActive(true);
                             });
    // Does not depend on the first callback: finishCall runs even without an area or effect, and
    // so must accept null.
    sequence->InsertCallback(secondTime,
                             [area, finishCall = std::move(finishCall)]
                             {
                                 if (finishCall)
                                     finishCall(area.Get());
                             });
    return sequence;
}

void RestaurantManager::ControlSceneObjectSubNode(Transform* parent, bool active, std::string_view names)
{
    for (int i = 0; parent && i < parent->ChildCount(); ++i)
    {
        SceneObject& child = parent->GetChild(i)->Object();
        // The child's name is looked up in the text, not the reverse: in "Door,Window" the
        // children "Door" and "Window" are named, and so is one called "Win".
        const bool isNamed = names.find(child.Name()) != names.npos;
        if (names.empty() || isNamed == active)
            child.SetActive(active);
    }
}

void RestaurantManager::SetFurnitureMatInfo(Renderer* target, std::shared_ptr<Material> newMaterial,
                                            Renderer* copyRender, bool isGhost)
{
    if (!target)
        return;
    // Passing false leaves the shadows as they are; it does not turn them back on.
    if (isGhost)
        target->castShadows = target->receiveShadows = false;
    target->SetSharedMaterial(newMaterial);
    // The texture is written into newMaterial itself, so other renderers that share it show it
    // too.
    if (newMaterial && copyRender && copyRender->SharedMaterial())
        newMaterial->SetMainTexture(copyRender->SharedMaterial()->MainTexture());
}

void RestaurantManager::SetGridRendererScale(Renderer* target, float xx, float zz)
{
    if (!target)
        return;
    target->GetTransform().SetLocalScale({xx, 1, zz});
    // With 3 and 2 the texture repeats three times along x and twice along z, so one tile keeps
    // its size on the stretched grid.
    if (const auto material = target->SharedMaterial())
        material->SetTextureScale("_MainTex", {xx, zz});
}

Vector3 RestaurantManager::GetPlanePoint(int type, float xx, float yy)
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return {};
    const Vector3 eye = camera->GetTransform().Position();
    const Vector3 direction = Normalized(camera->ScreenToWorldPoint({xx, yy, camera->nearClipPlane}) - eye);
    const auto axis = type == 2 ? &Vector3::z : type == 1 ? &Vector3::x : &Vector3::y;
    // Goes along the line until the chosen coordinate is 0: with the eye at y = 10 and a direction
    // of y = -0.5 the quotient is -20, and 10 + 20 * -0.5 = 0.
    return eye - direction * (eye.*axis / direction.*axis);
}

SceneObject* RestaurantManager::Raycast(Camera* camera, float maxDistance, std::string_view layer1,
                                        std::string_view layer)
{
    if (!camera)
        camera = Camera::Main();
    if (!camera)
        return nullptr;
    const Vector2 pointer = Input::MousePosition();
    const LayerMask layers = Layers::MaskOf(Layers::NameToLayer(layer1)) | Layers::MaskOf(Layers::NameToLayer(layer));
    const auto hit = ViewPhysics::Raycast(camera->ScreenPointToRay({pointer.x, pointer.y, 0}), maxDistance, layers);
    return hit ? &hit->collider->Object() : nullptr;
}

} // namespace brigade
