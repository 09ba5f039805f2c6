#pragma once

#include "battle/types/Team.h"
#include "fixedpoint/EngineVectors.h"
#include "fixedpoint/FPVector.h"
#include "platform/input/SystemLanguage.h"
#include "platform/scene/Color.h"
#include "platform/scene/Plane.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class Animator;
class Button;
class Camera;
class Component;
class Dropdown;
class EngineObject;
class Graphic;
class Image;
class InputField;
class IPhysicsComponent;
class Label;
class Material;
class Renderer;
class SceneObject;
class ScrollRect;
class Sprite;
class Transform;
class Tween;
struct XQResult;

/// The scripts' service library. Where a required object or component is missing, a function does nothing and answers
/// null, false or zero. An EngineObject is a scene object or any of its components.
class LuaUtils
{
public:
    // Scene objects and pooling.

    /// An instance from the pool of a model; a layer's name goes to all of its objects.
    static SceneObject* CreateObj(const std::string& path, Transform* parent = nullptr, std::string_view layer = {},
                                  bool worldPositionStays = false);
    static SceneObject* CreateObj(int resId, Transform* parent = nullptr, std::string_view layer = {},
                                  bool worldPositionStays = false);

    /// Returns an object to its pool, or destroys one that has none.
    static void DestroyObj(SceneObject* obj);
    static void ClearChild(Transform* grid);
    static void ClearPoolChild(Transform* grid);
    static void HideChild(Transform* grid);
    static void SetActive(EngineObject* obj, bool state);
    static void SetCompEnable(Component* comp, bool enable);

    /// The component of that class, which is added when it is missing.
    static Component* AddComponent(Transform* t, std::string_view type);
    static void RemoveComponent(Transform* t, std::string_view type);
    static Component* GetComponentInChildren(EngineObject* target, std::string_view childrenName,
                                             std::string_view component);

    /// Also gives the whole subtree the parent's layer.
    static void SetParent(EngineObject* obj, Transform* parent, bool worldPositionStays);

    /// Also resets the local position, rotation and scale.
    static void SetParentAndTransform(Component* c, Transform* parent);
    static void SetLayerRecursively(EngineObject* target, std::string_view layer);
    static void SetLayerRecursively(EngineObject* t, int layer);
    static void PreloadResource(int resId);
    static std::string GetResPathById(int resId);

    // Transforms and layout. Angles are in degrees.

    /// Hides a subtree by moving it far away, so that it keeps its state, or with `state` false brings it back.
    static void Move(Transform* root, bool state);
    static void SetPosition(EngineObject* obj, float x, float y, float z);
    static void SetLocalPosition(EngineObject* obj, float x, float y, float z);
    static void SetLocalPosition(EngineObject* obj, Vector3 localPos);
    static void SetRotation(EngineObject* obj, float x, float y, float z);
    static void SetRotation(SceneObject* current, SceneObject* target);
    static void SetLocalRotation(Component* c, float x, float y, float z);
    static void SetRectRotation(Transform* t, float rot);
    static void SetLocalScale(Component* c, float x, float y, float z);

    /// Gives the target the world position and rotation, and the local scale, of the imitator.
    static void SetTargetTransform(Transform* target, Transform* imitator);
    static void SetAnchoredPosition(Component* c, Vector2 pos);

    /// A `z` of 0 leaves the depth as it is.
    static void SetAnchoredPosition(Component* c, float x, float y, float z);
    static void SetAnchoredPositionX(Component* img, float x);

    /// Puts anchors and pivot at the top right (1) or the top left (2).
    static void SetAnchoredPivot(Transform* t, int pivotType);

    /// Anchors the target where the main camera shows `parent` on the normal layer.
    static void SetAnchorPosInNomalCanvas(Transform* target, Transform* parent);
    static void SetRectSize(Transform* t, int height);
    static void SetRectSize(Transform* t, float x, float y);

