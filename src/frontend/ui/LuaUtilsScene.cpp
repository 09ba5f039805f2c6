/*
 * Creates, places, hides and scrolls scene objects for callers that may hold an object or one of
 * its components. NodeOf and RectOf turn either into a transform, and a target without a fitting
 * one is skipped. Move shifts a subtree far to the side and notes its place in sMoveCache under
 * its instance id; the call that shows it again restores it from there. CreateObj takes objects
 * from InstancePoolManager, and DestroyObj and ClearPoolChild return them, whereas ClearChild
 * destroys.
 */
#include "core/Debugger.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/ResManager.h"
#include "frontend/ui/LuaUtils.h"
#include "frontend/ui/UIManager.h"
#include "platform/animation/Tween.h"
#include "platform/scene/Layers.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/LoopScrollRect.h"
#include "platform/ui/layout/LayoutController.h"

#include <algorithm>
#include <map>

namespace brigade
{

namespace
{

/// Where Move parks what it hides.
constexpr Vector2 OutOffset{50000, 0};

/// A subtree that Move has hidden, with its place then and before.
struct MovedAway
{
    // Tests false once the subtree is destroyed, so that MoveAway can drop the entry.
    Handle<Transform> root;
    // Both places come from PlaceOf, just before and just after the shift, so they can be compared
    // with a later PlaceOf.
    Vector3 before;
    Vector3 parked;
};

/// By the root's instance id.
std::map<int, MovedAway> sMoveCache;

// A dynamic_cast of null gives null, so null input and objects of other kinds both end in null and
// callers need to test only the result.
Transform* NodeOf(EngineObject* obj)
{
    if (const auto* const object = dynamic_cast<SceneObject*>(obj))
        return &object->GetTransform();
    const auto* const component = dynamic_cast<Component*>(obj);
    return component ? &component->GetTransform() : nullptr;
}

// Null also for a node with a plain Transform, which is how the functions here tell UI elements
// from other nodes.
RectTransform* RectOf(EngineObject* obj)
{
    return dynamic_cast<RectTransform*>(NodeOf(obj));
}

CanvasGroup& RequireCanvasGroup(SceneObject& object)
{
    CanvasGroup* const group = object.GetComponent<CanvasGroup>();
    return group ? *group : object.AddComponent<CanvasGroup>();
}

/// Last first. The action may take children away.
template <class Action>
void ForEachChild(const Transform* grid, Action action)
{
    // Counting down keeps the indices of the remaining children valid when the action removes the
    // current one. A null grid starts at -1 and runs no round.
    for (int i = grid ? grid->ChildCount() - 1 : -1; i >= 0; --i)
        if (const Transform* const child = grid->GetChild(i))
            action(child->Object());
}

/// Where it is in its parent; of a UI element, only how far to the side.
Vector3 PlaceOf(Transform& root)
{
    // The height of an element is left out, so a vertical move while hidden does not affect the
    // comparison in FindMovedAway.
    const RectTransform* const rect = RectOf(&root);
    return rect ? Vector3{rect->anchoredPosition.x, 0, 0} : root.LocalPosition();
}

/// Null unless the subtree still is away: its pool may have put it back. A script may have moved it a little.
const MovedAway* FindMovedAway(Transform& root)
{
    const auto entry = sMoveCache.find(root.InstanceId());
    if (entry == sMoveCache.end())
        return nullptr;
    const Vector3 place = PlaceOf(root);
    const MovedAway& moved = entry->second;
    // The nearer place decides. An element hidden at x = 100 is parked at 50100. Found at 50110,
    // it is 10 from the parked place and 50010 from the old one, so it is still away; found at
    // 120, it counts as back.
    return Length(place - moved.parked) < Length(place - moved.before) ? &moved : nullptr;
}

void MoveAway(Transform& root)
{
    // A subtree destroyed while hidden never gets to MoveBack, so its entry is dropped here.
    std::erase_if(sMoveCache, [](const auto& entry) { return !entry.second.root; });
    // A second hide would forget the real place.
    if (FindMovedAway(root))
        return;
    // Has to be read before the shift, as it is the place MoveBack returns an element to.
    const Vector3 before = PlaceOf(root);
    if (RectTransform* const rect = RectOf(&root))
        rect->anchoredPosition.x += OutOffset.x;
    else
        root.SetPosition(root.Position() + Vector3{OutOffset.x, 0, 0});
    // The parked place is read back and not calculated: the shift of a plain transform is in world
    // units, and its parent's scale or rotation can make the local change differ. The assignment
    // also replaces a stale entry, left when something else put the subtree back.
    sMoveCache[root.InstanceId()] = {root, before, PlaceOf(root)};
}

// A small move made while hidden is kept: an element hidden at 100, parked at 50100 and now at
// 50110 returns to 100 + 10 = 110. A subtree that is not away stays where it is.
void MoveBack(Transform& root)
{
    const MovedAway* const moved = FindMovedAway(root);
    if (!moved)
        return;
    // The way back alone would lose fractions of an element's place.
    if (RectTransform* const rect = RectOf(&root))
        rect->anchoredPosition.x = moved->before.x + (rect->anchoredPosition.x - moved->parked.x);
    else
        root.SetPosition(root.Position() - Vector3{OutOffset.x, 0, 0});
    // Comes last because moved points into the entry being erased.
    sMoveCache.erase(root.InstanceId());
}

/// The centre of a rectangle in the space of another transform.
Vector2 CentreIn(const Transform& space, const RectTransform& rect)
{
    // The local position is that of the pivot, so the way from pivot to centre is added. A pivot
    // of (0, 1) and a size of 200 by 100 give (100, -50).
    const Vector2 offset = Scale(Vector2{0.5f, 0.5f} - rect.pivot, rect.Size());
    const Vector3 local = rect.LocalPosition() + Vector3{offset.x, offset.y, 0};
    // The point goes to world space through the parent and from there into the target space.
    // Without a parent the local point already is a world point.
    const Vector3 centre = space.InverseTransformPoint(rect.Parent() ? rect.Parent()->TransformPoint(local) : local);
    return {centre.x, centre.y};
}

} // namespace

// Returns null, after logging the path, when the pool has nothing to give. An empty layer name
// leaves the layers as they are.
SceneObject* LuaUtils::CreateObj(const std::string& path, Transform* parent, std::string_view layer,
                                 bool worldPositionStays)
{
    // When the world position is to stay, the object is fetched without a parent and attached
    // afterwards, since SetParent can keep only a place the object already has.
    SceneObject* const object = InstancePoolManager::Instance()->Get(path, worldPositionStays ? nullptr : parent);
    if (!object)
    {
        Debugger::LogError("Error Path: " + path);
        return nullptr;
    }
    if (worldPositionStays)
        object->GetTransform().SetParent(parent, true);
    SetLayerRecursively(object, layer);
    return object;
}

SceneObject* LuaUtils::CreateObj(int resId, Transform* parent, std::string_view layer, bool worldPositionStays)
{
    if (const std::string path = ResManager::GetResourcePath(resId); !path.empty())
        return CreateObj(path, parent, layer, worldPositionStays);
    Debugger::LogError("not found PB_Res data, res_id = {0}", resId);
    return nullptr;
}

// The object goes to the pool and is not destroyed here, so a pointer kept after this call may
// come to refer to an object in use elsewhere.
void LuaUtils::DestroyObj(SceneObject* obj)
{
    InstancePoolManager::Instance()->Put(obj);
}

// Meant for children that are not pooled; those made by CreateObj go back through ClearPoolChild.
void LuaUtils::ClearChild(Transform* grid)
{
    ForEachChild(grid, [](SceneObject& child) { ResManager::Destroy(Handle<SceneObject>(child)); });
}

void LuaUtils::ClearPoolChild(Transform* grid)
{
    ForEachChild(grid, [](SceneObject& child) { DestroyObj(&child); });
}

void LuaUtils::HideChild(Transform* grid)
{
    ForEachChild(grid, [](SceneObject& child) { child.SetActive(false); });
}

void LuaUtils::SetActive(EngineObject* obj, bool state)
{
    if (const Transform* const node = NodeOf(obj))
        node->Object().SetActive(state);
}

void LuaUtils::SetCompEnable(Component* comp, bool enable)
{
    if (comp)
        comp->SetEnabled(enable);
}

// An existing component of the type is returned in place of a second one, so the call can be
// repeated.
Component* LuaUtils::AddComponent(Transform* t, std::string_view type)
{
    if (!t)
        return nullptr;
    Component* const existing = t->Object().GetComponent(type);
    return existing ? existing : t->Object().AddComponent(type);
}

void LuaUtils::RemoveComponent(Transform* t, std::string_view type)
{
    if (Component* const component = t ? t->Object().GetComponent(type) : nullptr)
        component->Destroy();
}

// Null when the target has no transform, when no such child is found or when the child lacks the
// component; the caller can't tell which.
Component* LuaUtils::GetComponentInChildren(EngineObject* target, std::string_view childrenName,
                                            std::string_view component)
{
    const Transform* const node = NodeOf(target);
    const Transform* const child = node ? node->Find(childrenName) : nullptr;
    return child ? child->Object().GetComponent(component) : nullptr;
}

// The whole subtree also takes over the layer of its new parent. A null parent changes nothing,
// while SetParentAndTransform passes it on.
void LuaUtils::SetParent(EngineObject* obj, Transform* parent, bool worldPositionStays)
{
    Transform* const node = NodeOf(obj);
    if (!node || !parent)
        return;
    node->SetParent(parent, worldPositionStays);
    SetLayerRecursively(node, parent->Object().Layer());
}

void LuaUtils::SetParentAndTransform(Component* c, Transform* parent)
{
    Transform* const node = NodeOf(c);
    if (!node)
        return;
    // The parent is set first because the local values that follow are relative to it.
    node->SetParent(parent, false);
    node->SetLocalPosition({});
    node->SetLocalScale({1, 1, 1});
    node->SetLocalRotation({});
}

void LuaUtils::SetLayerRecursively(EngineObject* target, std::string_view layer)
{
    if (!layer.empty())
        SetLayerRecursively(target, Layers::NameToLayer(layer));
}

void LuaUtils::SetLayerRecursively(EngineObject* t, int layer)
{
    const Transform* const node = NodeOf(t);
    if (!node)
        return;
    // Checked before the loop, so a bad number is logged once and leaves the whole subtree
    // untouched.
    if (layer < 0 || layer > 31)
        return Debugger::LogError("There is no such layer for {0}", node->Object().Name());
    for (const Transform* const each : node->Object().GetComponentsInChildren<Transform>(true))
        each->Object().SetLayer(layer);
}

// An id without a path is passed over without a log entry, unlike in CreateObj.
void LuaUtils::PreloadResource(int resId)
{
    if (const std::string path = ResManager::GetResourcePath(resId); !path.empty())
        ResManager::Load<Asset>(path, ResLoaderType::Add);
}

std::string LuaUtils::GetResPathById(int resId)
{
    return ResManager::GetResourcePath(resId);
}

// True hides and false shows. The lists and the alpha are set on each call, even if the subtree
// did not have to move, so showing enables every LoopScrollRect found below and makes the alpha 1,
// whatever they were before.
void LuaUtils::Move(Transform* root, bool state)
{
    if (!root)
        return;
    if (state)
        MoveAway(*root);
    else
        MoveBack(*root);
    for (LoopScrollRect* const list : root->Object().GetComponentsInChildren<LoopScrollRect>(true))
        list->SetEnabled(!state);
    RequireCanvasGroup(root->Object()).alpha = state ? 0 : 1;
}

void LuaUtils::SetPosition(EngineObject* obj, float x, float y, float z)
{
    if (Transform* const node = NodeOf(obj))
        node->SetPosition({x, y, z});
}

void LuaUtils::SetLocalPosition(EngineObject* obj, float x, float y, float z)
{
    SetLocalPosition(obj, {x, y, z});
}

void LuaUtils::SetLocalPosition(EngineObject* obj, Vector3 localPos)
{
    if (Transform* const node = NodeOf(obj))
        node->SetLocalPosition(localPos);
}

void LuaUtils::SetRotation(EngineObject* obj, float x, float y, float z)
{
    if (Transform* const node = NodeOf(obj))
        node->SetEulerAngles({x, y, z});
}

void LuaUtils::SetRotation(SceneObject* current, SceneObject* target)
{
    if (current && target)
        current->GetTransform().SetRotation(target->GetTransform().Rotation());
}

void LuaUtils::SetLocalRotation(Component* c, float x, float y, float z)
{
    if (Transform* const node = NodeOf(c))
        node->SetLocalEulerAngles({x, y, z});
}

// Does nothing for a plain Transform, because RectOf then passes null on. The rotation is in world
// space, with x and y set to 0.
void LuaUtils::SetRectRotation(Transform* t, float rot)
{
    SetRotation(RectOf(t), 0, 0, rot);
}

void LuaUtils::SetLocalScale(Component* c, float x, float y, float z)
{
    if (Transform* const node = NodeOf(c))
        node->SetLocalScale({x, y, z});
}

// Position and rotation are matched in world space but the scale only locally, so under
// differently scaled parents the two can still differ in size.
void LuaUtils::SetTargetTransform(Transform* target, Transform* imitator)
{
    if (!target || !imitator)
        return;
    target->SetPosition(imitator->Position());
    target->SetRotation(imitator->Rotation());
    target->SetLocalScale(imitator->LocalScale());
}

void LuaUtils::SetAnchoredPosition(Component* c, Vector2 pos)
{
    if (RectTransform* const rect = RectOf(c))
        rect->anchoredPosition = pos;
}

void LuaUtils::SetAnchoredPosition(Component* c, float x, float y, float z)
{
    // A z of 0 means that the depth stays as it is. Any other z also sets the local x and y to 0,
    // so the anchored position has to be written after it.
    if (RectTransform* const rect = RectOf(c); rect && z != 0)
        rect->SetLocalPosition({0, 0, z});
    SetAnchoredPosition(c, {x, y});
}

void LuaUtils::SetAnchoredPositionX(Component* img, float x)
{
    if (RectTransform* const rect = RectOf(img))
        rect->anchoredPosition.x = x;
}

// Type 1 puts both anchors and the pivot at (1, 1), the top right corner, and type 2 at (0, 1),
// the top left; other types change nothing.
void LuaUtils::SetAnchoredPivot(Transform* t, int pivotType)
{
    if (RectTransform* const rect = RectOf(t); rect && (pivotType == 1 || pivotType == 2))
        rect->anchorMin = rect->anchorMax = rect->pivot = {pivotType == 1 ? 1.0f : 0.0f, 1};
}

// Puts the target where the main camera sees the other transform: from world to screen, then into
// the frame of the normal canvas. The target itself is not tested here because SetAnchoredPosition
// skips null.
void LuaUtils::SetAnchorPosInNomalCanvas(Transform* target, Transform* parent)
{
    const Camera* const camera = Camera::Main();
    const Transform* const layer = UIManager::Instance()->NormalCanvas();
    if (!parent || !camera || !layer)
        return;
    const Vector3 point = camera->WorldToScreenPoint(parent->Position());
    SetAnchoredPosition(target, Canvas::FrameOf(*layer).ToLocal({point.x, point.y}));
}

void LuaUtils::SetRectSize(Transform* t, int height)
{
    if (RectTransform* const rect = RectOf(t))
        rect->sizeDelta.y = static_cast<float>(height);
}

void LuaUtils::SetRectSize(Transform* t, float x, float y)
{
    if (RectTransform* const rect = RectOf(t))
        rect->sizeDelta = {x, y};
}

void LuaUtils::SetContentSizeFilterSize(Transform* t)
{
    if (t)
        LayoutController::Rebuild(t);
}

// From 1 upwards the group is removed and not set to 1, so an opaque subtree carries none. This
// also takes away a group that Move has added.
void LuaUtils::SetCanvasGroupAlpha(Transform* t, float alpha)
{
    if (!t)
        return;
    if (alpha < 1)
        RequireCanvasGroup(t->Object()).alpha = alpha;
    else if (CanvasGroup* const group = t->GetComponent<CanvasGroup>())
        group->Destroy();
}

// Scrolls until the item's centre lies on that of viewPoint, or as near as the ends of the content
// allow. The content's parent serves as the viewport.
void LuaUtils::CenterOnItem(ScrollRect* scrollRect, Transform* viewPoint, Transform* itemTrans, float durationTime)
{
    const RectTransform* const view = RectOf(viewPoint);
    const RectTransform* const item = RectOf(itemTrans);
    const RectTransform* const viewport =
        scrollRect && scrollRect->Content() ? RectOf(scrollRect->Content()->Parent()) : nullptr;
    if (!viewport || !view || !item)
        return;

    // Both centres are taken in the space of the scroll rect, so their difference is the way the
    // item still has to go.
    const Vector2 distance = CentreIn(scrollRect->GetTransform(), *view) - CentreIn(scrollRect->GetTransform(), *item);
    const Vector2 range = scrollRect->Content()->Size() - viewport->Size();
    Vector2 target = scrollRect->NormalizedPosition();
    // Content 1000 high in a viewport of 400 has a range of 600. An item 150 below the mark lowers
    // the position by 150 / 600 = 0.25, say from 0.8 to 0.55. An axis whose content fits has no
    // range to divide by and keeps its position.
    for (const int axis : {0, 1})
        if (Along(axis, range) > 0)
            Along(axis, target) =
                std::clamp(Along(axis, target) - Along(axis, distance) / Along(axis, range), 0.0f, 1.0f);
    Tween::To(*scrollRect, durationTime, target, &ScrollRect::NormalizedPosition, &ScrollRect::SetNormalizedPosition);
}

} // namespace brigade
