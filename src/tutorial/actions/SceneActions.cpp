/*
 * Puts arrows, a marker, effects, camera moves and animations into the scene and records in
 * sSceneChanges what has to be removed or restored. Arrows and the marker last as long as their
 * entries in that record, whereas effects are shared with delayed calls and are reset explicitly.
 * CameraCloseUp and PlayTimeLine save the camera's pose when they start and restore it when they
 * stop. ClearScene removes what is still in the scene, but forgets the saved poses without
 * applying them.
 */
#include "battle/kitchen/Station.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/sound/AudioManager.h"
#include "framework/ui/TweenUtil.h"
#include "platform/animation/CameraPath.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/render/Camera.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/actions/ActionArguments.h"
#include "tutorial/actions/TutorialAction.h"
#include "tutorial/chart/ChartError.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/guide/HighlightArrowFactory.h"
#include "view/guide/HighlightPosGo.h"
#include "view/stations/MonoChoppingBoard.h"
#include "view/stations/MonoCustomer.h"

#include <tutorial.pb.h>

namespace brigade
{

namespace
{

/// What the actions have put into the scene, or must put back.
struct SceneChanges
{
    // Only the mode and rotation are kept; the position is not restored after a close-up.
    struct BeforeCloseUp
    {
        CameraMode mode;
        Quaternion rotation;
    };

    // A timeline may move the main camera and change its field of view, so all three values are
    // kept.
    struct BeforeTimeline
    {
        Vector3 position;
        Quaternion rotation;
        float fov;
    };

    // The arrows are owned here, so removing an entry destroys its arrow.
    std::vector<std::unique_ptr<HighlightArrow>> arrows;
    std::optional<HighlightPosGo> marker;
    std::vector<std::shared_ptr<PooledObject>> effects; ///< shared with the calls that end them
    // Empty until the first start. Stopping does not empty it, and the next start overwrites it.
    std::optional<BeforeCloseUp> beforeCloseUp;
    std::optional<BeforeTimeline> beforeTimeline;
};

// This outlives a single battle, so ClearScene has to empty it in between.
SceneChanges sSceneChanges;

// Throws for a missing object and for an object without the component alike, so callers can use
// the reference without a test.
template <class T>
T& ComponentOfObject(const std::string& name)
{
    const SceneObject* const object = SceneManager::Find(name);
    T* const component = object ? object->GetComponent<T>() : nullptr;
    if (!component)
        throw ChartError(fmt::format("the scene has no {0} \"{1}\"", TypeName<T>(), name));
    return *component;
}

/// The resource id of the picture in an arrow's bubble; 0 for none.
int ArrowPicture(std::string_view name)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_TutorialRes>(RES::TutorialResType_Arrow, name);
    return row ? row->resid() : 0;
}

} // namespace

void TutorialAction::ClearScene()
{
    // An effect that stays hangs on a pooled model, which would carry it into the next battle.
    for (const std::shared_ptr<PooledObject>& effect : sSceneChanges.effects)
        effect->Reset();
    // This destroys the arrows and the marker. It would not be enough for the effects, since a
    // delayed call from PlayEffect may still hold a share; that is why they are reset first.
    sSceneChanges = {};
}

void TutorialAction::HighlightPos(Args args)
{
    // There is at most one marker: emplace destroys the old one before it makes the new one.
    sSceneChanges.marker.emplace(FPVector(args.Tenths(0), args.Tenths(1), args.Tenths(2)));
}

void TutorialAction::ClearHighlightPos()
{
    sSceneChanges.marker.reset();
}