    /// Nothing needs to be marked: every layout runs at the end of each frame.
    static void LayoutRebuild(Transform* /*t*/) {}

    /// Lays the element out at once.
    static void SetContentSizeFilterSize(Transform* t);

    /// An alpha of 1 removes the canvas group.
    static void SetCanvasGroupAlpha(Transform* t, float alpha);

    /// Scrolls until the item's centre is at that of the view point, as far as the list allows.
    static void CenterOnItem(ScrollRect* scrollRect, Transform* viewPoint, Transform* itemTrans, float durationTime);

    // Texts. With `isKey` a text is looked up in the current language.

    static void SetText(Component* comp, const std::string& str, bool isKey);
    static void Set3dText(Label* text, const std::string& str, bool isKey);

    /// Replaces each "XXX" in the text of a key, or without a key in the label's own. That own text comes back when the
    /// label is shown again; all other texts stay.
    static void ReplaceText(Label* text, std::string_view textKey, const std::string& targetStr, bool key);
    static void AppendText(Label* text, std::string_view textKey, std::string_view suffix);
    static void SetTextSize(Component* comp, int size);
    static std::string GetStringForKey(std::string_view key);

    /// Fills the placeholders {0}, {1} ...; throws std::invalid_argument for one that is malformed or has no value.
    static std::optional<std::string> GetStringFormatByTable(const std::optional<std::string>& format,
                                                             const std::vector<std::string>& values);

    /// Display width: kana, ideographs, hangul and all above U+FFFF count two.
    static int CheckStringLength(std::string_view s);

    /// Display width: all from U+2E80 to U+FFEF, and above U+FFFF, count two. The three below go by it.
    static int GetStringPlaceholder(std::string_view text);

    /// Wraps a chat bubble's text to two lines, and cuts the rest off with "...".
    static std::string GetChatLineBreakString(std::string_view text, int count);
    static void LimitInputField(InputField* f, int limitNum);
    static void LimitRichInputField(InputField* f, int limitNum) { LimitInputField(f, limitNum); }

    /// Lists the servers of this package version as "id=name=url".
    static void SetServerListDropdownOptions(Dropdown* comp);

    // Images, colours and materials.

    /// What `image.sprite = picture` does in scripts: a download that is still on its way will not replace the picture.
    static void SetSprite(Image& img, std::shared_ptr<Sprite> sprite);
    static void SetSpriteAtlasInfo(Image* img, int id);

    /// A picture among the packaged resources, named without its extension.
    static void SetSpriteResource(Image* img, const std::string& path);
    static std::optional<std::vector<std::shared_ptr<Sprite>>> GetSprites(int id);

    /// Shows a PNG or JPEG file; anything else leaves the image as it is.
    static void SetImageBytes(Image* img, std::string_view bytes);
    static void SetImageFromUrl(Image* img, std::string url);

    /// Greys out the image of the component's object.
    static void SetImageGray(Component* image, bool isGray);
    static void SetButtonInteractable(Button* btn, bool isEnable);
    static void SetColor(Graphic* g, std::string_view color);

    /// Reads "RRGGBB" or "RRGGBBAA"; throws std::invalid_argument for anything else.
    static Color HexToColor(std::string_view hex);
    static void ChangeShader(Component* comp, int shaderId);
    static void ChangeMaterial(Component* comp, int materialId);
    static std::shared_ptr<Material> LoadMaterial(int materialId);

    /// Has the material freed once nobody holds it.
    static void UnloadMaterial(const std::shared_ptr<Material>& m);

    /// With `isClone` these change the renderer's own copy of its material, else the shared one.
    static void SetMeshRenderQueue(Renderer* r, int queue, bool isClone);
    static void SetRenderMatColor(Renderer* r, float red, float green, float blue, float alpha, std::string_view name,
                                  bool isClone);

    /// Adds the sorting order of the root's canvas to that of the particles and meshes, or with `reset` takes it off.
    static void SetParticleOrder(SceneObject* go, SceneObject* root, bool reset);

