#pragma once

#include "frontend/paths/AStarUtils.h"
#include "frontend/restaurant/GridUnlockBindPos.h"
#include "platform/script/ScriptSlot.h"
#include "platform/script/ScriptTable.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace brigade
{

class Camera;
class Tween;

/// Starts the restaurant's script module, forwards the frames to it, and gives it what it needs of the engine.
class RestaurantManager : public Component
{
public:
    std::vector<Handle<Transform>> RootTrans; ///< for the scripts, like the next
    Vector3 CameraDefaultPos;

    /// That of the loaded restaurant; null without one.
    static RestaurantManager* Instance() { return sInstance.Get(); }

    /// Makes the module's object and calls its "initialize".
    void Init();

    /// Calls the module's "on_destroy", and nothing after it. The component stays until its scene ends.
    void Destroy();

    /// Shows an area's effect after the first time, and calls after the second; both count from now.
    static std::shared_ptr<Tween> DelayActiveTarget(GridUnlockBindPos* bindPos, float firstTime, float secondTime,
                                                    std::function<void(GridUnlockBindPos*)> finishCall);

    /// Without names, switches all children. With them, activates those whose name occurs in the text, or deactivates
    /// those whose name does not.
    static void ControlSceneObjectSubNode(Transform* parent, bool active, std::string_view names);

    /// Gives the target a shared material, which takes the texture of another renderer. A ghost has no shadows.
    static void SetFurnitureMatInfo(Renderer* target, std::shared_ptr<Material> newMaterial, Renderer* copyRender,
                                    bool isGhost);

    /// Stretches a grid's renderer, and tiles its texture as often.
    static void SetGridRendererScale(Renderer* target, float xx, float zz);

    /// Where the main camera's line through a screen point meets the plane x = 0 (type 1), z = 0 (2) or y = 0.
    static Vector3 GetPlanePoint(int type, float xx, float yy);

    /// What the pointer is over on two layers, as a camera sees it: by default the main one.
    static SceneObject* Raycast(Camera* camera, float maxDistance, std::string_view layer1, std::string_view layer);

    static int GenerateGridUID(int gridX, int gridY) { return AStarUtils::GetNodeKey(gridX, gridY); }

    /// A floor of closed cells with eight neighbours.
    static std::shared_ptr<AStarUtils> GenerateAStarUtil(int sizeX, int sizeY)
    {
        return std::make_shared<AStarUtils>(sizeX, sizeY, false);
    }

protected:
    void Describe(Fields& fields) override;
    void Awake() override { sInstance = this; }
    void Start() override { Init(); }
    void Update() override;
    void LateUpdate() override { mOnLateUpdate(mModule); }

private:
    static inline Handle<RestaurantManager> sInstance;

    ScriptTable mModule;
    ScriptSlot<void(ScriptTable, float)> mOnUpdate;
    ScriptSlot<void(ScriptTable)> mOnLateUpdate, mOnDestroy;
};

} // namespace brigade
