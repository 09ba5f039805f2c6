/*
 * Exposes the view objects of a battle to Lua, from the common base down to chefs, stations,
 * utensils, food and customers. The classes form a chain of inheritance, so a chef also offers
 * what containers, moveables and the bases offer. Where C++ and script types do not fit, small
 * functions convert: they wrap pooled objects, copy dictionaries, or take a view that the static
 * function behind them does not need. A view is tied to its battle object by guid, not by pointer.
 */
#include "battle/entities/AbstractMoveable.h"
#include "bindings/Bindings.h"
#include "bindings/battle/BattleObjects.h"
#include "platform/render/Renderer.h"
#include "platform/script/ScriptType.h"
#include "view/characters/MonoNpc.h"
#include "view/characters/MonoPlayer.h"
#include "view/food/MonoFood.h"
#include "view/food/MonoUtensilPlate.h"
#include "view/stations/MonoStation.h"

namespace brigade
{
namespace
{

void BindViewBases(ScriptMachine& scripts)
{
    // Instantiate is static in C++ but is bound as a method, so a script calls it on a view that
    // is then ignored. The original is taken by reference and the parent by pointer.
    ScriptType<MonoBase, EngineObject>(scripts, "MonoBase")
        .Fields<&MonoBase::transform, &MonoBase::sceneObject, &MonoBase::Rebinded>()
        .Methods<&MonoBase::MonoRebind, &MonoBase::MonoClear>()
        .Method<[](MonoBase&, SceneObject& original, Transform* parent)
                { return MonoBase::Instantiate(original, parent); }>("Instantiate");
    // Here too the view is ignored. The event is raised with its key alone, and no further
    // arguments are passed along.
    ScriptType<MonoEventable, MonoBase>(scripts, "MonoEventable")
        .Method<[](MonoEventable&, int key) { MonoEventable::DispatchEvent(key); }>("DispatchEvent");

    using View = MonoPredictable;
    // The guid can be read as the property BindGuid or by calling GetBindGUID; both use the same
    // getter.
    ScriptType<View, MonoEventable>(scripts, "MonoPredictable")
        .Property<&View::GetBindGUID>("BindGuid")
        .Methods<&View::GetBindGUID, &View::ClearPredictionData, &View::OnPredictionAxisBegin,
                 &View::OnPredictionAxisRevise, &View::OnPredictionAxisEnd, &View::SetPredictionEnable,
                 &View::SetPosition, &View::AppendPosition, &View::SetRotation, &View::SetForcePosition,
                 &View::SetForceRotation, &View::SetLocalPosition>();
}

// Bound among the methods of MonoMoveable, with the view as its first parameter taking the place
// of the object called on.
void DestroyDelay(MonoMoveable& view, SceneObject* object, FP time)
{
    // Scripts hold a plain SceneObject, while the view's own method takes a PooledObject, so the
    // pointer is wrapped on the way.
    view.DestroyDelay(PooledObject(object), time);
}

void BindMoveableView(ScriptMachine& scripts)
{
    using View = MonoMoveable;
    // Assigning LogicSelf stores the guid of the given object and nothing else; in particular it
    // does not run SetBind. SetRotation lists the form of MonoPredictable next to the quaternion
    // one, so that both can be called under the same name. Position, Rotation and Scale have no
    // setter here and are changed through the Set methods.
    ScriptType<View, MonoPredictable>(scripts, "MonoMoveable")
        .Fields<&View::AttachPoint, &View::Lighting, &View::Working>()
        .Property<&View::Position>("Position")
        .Property<&View::Rotation>("Rotation")
        .Property<&View::Scale>("Scale")
        .Property<&View::MonoParent>("MonoParent")
        .Property<&View::MonoRoot, &View::SetMonoRoot>("MonoRoot")
        // A view knows its battle object by the guid alone.
        .Property<&View::LogicSelf, [](View& view, const AbstractMoveable& self) { view.BindGuid = self.GetGuid(); }>(
            "LogicSelf")
        .Property<&View::ActiveSelf>("ActiveSelf")
        .Property<&View::GetBindTeam, &View::SetBindTeam>("Team")
        .Methods<&View::SetBind, &View::MonoReset, &View::MonoRelease, &View::Update, &View::GetBindTeam,
                 &View::GetBindPoint, &View::RefreshBindPoint, &View::SetMonoParent, &View::SetParent, &View::SetScale,
                 &View::SetLocalRotation>()
        .Method<Pick<void(Quaternion)>(&View::SetRotation), &MonoPredictable::SetRotation>("SetRotation")
        .Methods<&View::ChangeState, &View::OnActiveChanged, &View::ChangeWorking, &View::ChangeAnimation,
                 &View::ChangeLoopAudio, &View::StopAllLoopAudio, &View::ClearIcon, &View::OnDrop,
                 &View::OnShowDialogTips, &View::OnShowDialogImageTips, &View::SetHighLight, &DestroyDelay,
                 &View::ShowPingEffect, &View::ShowMoveWarning>()
        .Methods<&View::ClearProgress, &View::ResetProgress, &View::ResetOwnerProgress, &View::ResendOwnerProgress,
                 &View::RemoveOwnerProgress>();
}

void BindContainerViews(ScriptMachine& scripts)
{
    using View = MonoContainer;
    ScriptType<View, MonoMoveable>(scripts, "MonoContainer")
        .Property<&View::Capacity>("Capacity")
        .Methods<&View::GetVirtualType, &View::ResetContentsTransform, &View::PutContent, &View::TakeContent,
                 &View::PutContent2, &View::TakeContent2, &View::SpecialTakeOut, &View::GetTopContent>();

    ScriptType<MonoStation, View>(scripts, "MonoStation")
        .Fields<&MonoStation::CutAudioResId>()
        .Methods<&MonoStation::GetStationType, &MonoStation::OnWorkDone, &MonoStation::OnRebornHandle,
                 &MonoStation::SetPhysicsActive>();
    // Has no members of its own for scripts, but stands between the container and the plate in the
    // chain of types.
    ScriptType<MonoUtensil, View>(scripts, "MonoUtensil");
    ScriptType<MonoUtensilPlate, MonoUtensil>(scripts, "MonoUtensilPlate")
        .Methods<&MonoUtensilPlate::GetPlateState, &MonoUtensilPlate::ChangePlateState>();
    // Food derives from MonoMoveable and not from MonoContainer, so PutContent and the other
    // container methods are not offered on it.
    ScriptType<MonoFood, MonoMoveable>(scripts, "MonoFood")
        .Methods<&MonoFood::IsSourceFood, &MonoFood::TryCreateFoodIcon, &MonoFood::ResendWarning,
                 &MonoFood::ClearStatusIcon>();
    ScriptType<MonoNpc, View>(scripts, "MonoNpc").Methods<&MonoNpc::ChangeNpcState, &MonoNpc::PlayAnimator>();
}

// Builds a new dictionary of plain pointers at each call. Changes that a script makes to the
// result do not reach the chef, and the objects stay in the hands of the chef's own PooledObjects.
std::map<std::string, std::vector<SceneObject*>> PendantObjectDict(const MonoPlayer& chef)
{
    std::map<std::string, std::vector<SceneObject*>> pendants;
    // A point gets its key when its first object is added. With two objects on one point and none
    // on another, the result holds just the first point, with both objects in their order.
    for (const auto& [point, objects] : chef.PendantObjectDict())
        for (const PooledObject& object : objects)
            pendants[point].push_back(object.Get());
    return pendants;
}

std::map<std::string, std::vector<int>> PendantResIdDict(const MonoPlayer& chef)
{
    // Copies every entry, including those with an empty list, unlike the function above. Both
    // iterators must come from the same container, so the chef's accessor has to return a
    // reference.
    return {chef.PendantResIdDict().begin(), chef.PendantResIdDict().end()};
}

void BindChefView(ScriptMachine& scripts)
{
    using View = MonoPlayer;
    using Name = std::string_view;
    // Both pendant dictionaries are made anew at each read, so a script that loops over one should
    // read it once and keep it. The forms of PlayAnimator differ only in their third argument, a
    // bool, an int or a float, and what a script passes there decides which one runs.
    ScriptType<View, MonoContainer>(scripts, "MonoPlayer")
        .Fields<&View::IsDead, &View::LiveRaceSelfGameOver, &View::MonoStateType, &View::ObserverTargetGuid>()
        .Property<&View::Knife, &View::SetKnife>("Knife")
        .Property<&View::FishingRod>("FishingRod")
        .Property<&View::FishingRodNode>("FishingRodNode")
        .Property<&View::MeshRenderers>("MeshRenderers")
        .Property<&PendantObjectDict>("PendantObjectDict")
        .Property<&PendantResIdDict>("PendantResIdDict")
        .Property<&View::PlayerId>("PlayerId")
        .Property<&View::WaitForRebornTrans>("WaitForRebornTrans")
        .Methods<&View::Reset, &View::ReplaceModel, &View::ResumeModel, &View::SetMaterial, &View::OnCameraHandle,
                 &View::HideHandContent, &View::ShowHandContent, &View::ResetAttachPointPosition,
                 &View::GetSelectedStation>()
        .Methods<&View::ReplaceCutAudio, &View::ReplaceCutCritEffect, &View::ReplaceCutEffect,
                 &View::AdjustCurrentSpeed, &View::OnChangeState, &View::ExitState, &View::UpdateState, &View::WolfCut,
                 &View::PlayAnimatorLayer, &View::OnDeathHandle, &View::OnRebornHandle>()
        .Method<Pick<void(Name, int, bool)>(&View::PlayAnimator), Pick<void(Name, int, int)>(&View::PlayAnimator),
                Pick<void(Name, int, float)>(&View::PlayAnimator)>("PlayAnimator");
}

} // namespace

void BindViews(ScriptMachine& scripts)
{
    // The order follows the inheritance: moveables build on MonoPredictable, containers on
    // moveables, and the chef on containers.
    BindViewBases(scripts);
    BindMoveableView(scripts);
    BindContainerViews(scripts);
    BindChefView(scripts);
}

} // namespace brigade
