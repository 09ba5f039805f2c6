/*
 * Makes the scene, its value types and assets usable from scripts. The script types repeat the C++
 * inheritance: SceneObject and Component stand on EngineObject, Transform on Component,
 * RectTransform on Transform, and TextAsset on Asset, each bound after its base. BindPlatform
 * starts with the scene, goes on to the plain values and ends with the assets. Scripts name a
 * component's class as text when they add or look up one.
 */
#include "bindings/Bindings.h"
#include "platform/assets/Asset.h"
#include "platform/scene/Color.h"
#include "platform/scene/ContactHandler.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Plane.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/SceneManager.h"
#include "platform/script/ScriptType.h"
#include "platform/ui/PointerHandler.h"

namespace brigade
{
namespace
{

/// The first component of a class on each object of a tree, from the top down.
std::vector<Component*> GetComponentsInChildren(const SceneObject& top, std::string_view type, bool includeInactive)
{
    std::vector<Component*> found;
    // Objects are visited through their Transforms, and GetComponent gives at most one match, so
    // an object with two components of the class adds one entry. includeInactive acts on this
    // walk; the components found are not tested for being enabled.
    for (const Transform* const node : top.GetComponentsInChildren<Transform>(includeInactive))
        if (Component* const component = node->Object().GetComponent(type))
            found.push_back(component);
    return found;
}

Component* GetComponentInChildren(const SceneObject& top, std::string_view type, bool includeInactive)
{
    // Takes the first entry of the full list, so the answer agrees with GetComponentsInChildren
    // but costs the same walk of the tree. Without a match the result is null.
    const auto found = GetComponentsInChildren(top, type, includeInactive);
    return found.empty() ? nullptr : found.front();
}

void BindScene(ScriptMachine& scripts)
{
    // IsNull takes the handle and not the object, so it can be asked, and answer true, when there
    // is no object behind the handle.
    ScriptType<EngineObject>(scripts, "EngineObject")
        .Methods<&EngineObject::InstanceId>()
        .Method<[](const Handle<EngineObject>& object) { return !object; }>("IsNull");

    // SceneObject::Create returns a reference, so the lambda passes on its address and scripts get
    // a pointer, as they do from Find.
    ScriptType<SceneObject, EngineObject>(scripts, "SceneObject")
        .Function<[](std::string name, Transform* parent) { return &SceneObject::Create(std::move(name), parent); }>(
            "Create")
        .Function<Pick<SceneObject*(std::string_view)>(&SceneManager::Find)>("Find")
        .Property<&SceneObject::Name, &SceneObject::SetName>("name")
        .Property<&SceneObject::Layer, &SceneObject::SetLayer>("layer")
        .Property<&SceneObject::ActiveSelf>("activeSelf")
        .Property<&SceneObject::ActiveInHierarchy>("activeInHierarchy")
        .Property<&SceneObject::GetTransform>("transform")
        .Methods<&SceneObject::SetActive, &SceneObject::Destroy, &SceneObject::KeepAcrossScenes>()
        .Method<[](SceneObject& object, std::string_view type) { return object.AddComponent(type); }>("AddComponent")
        .Method<[](SceneObject& object, std::string_view type) { return object.GetComponent(type); }>("GetComponent")
        .Methods<&GetComponentsInChildren, &GetComponentInChildren>();
    ScriptType<Layers>(scripts, "Layers").Functions<&Layers::NameToLayer>();

    // GetComponent on a component asks the object it belongs to, so a script can go from one
    // component to its neighbours without reading sceneObject first.
    ScriptType<Component, EngineObject>(scripts, "Component")
        .Property<&Component::Object>("sceneObject")
        .Property<&Component::GetTransform>("transform")
        .Property<&Component::Enabled, &Component::SetEnabled>("enabled")
        .Methods<&Component::Destroy>()
        .Method<[](const Component& component, std::string_view type)
                { return component.Object().GetComponent(type); }>("GetComponent");

    // parent, childCount, lossyScale and forward have no setter here; a script changes the parent
    // through the SetParent method.
    ScriptType<Transform, Component>(scripts, "Transform")
        .Property<&Transform::Parent>("parent")
        .Property<&Transform::ChildCount>("childCount")
        .Property<&Transform::LocalPosition, &Transform::SetLocalPosition>("localPosition")
        .Property<&Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles>("localEulerAngles")
        .Property<&Transform::LocalRotation, &Transform::SetLocalRotation>("localRotation")
        .Property<&Transform::LocalScale, &Transform::SetLocalScale>("localScale")
        .Property<&Transform::Position, &Transform::SetPosition>("position")
        .Property<&Transform::EulerAngles, &Transform::SetEulerAngles>("eulerAngles")
        .Property<&Transform::Rotation, &Transform::SetRotation>("rotation")
        .Property<&Transform::LossyScale>("lossyScale")
        .Property<&Transform::Forward>("forward")
        .Methods<&Transform::SetParent, &Transform::GetChild, &Transform::Find, &Transform::SiblingIndex,
                 &Transform::SetSiblingIndex, &Transform::SetAsLastSibling, &Transform::TransformPoint,
                 &Transform::InverseTransformPoint>();

    using Rect = RectTransform;
    // SetOffsets takes both corners at once, so each setter hands the other corner's current value
    // back in. With offsets of (10, 10) and (-10, -10), writing offsetMin = (20, 20) calls
    // SetOffsets((20, 20), (-10, -10)).
    ScriptType<Rect, Transform>(scripts, "RectTransform")
        .Fields<&Rect::anchorMin, &Rect::anchorMax, &Rect::pivot, &Rect::anchoredPosition, &Rect::sizeDelta>()
        .Property<&Rect::Size>("size")
        .Property<&Rect::OffsetMin, [](Rect& rect, Vector2 min) { rect.SetOffsets(min, rect.OffsetMax()); }>(
            "offsetMin")
        .Property<&Rect::OffsetMax, [](Rect& rect, Vector2 max) { rect.SetOffsets(rect.OffsetMin(), max); }>(
            "offsetMax");
}

void BindValues(ScriptMachine& scripts)
{
    // Scripts can make a Color from no arguments, from three numbers or from four.
    ScriptType<Color>(scripts, "Color")
        .Constructor<Color(), Color(float, float, float), Color(float, float, float, float)>()
        .Fields<&Color::r, &Color::g, &Color::b, &Color::a>();
    ScriptType<Plane>(scripts, "Plane").Constructor<Plane(Vector3, Vector3)>().Fields<&Plane::normal, &Plane::point>();

    // PointerEvent and Collision get fields but no constructor here, unlike Color and Plane.
    ScriptType<PointerEvent>(scripts, "PointerEvent")
        .Fields<&PointerEvent::position, &PointerEvent::delta, &PointerEvent::pointerId, &PointerEvent::button,
                &PointerEvent::dragging>();
    ScriptType<Collision>(scripts, "Collision").Fields<&Collision::collider, &Collision::point, &Collision::normal>();
}

} // namespace

void BindPlatform(ScriptMachine& scripts)
{
    BindScene(scripts);
    BindValues(scripts);

    ScriptType<Asset>(scripts, "Asset").Property<&Asset::Name>("name");
    // Inherits name from Asset and adds the content, which is read-only here.
    ScriptType<TextAsset, Asset>(scripts, "TextAsset").Property<&TextAsset::Bytes>("bytes");
}

} // namespace brigade
