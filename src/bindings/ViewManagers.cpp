/*
 * Exposes the managers behind the battle view to Lua: the registry of views, the flow of the stage
 * with its sounds, and the camera. Scripts reach most of these objects through an Instance
 * property and then call their methods, which are largely bound as they are. Wrappers stand where
 * a call must be refused during event dispatch or where one script name has to serve several C++
 * overloads. Enumerations are published as tables of constants beside the classes that use them.
 */
#include "battle/orders/Order.h"
#include "bindings/Bindings.h"
#include "bindings/battle/BattleObjects.h"
#include "core/Enumerators.h"
#include "events/EventBus.h"
#include "platform/audio/AudioSource.h"
#include "platform/script/ScriptType.h"
#include "view/camera/CameraControl.h"
#include "view/camera/CameraShake.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/flow/MonoStageManager.h"

#include <map>
#include <stdexcept>
#include <string>

namespace brigade
{
namespace
{

/// For what frees views or their event handlers: one of them may have raised the event that a listener is called for.
template <auto Method>
void OutsideListeners(MonoMoveableManager& views)
{
    // A depth above zero means that an event is being dispatched right now. Running the method
    // then could free a handler that is still on the call stack, so the call is refused before
    // anything has changed.
    if (EventManager.DispatchDepth() > 0)
        throw std::logic_error("an event's listener cannot do this");
    (views.*Method)();
}

void BindViewRegistry(ScriptMachine& scripts)
{
    using Views = MonoMoveableManager;
    // Initialize, Clear and Update go through OutsideListeners and so throw when called from an
    // event's listener. RemoveMoveable and the rest carry no such check here.
    ScriptType<Views>(scripts, "MonoMoveableManager")
        .Property<&Views::Instance>("Instance")
        .Property<[](const Views& views) { return views.IsInit; }>("IsInit")
        .Fields<&Views::LookGuid, &Views::SelfGuid, &Views::SelfTeam, &Views::LookTeam>()
        .Method<&OutsideListeners<&Views::Initialize>>("Initialize")
        .Method<&OutsideListeners<&Views::Clear>>("Clear")
        .Method<&OutsideListeners<&Views::Update>>("Update")
        .Methods<&Views::RemoveMoveable>()
        .Method<[](const Views& views, int guid) { return views.GetMonoMoveable(guid); }>("GetMonoMoveable")
        .Method<[](const Views& views, int guid) { return views.Find(guid); }>("Find")
        .Methods<&Views::SetGodView, &Views::CheckGodView, &Views::ChangeGodView, &Views::SetSelfPlayer,
                 &Views::SetLookPlayer, &Views::ChangeLookPlayer, &Views::GetSelfPlayer, &Views::GetLookPlayer,
                 &Views::CheckSelfPlayer, &Views::CheckLookPlayer, &Views::CheckSelfSameTeam>()
        // Teams and guids are both numbers. What is no team is taken for a guid.
        .Method<[](const Views& views, int teamOrGuid)
                {
                    // Numbers from 0 up to TeamD count as teams. A negative number, or one above
                    // TeamD, is passed on as a guid, so a guid within the range of teams cannot be
                    // asked about through this method.
                    const bool isTeam = teamOrGuid >= 0 && teamOrGuid <= static_cast<int>(Team::TeamD);
                    // The cast decides which overload runs: a Team compares teams directly, a
                    // plain int is looked up as a guid.
                    return isTeam ? views.CheckLookSameTeam(Team(teamOrGuid)) : views.CheckLookSameTeam(teamOrGuid);
                }>("CheckLookSameTeam")
        .Methods<&Views::OnNewLuckyCatOrder, &Views::OnLuckyCatAnimator, &Views::ResetPlayerAttachPointPosition>();
}

void BindStageFlow(ScriptMachine& scripts)
{
    using World = BaseMonoManager;
    ScriptType<World>(scripts, "BaseMonoManager")
        .Property<&World::Instance>("Instance")
        .Property<&World::SceneRoot>("SceneRoot")
        .Methods<&World::Init, &World::Clear, &World::StopWorld, &World::Resume>();

    using Stage = MonoStageManager;
    ScriptType<Stage, Component>(scripts, "MonoStageManager")
        .Property<&Stage::Instance>("Instance")
        .Methods<&Stage::Initialize, &Stage::Clear, &Stage::OnRunningBattle, &Stage::RunCameraAnim,
                 &Stage::RunReadyCook, &Stage::RunEnableInput, &Stage::OnEndBattle, &Stage::OnForceClearBattle,
                 &Stage::SwitchObTarget>();

    using Sounds = MonoSoundManager;
    // Scripts know the values by their short names, and by those of the schema.
    auto visibilities = EnumeratorsUpTo<PB_SoundVisibility::TEAM_1>();
    // Merging adds only names that are not there yet, so a schema name would win over an equal
    // short one. Both sets end in one table, where SelfTeam for example stands for 1. The numbers
    // are written out by hand and have to follow the schema if it changes.
    visibilities.merge(std::map<std::string, int>{{"All", 0}, {"SelfTeam", 1}, {"Self", 2}, {"Team1", 3}});
    scripts.SetConstants("PB_SoundVisibility", visibilities);
    // The two forms of PlaySound differ in the second argument, which is a bool in the short form
    // and a visibility in the long one.
    ScriptType<Sounds>(scripts, "MonoSoundManager")
        .Property<&Sounds::Instance>("Instance")
        .Methods<&Sounds::Initialize, &Sounds::Clear, &Sounds::StopBGM>()
        .Method<Pick<AudioSource*(int, bool)>(&Sounds::PlaySound),
                Pick<AudioSource*(int, PB_SoundVisibility, int, bool)>(&Sounds::PlaySound)>("PlaySound")
        // Without an argument it stops all sounds; with nil, none.
        .Method<Pick<void()>(&Sounds::StopSound), Pick<void(const Handle<AudioSource>&)>(&Sounds::StopSound)>(
            "StopSound");
}

void BindCameraControl(ScriptMachine& scripts)
{
    using C = CameraControl;
    // The last mode is named explicitly, so a mode added after CameraCloseUp needs this line
    // changed as well.
    scripts.SetConstants("CameraMode", EnumeratorsUpTo<CameraMode::CameraCloseUp>());
    // The speeds can be written and belong to the class, not to one camera, while Aspect and
    // MaxEdge are constants. Assigning Mode runs SetMode, whereas LastMode is a plain field.
    // TargetMono can be read but has no setter. Drag accepts one vector or two separate numbers.
    ScriptType<C, Component>(scripts, "CameraControl")
        .Property<&C::Instance>("Instance")
        .Variables<&C::CamSpeed, &C::BufferMinCamSpeed, &C::MaxCamSpeed>()
        .Constants<&C::Aspect, &C::MaxEdge>()
        .Fields<&C::StartPosition, &C::StartRotation, &C::CameraPinch, &C::CameraMinHeight, &C::CameraComponent,
                &C::Height, &C::CameraEulerAngleX, &C::MoveDurationTime, &C::TargetTransform, &C::EnableDrag,
                &C::LastMode, &C::CameraConfig>()
        .Property<&C::Mode, &C::SetMode>("Mode")
        .Property<&C::TargetMono>("TargetMono")
        .Methods<&C::InitCamera, &C::InitCameraSettingConfig, &C::InitCameraByTeam, &C::Clear, &C::AttachLerp,
                 &C::AttachNoLerp, &C::Stop, &C::GetPos, &C::SetPos, &C::SetHeight, &C::LookAtFocus, &C::LateUpdate,
                 &C::SelfUpdate, &C::CalcuPosAndSpeed, &C::CheckCameraEdge>()
        .Methods<&C::InitCameraSceneEdge, &C::CalcuCameraSceneEdge, &C::CalcuCameraPosEdge, &C::InitCameraDragEdge,
                 &C::ObserverResetCameraEdge, &C::ClearEdgeBuffer, &C::ResetEdgeBuffer>()
        .Methods<&C::StartDrag, &C::EndDrag, &C::SetCameraHeight, &C::CalcuCameraSpaceVector,
                 &C::InvertCameraSpaceVector>()
        .Method<Pick<void(Vector2)>(&C::Drag), Pick<void(float, float)>(&C::Drag)>("Drag");
    // The method names begin in lower case, unlike those of the camera, and scripts must spell
    // them the same way.
    ScriptType<CameraShake, Component>(scripts, "CameraShake")
        .Methods<&CameraShake::shake, &CameraShake::updateShakeCenter>();
}

} // namespace

void BindViewManagers(ScriptMachine& scripts)
{
    BindViewRegistry(scripts);
    BindStageFlow(scripts);
    BindCameraControl(scripts);
}

} // namespace brigade