void TutorialAction::HighlightStation(Args args)
{
    Station* const station = TutorialHelper::GetStation(args, 0);
    const int picture = ArrowPicture(args.OptionalText(2));
    // The two times come as a pair, so the later one is tested; argument 5 alone has no effect.
    const bool isDelayed = args.Has(6);
    const float bubbleTime = isDelayed ? args.Seconds(5) : 0;
    const float lineTime = isDelayed ? args.Seconds(6) : 0;
    // Thrown before anything changes, so a wrong place leaves the earlier arrows and stations as
    // they were.
    if (!station)
        throw ChartError(fmt::format("there is no station at {0},{1}", args.Text(0), args.Text(1)));

    // Unless several highlights are allowed, the earlier arrows go now. The empty arguments do not
    // say "EnableStation", so their stations are disabled as well.
    if (!TutorialManager::MultiHighlightStation)
        EndHighlightStation({});
    auto arrow = HighlightArrowFactory::CreateInstance(station->GetGuid(), picture, args.OptionalText(3),
                                                       args.OptionalText(4), true);
    if (isDelayed)
        arrow->SetShowTime(bubbleTime, lineTime);
    sSceneChanges.arrows.push_back(std::move(arrow));
    // This has to follow EndHighlightStation: when the same station is highlighted twice running,
    // that call has just disabled it.
    TutorialHelper::EnableStation(station);
}

void TutorialAction::EndHighlightStation(Args args)
{
    // The exchange empties the shared list at once, while the arrows themselves live until the
    // loop ends, so their targets can still be read. With "EnableStation" the arrows go and the
    // stations keep their state.
    for (const std::unique_ptr<HighlightArrow>& arrow : std::exchange(sSceneChanges.arrows, {}))
        if (args.OptionalText(0) != "EnableStation")
            TutorialHelper::DisableStation(arrow->Target());
}

void TutorialAction::SwitchCamera(Args args)
{
    CameraControl& camera = *CameraControl::Instance();
    const std::string& kind = args.Text(0);
    if (kind == "Position")
    {
        // The camera stops following before it is placed, or the following could pull it away
        // again.
        const Vector3 position = TutorialHelper::ParseVector3_10(args, 1);
        camera.Stop();
        camera.SetPos(position);
        return;
    }

    // "Player" reads a number at argument 1, "Station" a place at 1 and 2. Any other word, or a
    // target without a view, gives null and leaves the camera as it is.
    const MonoMoveable* const target = kind == "Player"    ? TutorialHelper::GetMonoPlayer(args.Int(1))
                                       : kind == "Station" ? TutorialHelper::GetMonoMoveable(args, 1)
                                                           : nullptr;
    if (target)
        camera.AttachLerp(target->transform.Get());
}

void TutorialAction::CameraCloseUp(Args args)
{
    // Looked up for every command, so a wrong name throws before the camera is touched.
    CameraPath& path = ComponentOfObject<CameraPath>(args.Text(1));
    CameraControl& camera = *CameraControl::Instance();
    Transform& pose = camera.GetTransform();
    const std::string& command = args.Text(0);
    if (command == "Start")
    {
        const float seconds = args.Seconds(2);
        // Must be saved before SetMode, or the mode to return to would be the close-up itself.
        sSceneChanges.beforeCloseUp = {camera.Mode(), pose.Rotation()};
        camera.SetMode(CameraMode::CameraCloseUp);
        // The first point is replaced by the camera's present pose, so the move begins where the
        // camera is and does not jump. A path without points has no front to replace.
        if (!path.points.empty())
            path.points.front() = {pose.Position(), pose.Rotation()};
        path.Play(seconds);
    }
    else if (command == "Pause")
        path.Pause();
    else if (command == "Resume")
        path.Resume();
    else if (command == "Stop")
    {
        // The path is stopped first, so that it cannot turn the camera again after the rotation is
        // restored. A stop without an earlier start restores nothing.
        path.Stop();
        if (const auto& before = sSceneChanges.beforeCloseUp)
        {
            pose.SetRotation(before->rotation);
            camera.SetMode(before->mode);
        }
    }
}

void TutorialAction::PlayTimeLine(Args args)
{
    // The flag is checked before the timeline is looked up, so a bad argument is logged and does
    // not lead to an exception.
    const std::optional<bool> play = CheckArgumentCount(args, 2) ? CheckedBool(args, 1) : std::nullopt;
    Camera* const camera = Camera::Main();
    if (!play || !camera)
        return;
    TimelinePlayer& timeline = ComponentOfObject<TimelinePlayer>(args.Text(0));
    Transform& pose = camera->GetTransform();
    if (*play)
    {
        // Saved before playing, while the camera is still untouched by the timeline.
        sSceneChanges.beforeTimeline = {pose.Position(), pose.Rotation(), camera->fieldOfView};
        return timeline.Play();
    }

    // The timeline has to stop before the camera is put back, or it could go on moving it.
    timeline.Stop();
    if (const auto& before = sSceneChanges.beforeTimeline)
    {
        camera->fieldOfView = before->fov;
        pose.SetPosition(before->position);
        pose.SetRotation(before->rotation);
    }
}

