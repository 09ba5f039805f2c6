/*
 * Gives scripts the engine's shaders, textures, materials, renderers, particles, cameras,
 * animators and tweens. BindRender is the way in: it hands the ScriptMachine to three helpers,
 * which register each type under its script name with the members that scripts may use. Within a
 * helper a base comes before the types that name it, as Texture before Sprite and Renderer before
 * MeshRenderer. Nothing is stored here; all registrations go into the machine. An AnimatorId is
 * converted just as text is, so scripts name the states and parameters of an animator by strings.
 */
#include "bindings/Bindings.h"
#include "core/Enumerators.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/animation/Ease.h"
#include "platform/animation/Tween.h"
#include "platform/render/Camera.h"
#include "platform/render/Material.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ParticleSystem.h"
#include "platform/render/Sprite.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/script/ScriptType.h"

namespace brigade
{

/// A parameter or state of an animator goes by its name.
template <>
struct ScriptConversion<AnimatorId> : ScriptConversion<std::string_view>
{
};

namespace
{

void BindMaterials(ScriptMachine& scripts)
{
    ScriptType<Shader, Asset>(scripts, "Shader");
    ScriptType<Texture, Asset>(scripts, "Texture")
        .Property<&Texture::Width>("width")
        .Property<&Texture::Height>("height");
    // Adds no members of its own: width and height reach a sprite through its base, Texture.
    ScriptType<Sprite, Texture>(scripts, "Sprite");

    using Name = std::string_view;
    // The lambdas fix the argument lists that scripts see: a text name, and for the setters a
    // float or a Color after it. A plain member pointer would leave the choice of form to the
    // Material class.
    ScriptType<Material, Asset>(scripts, "Material")
        .Fields<&Material::renderQueue>()
        .Property<&Material::MainTexture, &Material::SetMainTexture>("mainTexture")
        .Methods<&Material::EnableKeyword, &Material::DisableKeyword>()
        .Method<[](Material& material, Name name) { return material.GetFloat(name); }>("GetFloat")
        .Method<[](Material& material, Name name, float value) { material.SetFloat(name, value); }>("SetFloat")
        .Method<[](Material& material, Name name) { return material.GetColor(name); }>("GetColor")
        .Method<[](Material& material, Name name, Color value) { material.SetColor(name, value); }>("SetColor");
}

void BindRenderers(ScriptMachine& scripts)
{
    // sharedMaterial can be read and assigned. material has a getter alone, which goes through
    // OwnMaterial, so a script changes what it gets back but cannot put another material in its
    // place by this name.
    ScriptType<Renderer, Component>(scripts, "Renderer")
        .Fields<&Renderer::sortingOrder, &Renderer::castShadows>()
        .Property<&Renderer::SharedMaterial, &Renderer::SetSharedMaterial>("sharedMaterial")
        .Property<[](Renderer& renderer) { return renderer.OwnMaterial(); }>("material");
    ScriptType<MeshRenderer, Renderer>(scripts, "MeshRenderer");
    ScriptType<SpriteRenderer, Renderer>(scripts, "SpriteRenderer").Fields<&SpriteRenderer::sprite>();

    using Particles = ParticleSystem;
    ScriptType<Particles, Component>(scripts, "ParticleSystem")
        .Property<&Particles::IsPlaying>("isPlaying")
        .Methods<&Particles::Play, &Particles::Pause, &Particles::Stop, &Particles::Clear>();

    ScriptType<Camera, Component>(scripts, "Camera")
        .Property<&Camera::Main>("main")
        .Property<&Camera::PixelSize>("pixelSize")
        .Fields<&Camera::fieldOfView, &Camera::orthographicSize, &Camera::cullingMask, &Camera::depth,
                &Camera::backgroundColor>()
        .Methods<&Camera::WorldToScreenPoint, &Camera::ScreenToWorldPoint, &Camera::ScreenToViewportPoint>();
}

void BindAnimation(ScriptMachine& scripts)
{
    using State = AnimatorStateInfo;
    ScriptType<State>(scripts, "AnimatorStateInfo")
        .Fields<&State::normalizedTime, &State::length, &State::speed>()
        .Methods<&State::IsName>();
    // Play takes the layer and the time as optional. Play("Idle") goes to Animator::AnyLayer with
    // an empty time, while Play("Idle", 0, 0.5) passes layer 0 and time 0.5. value_or looks at
    // whether a layer was given, not at its value, so layer 0 is kept.
    ScriptType<Animator, Component>(scripts, "Animator")
        .Fields<&Animator::speed>()
        .Methods<&Animator::SetBool, &Animator::SetInteger, &Animator::SetFloat, &Animator::SetTrigger,
                 &Animator::ResetTrigger, &Animator::GetBool, &Animator::GetInteger, &Animator::GetFloat,
                 &Animator::GetCurrentAnimatorStateInfo, &Animator::GetLayerWeight, &Animator::SetLayerWeight>()
        .Method<[](Animator& animator, std::string_view state, std::optional<int> layer, std::optional<float> time)
                { return animator.Play(state, layer.value_or(Animator::AnyLayer), time); }>("Play");
    ScriptType<Animation, Component>(scripts, "Animation")
        .Property<&Animation::Length>("length")
        .Property<&Animation::IsPlaying>("isPlaying")
        .Methods<&Animation::Play, &Animation::Stop>();

    ScriptType<Tween>(scripts, "Tween").Property<&Tween::IsActive>("IsActive").Methods<&Tween::Kill>();
    // The template argument names the last enumerator handed to scripts. One that is added behind
    // it reaches them only once it is named here instead.
    scripts.SetConstants("LoopType", EnumeratorsUpTo<LoopType::Incremental>());
    scripts.SetConstants("Ease", EnumeratorsUpTo<Ease::InOutBounce>());
}

} // namespace

// No type that one helper registers is the base of a type in another, so the three calls do not
// depend on their order.
void BindRender(ScriptMachine& scripts)
{
    BindMaterials(scripts);
    BindRenderers(scripts);
    BindAnimation(scripts);
}

} // namespace brigade
