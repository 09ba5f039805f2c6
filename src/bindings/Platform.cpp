#include "bindings/Bindings.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/animation/Tween.h"
#include "platform/assets/Asset.h"
#include "platform/render/Camera.h"
#include "platform/render/Material.h"
#include "platform/render/Renderer.h"
#include "platform/render/Sprite.h"
#include "platform/scene/ContactHandler.h"
#include "platform/scene/Plane.h"
#include "platform/scene/RectTransform.h"
#include "platform/script/ScriptType.h"
#include "platform/ui/PointerHandler.h"

namespace brigade
{
namespace
{

void BindScene(ScriptMachine& scripts)
{
    ScriptType<EngineObject>(scripts, "EngineObject")
        .Methods<&EngineObject::InstanceId>()
        .Method<[](const Handle<EngineObject>& object) { return !object; }>("IsNull");

    ScriptType<SceneObject, EngineObject>(scripts, "SceneObject")
        .Function<[](std::string name, Transform* parent) { return &SceneObject::Create(std::move(name), parent); }>(
            "Create")
        .Property<&SceneObject::Name, &SceneObject::SetName>("name")
        .Property<&SceneObject::Layer, &SceneObject::SetLayer>("layer")
        .Property<&SceneObject::ActiveSelf>("activeSelf")
        .Property<&SceneObject::ActiveInHierarchy>("activeInHierarchy")
        .Property<&SceneObject::GetTransform>("transform")
        .Methods<&SceneObject::SetActive, &SceneObject::Destroy>()
        .Method<[](SceneObject& object, std::string_view type) { return object.AddComponent(type); }>("AddComponent")
        .Method<[](SceneObject& object, std::string_view type) { return object.GetComponent(type); }>("GetComponent");

    ScriptType<Component, EngineObject>(scripts, "Component")
        .Property<&Component::Object>("sceneObject")
        .Property<&Component::GetTransform>("transform")
        .Property<&Component::Enabled, &Component::SetEnabled>("enabled")
        .Methods<&Component::Destroy>()
        .Method<[](const Component& component, std::string_view type)
                { return component.Object().GetComponent(type); }>("GetComponent");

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
        .Methods<&Transform::SetParent, &Transform::GetChild, &Transform::Find>();

    using Rect = RectTransform;
    ScriptType<Rect, Transform>(scripts, "RectTransform")
        .Fields<&Rect::anchorMin, &Rect::anchorMax, &Rect::pivot, &Rect::anchoredPosition, &Rect::sizeDelta>();
}

void BindComponents(ScriptMachine& scripts)
{
    ScriptType<Color>(scripts, "Color")
        .Constructor<Color(), Color(float, float, float, float)>()
        .Fields<&Color::r, &Color::g, &Color::b, &Color::a>();
    ScriptType<Plane>(scripts, "Plane").Constructor<Plane(Vector3, Vector3)>().Fields<&Plane::normal, &Plane::point>();
    ScriptType<Renderer, Component>(scripts, "Renderer")
        .Property<&Renderer::SharedMaterial, &Renderer::SetSharedMaterial>("sharedMaterial");
    ScriptType<Animator, Component>(scripts, "Animator").Fields<&Animator::speed>();
    ScriptType<Animation, Component>(scripts, "Animation").Property<&Animation::Length>("length");

    ScriptType<Camera, Component>(scripts, "Camera")
        .Property<&Camera::Main>("main")
        .Fields<&Camera::fieldOfView>()
        .Methods<&Camera::WorldToScreenPoint, &Camera::ScreenToWorldPoint>();

    ScriptType<PointerEvent>(scripts, "PointerEvent")
        .Fields<&PointerEvent::position, &PointerEvent::delta, &PointerEvent::pointerId, &PointerEvent::button,
                &PointerEvent::dragging>();
    ScriptType<Collision>(scripts, "Collision").Fields<&Collision::collider, &Collision::point, &Collision::normal>();
}

} // namespace

void BindPlatform(ScriptMachine& scripts)
{
    BindScene(scripts);
    BindComponents(scripts);

    ScriptType<Asset>(scripts, "Asset").Property<&Asset::Name>("name");
    ScriptType<TextAsset, Asset>(scripts, "TextAsset").Property<&TextAsset::Bytes>("bytes");

    ScriptType<Shader, Asset>(scripts, "Shader");
    ScriptType<Material, Asset>(scripts, "Material");
    ScriptType<Texture, Asset>(scripts, "Texture");
    ScriptType<Sprite, Texture>(scripts, "Sprite");

    ScriptType<Tween>(scripts, "Tween").Property<&Tween::IsActive>("IsActive").Methods<&Tween::Kill>();
    scripts.SetConstants("LoopType", {{"Restart", 0}, {"Yoyo", 1}, {"Incremental", 2}});
}

} // namespace brigade