    /// Gives a model the textures of a hero skin.
    static void SetDisplay(Transform* trans, int displayId);

    // Input. Positions are screen points.

    static SceneObject* Raycast(Camera* cam, Vector3 position);
    static Vector3 RaycastReturnPoint(Camera* cam, Vector3 position);
    static Vector3 PlaneRaycast(const Plane& plane, Vector3 pos);

    /// Whether the mouse, or that finger, is not on the UI. While input is blocked, nothing is on the scene.
    static bool IsScenePointer();
    static bool IsMobilePointer(int id);

    /// Whether a press began outside the UI in this frame.
    static bool CheckClickScene();
    static void SetDragThreshold(int threshold);
    static void ResetDragThreshold();
    static float GetDpi();

    // Waiting for the server, and game states.

    /// Blocks input at once, and shows the spinner after so many real seconds.
    static void OpenCmdLoading(float time);
    static void CloseCmdLoading();
    static bool IsGameStateLogin();
    static bool IsGameStateMain();
    static bool IsGameStatePlay();
    static bool IsGameStateRestaurant();
    static bool IsGameStateLoading();
    static bool GetFirstGameMain();

    /// Silences everything and returns to the lobby.
    static void LeaveRoom();

    // Animation, audio and timing.

    /// Seconds at the speed of the current state; negative when there is no such clip.
    static float GetAnimatorClipLength(Animator* ani, std::string_view name);

    /// Calls after that time; without one at once, and answers null.
    static std::shared_ptr<Tween> SetAnimatorCallBack(Animator* ani, const std::string& name, std::function<void()> cb);
    static void SetAnimatorLayerWeight(Animator* ani, int layer, int weight);

    /// Switches the voice and the looping sound of a chef's model.
    static void SetPlayerAudio(Transform* trans, bool enable);

    /// Queued actions run one in each frame once they are started.
    static void AddFrameAction(std::function<void()> cb);
    static void StartFrameActions();

    /// Whether the local hour, counted from 1 to 24, lies between the two.
    static bool IsTimeToOpenActivity(int time1, int time2);

    /// The years ("y"), months ("M") or days ("d") between a local date and now, or the "h", "m" or "s" that remain.
    /// Throws for a text that is no date.
    static int GetTimeDifference(std::string_view str, std::string_view flag);

    /// Unpacks values of two bits each, the lowest first.
    static std::vector<int> GetActivityStatusByBitMap(int bit, int count);
    static void SetMainCameraActive(bool enableActive);

    // Device and SDK.

    static void CopyToClipboard(const std::string& str);

    /// Shares the picture and caption of a row of the share table.
    static void SharePhoto(int type, int id, std::function<void(const XQResult&)> cb);

    /// Title and content are keys; the time is a delay in seconds.
    static void AddLocalNotification(std::string_view title, std::string_view content, int time);
    static SystemLanguage GetSystemLanguage() { return DeviceLanguage(); }
    static std::optional<std::string> GetKpiAttrsCountry();

    // The battle.

    static IPhysicsComponent* GetPhysicsComponent(int guid);
    static void RemovePhysicsComponent(IPhysicsComponent* c);
    static void RunDropImitate(IPhysicsComponent* c, bool canStop);
    static void EndDropImitate(IPhysicsComponent* c);

    /// Whether the inner seven tenths of its bounding box lie over any ground.
    static bool IsContactGround(IPhysicsComponent* c);
    static float FixToFloat(FP fix) { return fix.AsFloat(); }
    static Vector3 FPVectorToEngine(FPVector vec) { return {FixToFloat(vec.X), FixToFloat(vec.Y), FixToFloat(vec.Z)}; }
    static int GetTeamIndex(Team team) { return static_cast<int>(team); }
    static int EnumToInt(std::optional<int> em) { return em.value_or(0); }
};

} // namespace brigade
