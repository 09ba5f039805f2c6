/*
 * Exposes bind points, material changes and the effect players to Lua. Scripts build the values
 * first, such as bind points, keyframes and material changes, and then hand them to a player. The
 * three player classes form a chain, and where a derived one adds a form of PlayAnimation, the
 * inherited form is listed again beside it under the same name. Two methods do nothing and exist
 * so that script calls to them succeed.
 */
#include "bindings/Bindings.h"
#include "bindings/Records.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/render/Material.h"
#include "platform/scene/AnimationCurve.h"
#include "platform/script/ScriptType.h"
#include "view/afx/AFXUIBehaviour.h"
#include "view/model/BindPointGroup.h"
#include "view/scenery/StoneEventUtil.h"

#include "PB_AFXData.pb.h"

namespace brigade
{
namespace
{

void BindBindPoints(ScriptMachine& scripts)
{
    ScriptType<BindPoint>(scripts, "BindPoint")
        .Constructor<BindPoint(std::string, Transform*)>()
        .Fields<&BindPoint::name, &BindPoint::transform>();

    using Group = BindPointGroup;
    ScriptType<Group, Component>(scripts, "BindPointGroup")
        .Fields<&Group::BindPoints>()
        .Methods<&Group::GetPoint, &Group::RefreshBindPoint>()
        // Points are looked up in the list itself: there is no index to build.
        .Method<[](Group&) {}>("InitDict");
    // The derived groups have no list of their own. Each gives the base's BindPoints a second
    // name, so a write under either name changes the same list.
    ScriptType<PlayerBindPoint, Group>(scripts, "PlayerBindPoint").Field<&Group::BindPoints>("BindPointSetting");
    ScriptType<StationBindPoint, Group>(scripts, "StationBindPoint").Field<&Group::BindPoints>("_bindPoints");
    ScriptType<UtensilBindPoint, Group>(scripts, "UtensilBindPoint").Field<&Group::BindPoints>("_bindPoints");
}

/// Shared, since a change is reverted by its identity.
std::shared_ptr<ChangeMaterialInfo> NewMaterialChange(const ScriptTable& /*itsClass*/, float time,
                                                      Renderer::Materials materials, int priority)
{
    // The script's argument order differs from the member order of the struct. A call with time
    // 0.5, some materials and priority 3 is stored as {3, 0.5, materials}, so a change to either
    // order must be matched here.
    return std::make_shared<ChangeMaterialInfo>(ChangeMaterialInfo{priority, time, std::move(materials)});
}

void BindEffectValues(ScriptMachine& scripts)
{
    using namespace PB_AFXData;
    BindDecodedRecords<PB_AFXAnimation, PB_AFXActive, PB_AFXEffect, PB_AFXScale, PB_AFXAudio, PB_AFXRandomAudio,
                       PB_AFXChangeMaterial, PB_AFXKeyframe>(scripts.Lua());

    // A keyframe starts from its default constructor, and a script then fills in the fields one by
    // one.
    ScriptType<Keyframe>(scripts, "Keyframe")
        .Constructor<Keyframe()>()
        .Fields<&Keyframe::time, &Keyframe::value, &Keyframe::inTangent, &Keyframe::outTangent, &Keyframe::inWeight,
                &Keyframe::outWeight, &Keyframe::weightedMode, &Keyframe::tangentMode>();

    using Change = ChangeMaterialInfo;
    // Bound as properties without setters: a change is filled in by its constructor and then read.
    ScriptType<Change>(scripts, "ChangeMaterialInfo")
        .Property<&Change::Priority>("Priority")
        .Property<&Change::Time>("Time")
        .Property<&Change::Materials>("Materials");
    // Set apart from the chain above because a change is made by a factory that returns a shared
    // pointer, not by a constructor of the struct. The factory's first parameter takes the class
    // table and is ignored.
    ScriptClassOf<Change>.SetConstructor(scripts.Lua(), &ScriptEntry<&NewMaterialChange>);
}

// Ignores a null change. Otherwise the player receives the shared pointer itself and not a copy of
// the struct, so the object that the script still holds can later be given to RevertMaterial to
// undo this change.
void ChangeRendererMaterial(AFXBehaviour& player, Renderer& renderer, std::shared_ptr<ChangeMaterialInfo> change)
{
    if (change)
        player.ChangeMaterial(renderer, std::move(change));
}

void BindEffectPlayers(ScriptMachine& scripts)
{
    using namespace PB_AFXData;
    using Name = const std::string&;

    using Afx = AFXBehaviour;
    // PlayAudio, ChangeMaterial and RevertMaterial each have two forms under one name. A material
    // can be changed by names or on a given renderer, and reverted by a number or by the renderer
    // together with the change.
    ScriptType<Afx, Component>(scripts, "AFXBehaviour")
        .Fields<&Afx::AfxAnimator>()
        .Functions<&Afx::GetAnimationLength, &Afx::KeyframeToPB, &Afx::KeyframeToEngine>()
        .Methods<&Afx::PlayAnimation, &Afx::PlayOnlyAnimation, &Afx::PlayActive, &Afx::PlayFx, &Afx::PlayScale,
                 &Afx::PlayChangeMaterial, &Afx::Clear, &Afx::AnimationStop, &Afx::OnAnimationEnd,
                 &Afx::GetBindAnimLength>()
        .Method<Pick<void(const PB_AFXAudio&)>(&Afx::PlayAudio), Pick<void(const PB_AFXRandomAudio&)>(&Afx::PlayAudio)>(
            "PlayAudio")
        .Method<Pick<int(Name, bool, Name, int)>(&Afx::ChangeMaterial), &ChangeRendererMaterial>("ChangeMaterial")
        .Method<Pick<bool(int)>(&Afx::RevertMaterial),
                Pick<bool(Renderer&, const ChangeMaterialInfo&)>(&Afx::RevertMaterial)>("RevertMaterial")
        .Methods<&Afx::CreateSceneObject, &Afx::ReleaseSceneObject, &Afx::CreateMaterial, &Afx::CreateAudioClip,
                 &Afx::PlayAudioClip, &Afx::StopAudioClip, &Afx::RandomRange>()
        // Materials are freed with their last user.
        .Method<[](Afx&, const std::shared_ptr<Material>&) {}>("ReleaseMaterial");

    using Scene = AFXSceneBehaviour;
    // Picked once and used for both classes below, as the UI player inherits this form from the
    // scene player.
    constexpr auto PlayByName = Pick<void(Name, bool)>(&Scene::PlayAnimation);
    ScriptType<Scene, Afx>(scripts, "AFXSceneBehaviour").Method<PlayByName, &Afx::PlayAnimation>("PlayAnimation");

    using Ui = AFXUIBehaviour;
    // PlayAnimation has three forms here: a name with one bool, a name with two, and the one
    // inherited from AFXBehaviour.
    ScriptType<Ui, Scene>(scripts, "AFXUIBehaviour")
        .Fields<&Ui::idleName, &Ui::randomToName, &Ui::randomMin, &Ui::randomMax, &Ui::winName, &Ui::loseName,
                &Ui::winLoopName, &Ui::loseLoopName>()
        .Method<PlayByName, Pick<void(Name, bool, bool)>(&Ui::PlayAnimation), &Afx::PlayAnimation>("PlayAnimation");
}

} // namespace

void BindViewEffects(ScriptMachine& scripts)
{
    BindBindPoints(scripts);
    BindEffectValues(scripts);
    BindEffectPlayers(scripts);
    ScriptType<StoneEventUtil, Component>(scripts, "StoneEventUtil").Methods<&StoneEventUtil::EnableStoneGroup>();
}

} // namespace brigade