void TutorialAction::PlayEffect(StepId stepId, Args args)
{
    // A chef is given by one number and a station by two coordinates, hence five or six arguments.
    if (args.Count() != 5 && args.Count() != 6)
        return Debugger::LogError("参数个数是{0}; 应该是5或6", args.Count());
    const bool onStation = args.Text(0) == "Station";
    if (!onStation && args.Text(0) != "Player")
        return RefuseHolderKind(args);

    const MonoMoveable* const view =
        onStation ? TutorialHelper::GetMonoMoveable(args, 1) : TutorialHelper::GetMonoPlayer(args.Int(1));
    // The bind point, resource and time follow the holder: arguments 3, 4 and 5 for a station, 2,
    // 3 and 4 for a chef.
    const int bindPoint = onStation ? 3 : 2;
    const int resource = args.Int(bindPoint + 1);
    const float seconds = args.Seconds(bindPoint + 2);
    if (!view)
        return;

    // Effects that have ended are dropped here, so the list does not grow with each one played.
    std::erase_if(sSceneChanges.effects, [](const std::shared_ptr<PooledObject>& ended) { return !*ended; });
    const auto effect = std::make_shared<PooledObject>(
        resource, TutorialHelper::GetBindPoint(view->sceneObject.Get(), args.Text(bindPoint)));
    sSceneChanges.effects.push_back(effect);
    // The call holds its own share, so the effect object still exists even if ClearScene has
    // emptied the list by then. With a time of 0 no end is scheduled, and the effect stays until
    // ClearScene.
    if (seconds > 0 && *effect)
        TweenUtil::DelayCallBack(
            "TutorialAction.PlayEffect" + stepId, seconds, [effect] { effect->Reset(); }, false);
}

void TutorialAction::PlayAudio(Args args)
{
    AudioManager::Instance()->PlaySound(args.Int(0), false, 0);
}

void TutorialAction::PlayCustomerAnim(Args args)
{
    if (args.Count() != 3)
        return Debugger::LogError("参数个数是{0}; 应该是3！", args.Count());
    const Station* const station = TutorialHelper::GetStation(args, 0);
    if (!station)
        return Debugger::LogError("没有找到工作台，位置: ({0},{1})", args.Text(0), args.Text(1));
    // The view is found by the station's id; a station that is not shown as a customer gives null.
    MonoCustomer* const customer = MonoMoveableManager::Instance()->Find<MonoCustomer>(station->GetGuid());
    if (!customer)
        return Debugger::LogError("没有找到交菜口，位置: ({0},{1})", args.Text(0), args.Text(1));

    // The names count up from 0, so "Angry" gives 3. The number is cast to NpcAction, so the list
    // has to keep that enumeration's sequence.
    const std::optional<int> action = TryMember(args, 2,
                                                {"Come", "Idle", "Relax", "Angry", "EatFood", "WrongFood", "Leave",
                                                 "Cheer", "Cheer_L", "Cheer_R", "StopCheer", "Happy", "Hungry"});
    if (!action)
        return Debugger::LogError("没有找到NPC动作: ({0})", args.Text(2));
    customer->ExecuteAction(static_cast<NpcAction>(*action));
}

void TutorialAction::ChangeBoardActive(Args args)
{
    const std::optional<bool> active = CheckArgumentCount(args, 3) ? CheckedBool(args, 2) : std::nullopt;
    // The cast gives null for a view that is not a chopping board, and then nothing happens. An
    // unreadable flag skips the lookup altogether.
    if (auto* const board =
            active ? dynamic_cast<MonoChoppingBoard*>(TutorialHelper::GetMonoMoveable(args, 0)) : nullptr)
        board->ChangeBoardActive(*active);
}

} // namespace brigade
