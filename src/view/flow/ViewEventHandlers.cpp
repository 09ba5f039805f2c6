/*
 * Keeps the views in step with the battle's entities. Creation events go through a factory, and
 * the resulting view is registered with the shared view manager; later events carry the same guid,
 * which is used to find that view and pass the change on, be it state, progress, contents,
 * transform or animation. A removal releases the view and then lets the manager free what was
 * removed. Creation has to come first: an update whose guid has no view is dropped, not queued.
 * Chefs and NPCs are also read from the battle-side manager, so they must exist there before their
 * creation event is raised.
 */
#include "view/flow/ViewEventHandlers.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/npcs/Npc.h"
#include "events/EventToView.h"
#include "platform/scene/VectorMath.h"
#include "view/characters/MonoNpc.h"
#include "view/characters/MonoPlayer.h"
#include "view/factories/MonoCustomFactory.h"
#include "view/factories/MonoFoodFactory.h"
#include "view/factories/MonoItemFactory.h"
#include "view/factories/MonoPlayerFactory.h"
#include "view/factories/MonoStationFactory.h"
#include "view/factories/MonoUtensilFactory.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/food/MonoFood.h"
#include "view/food/MonoUtensilPlate.h"
#include "view/items/MonoCustomMoveable.h"
#include "view/items/MonoMove.h"
#include "view/stations/MonoHugeFood.h"

namespace brigade
{

// Ties each event to its handler. The handler's parameters must fit the arguments the event is
// raised with, so a change to an event's arguments has to be made in its handler too.
ViewEventHandlers::ViewEventHandlers(MonoMoveableManager& views) : mViews(views)
{
    On<&ViewEventHandlers::OnStationNew>(EventToView::EVT_STATION_NEW);
    On<&ViewEventHandlers::OnUtensilNew>(EventToView::EVT_UTENSIL_NEW);
    On<&ViewEventHandlers::OnFoodNew>(EventToView::EVT_FOOD_NEW);
    On<&ViewEventHandlers::OnFoodReBind>(EventToView::EVT_FOOD_REBIND);
    On<&ViewEventHandlers::OnPlayerNew>(EventToView::EVT_PLAYER_NEW);
    On<&ViewEventHandlers::OnNpcNew>(EventToView::EVT_NPC_NEW);
    On<&ViewEventHandlers::OnItemNew>(EventToView::EVT_ITEM_NEW);
    On<&ViewEventHandlers::OnStationCustomNew>(EventToView::EVT_STATION_CUSTOM_NEW);
    On<&ViewEventHandlers::OnCustomMoveableNew>(EventToView::EVT_MOVEABLE_CUSTOM_NEW);
    On<&ViewEventHandlers::OnEntityRemove>(EventToView::EVT_ENTITY_REMOVE);

    On<&ViewEventHandlers::OnEntityDrop>(EventToView::EVT_ENTITY_DROP);
    On<&ViewEventHandlers::OnEntityState>(EventToView::EVT_ENTITY_STATE);
    On<&ViewEventHandlers::OnEntityWorking>(EventToView::EVT_ENTITY_WORKING);
    On<&ViewEventHandlers::OnEntityActiveChanged>(EventToView::EVT_ENTITY_ACTIVE_CHANGED);
    On<&ViewEventHandlers::OnEntityMoveWarning>(EventToView::EVT_ENTITY_MOVE_WARNING);
    On<&ViewEventHandlers::OnControlHiddenUnit>(EventToView::EVT_CONTROL_HIDDEN_UNIT);
    On<&ViewEventHandlers::OnUpdateProgress>(EventToView::EVT_UPDATE_PROGRESS);
    On<&ViewEventHandlers::OnUpdateProgressWarning>(EventToView::EVT_UPDATE_PROGRESS_WARNING);
    On<&ViewEventHandlers::OnClearProgress>(EventToView::EVT_CLEAR_PROGRESS);
    On<&ViewEventHandlers::OnUpdateOwnerProgress>(EventToView::EVT_UPDATE_OWNER_PROGRESS);
    On<&ViewEventHandlers::OnPlateState>(EventToView::EVT_PLATE_STATE);
    On<&ViewEventHandlers::OnShowDialogTips>(EventToView::EVT_SHOW_DIALOG_TIPS);
    On<&ViewEventHandlers::OnShowDialogImageTips>(EventToView::EVT_SHOW_DIALOG_IMAGE_TIPS);
    On<&ViewEventHandlers::OnShowPingEffect>(EventToView::EVT_SHOW_PING_EFFECT);

    On<&ViewEventHandlers::OnResetContentsTransform>(EventToView::EVT_RESET_CONTENT_TRANSFORM);
    On<&ViewEventHandlers::OnContainerPutIn>(EventToView::EVT_CONTAINER_PUTIN);
    On<&ViewEventHandlers::OnContainerPutIn2>(EventToView::EVT_CONTAINER_PUTIN2);
    On<&ViewEventHandlers::OnContainerTakeOut>(EventToView::EVT_CONTAINER_TAKEOUT);
    On<&ViewEventHandlers::OnContainerTakeOut2>(EventToView::EVT_CONTAINER_TAKEOUT2);
    On<&ViewEventHandlers::OnContainerSpecialTakeOut>(EventToView::EVT_CONTAINER_SPECIAL_TAKEOUT);

    On<&ViewEventHandlers::OnForcePositionSync>(EventToView::EVT_SYNC_FORCE_POSITION);
    On<&ViewEventHandlers::OnForceRotationSync>(EventToView::EVT_SYNC_FORCE_ROTATION);
    On<&ViewEventHandlers::OnPositionSync>(EventToView::EVT_SYNC_POSITION);
    On<&ViewEventHandlers::OnRotationSync>(EventToView::EVT_SYNC_ROTATION);
    On<&ViewEventHandlers::OnScaleSync>(EventToView::EVT_SYNC_SCALE);
    On<&ViewEventHandlers::OnLocalPositionSync>(EventToView::EVT_SYNC_LOCAL_POSITION);
    On<&ViewEventHandlers::OnLocalRotationSync>(EventToView::EVT_SYNC_LOCAL_ROTATION);
    On<&ViewEventHandlers::OnRoundResetHandle>(EventToView::EVT_BATTLE_ROUND_RESET);
    On<&ViewEventHandlers::OnItemMoving>(EventToView::EVT_ITEM_MOVING);

    On<&ViewEventHandlers::OnPlayerChangeState>(EventToView::EVT_PLAYER_CHNAGE_STATE);
    // One template serves three events, one for each value type. The type is named here
    // explicitly, and it must be the one the event carries.
    On<&ViewEventHandlers::OnPlayerPlayAnimator<bool>>(EventToView::EVT_PLAYER_PLAY_ANIMATION_BOOL);
    On<&ViewEventHandlers::OnPlayerPlayAnimator<int>>(EventToView::EVT_PLAYER_PLAY_ANIMATION_INT);
    On<&ViewEventHandlers::OnPlayerPlayAnimator<float>>(EventToView::EVT_PLAYER_PLAY_ANIMATION_FLOAT);
    On<&ViewEventHandlers::OnNpcPlayAnimator>(EventToView::EVT_PLAYER_NPC_ANIMATION_BOOL);
    On<&ViewEventHandlers::OnNpcChangeState>(EventToView::EVT_NPC_CHANGE_STATE);
    On<&ViewEventHandlers::OnPlayerSetAnimatorUpperBody>(EventToView::EVT_SET_UPPER_BODY);
    On<&ViewEventHandlers::OnPlayerExitState>(EventToView::EVT_PLAYER_EXIT_STATE);
    On<&ViewEventHandlers::OnPlayerClickEnd>(EventToView::EVT_CLICK_END);
    On<&ViewEventHandlers::WolfCut>(EventToView::EVT_WOLF_CUT);
    On<&ViewEventHandlers::OnCutSpeedSync>(EventToView::EVT_SYNC_SPEED);
    On<&ViewEventHandlers::OnPlayerDeathHandle>(EventToView::EVT_PLAYER_DEATH_TO_VIEW);
    On<&ViewEventHandlers::OnPlayerRebornHandle>(EventToView::EVT_PLAYER_REBORN);
}

// Without a scene root there is no parent for the station, so nothing is created. The event is not
// repeated from here, and later events for this guid will then find no view.
void ViewEventHandlers::OnStationNew(int guid, Team team, StationType type, std::span<const int> path)
{
    if (const Handle<SceneObject> root = BaseMonoManager::Instance()->SceneRoot)
        mViews.AddMoveable(MonoStationFactory::Get(guid, team, root->GetTransform(), type, path));
}

void ViewEventHandlers::OnUtensilNew(int guid, Team team, ContainerType type)
{
    mViews.AddMoveable(MonoUtensilFactory::Get(guid, team, type));
}

// Hands the starting state to AddMoveable along with the view, which the other creation handlers
// do not do. Food can thus appear in a state it already has in the battle without a separate state
// event.
void ViewEventHandlers::OnFoodNew(int guid, Team team, std::span<const int> ids, ContainerType type,
                                  KitchenUtensilState state)
{
    mViews.AddMoveable(MonoFoodFactory::Get(guid, team, ids, type), state);
}

// Gives an existing food view other ids and another type in place. The view stays registered under
// the same guid, so no removal and new creation are needed; if it is missing, nothing is created
// instead.
void ViewEventHandlers::OnFoodReBind(int guid, std::span<const int> ids, ContainerType type)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoFood>(guid))
        MonoFoodFactory::Rebind(*view, ids, type);
}

// The event brings only ids, while the factory needs the room player's data, so the chef is
// fetched from the battle. Both the chef and its room player are checked before the dereference;
// if either is missing, no view is made. The player id in the event is not used.
void ViewEventHandlers::OnPlayerNew(int guid, Team team, uint64_t /*playerId*/)
{
    const Player* const chef = MoveableManager::Instance()->Get<Player>(guid);
    if (chef && chef->GetRoomPlayer())
        mViews.AddMoveable(MonoPlayerFactory::Get(guid, team, *chef->GetRoomPlayer()));
}

// NPCs come from the player factory as well, but from an overload that takes the NPC itself, so
// neither team nor room player is passed.
void ViewEventHandlers::OnNpcNew(int guid)
{
    if (const Npc* const npc = MoveableManager::Instance()->Get<Npc>(guid))
        mViews.AddMoveable(MonoPlayerFactory::Get(*npc));
}

// Follows the same root rule as OnStationNew. The team is a plain int here, not a Team as in the
// other creation handlers, and goes to the factory unchanged.
void ViewEventHandlers::OnItemNew(int guid, ItemType type, std::span<const int> path, int team)
{
    if (const Handle<SceneObject> root = BaseMonoManager::Instance()->SceneRoot)
        mViews.AddMoveable(MonoItemFactory::Get(guid, team, root->GetTransform(), type, path));
}

// Builds the station from a resource id instead of a path. No parent transform is passed, so this
// does not depend on the scene root as OnStationNew does.
void ViewEventHandlers::OnStationCustomNew(int guid, Team team, StationType type, int resId)
{
    mViews.AddMoveable(MonoStationFactory::Get(guid, team, type, resId));
}

void ViewEventHandlers::OnCustomMoveableNew(int guid, Team team, int resId)
{
    mViews.AddMoveable(MonoCustomFactory::Get(guid, team, resId));
}

void ViewEventHandlers::OnEntityRemove(int guid)
{
    if (auto* const view = mViews.Find(guid))
        view->MonoRelease();
    // Runs after the release, and also when no view was found. The view pointer is limited to the
    // if above, so it cannot be used once the manager has freed anything.
    mViews.FreeRemoved();
}

// Here guid is the bin and guidContent the thing thrown in. The lookups are independent: the bin
// opens even if the content has no view, and the content drops even if the bin has none.
void ViewEventHandlers::OnEntityDrop(int guid, int guidContent, FP deadSecond)
{
    if (auto* const bin = mViews.Find(guid))
        bin->ChangeAnimation("Open");
    if (auto* const content = mViews.Find(guidContent))
        content->OnDrop(deadSecond.AsFloat());
}

void ViewEventHandlers::OnEntityState(int guid, KitchenUtensilState state)
{
    if (auto* const view = mViews.Find(guid))
        view->ChangeState(state);
}

void ViewEventHandlers::OnEntityWorking(int guid, bool working)
{
    if (auto* const view = mViews.Find(guid))
        view->ChangeWorking(working);
}

// Acts only when hideRender is set; otherwise the pointer is null and the lookup is skipped. So
// (guid, false, false) leaves the view as it is, while (guid, false, true) reports it inactive.
void ViewEventHandlers::OnEntityActiveChanged(int guid, bool active, bool hideRender)
{
    if (auto* const view = hideRender ? mViews.GetMonoMoveable<MonoMoveable>(guid) : nullptr)
        view->OnActiveChanged(active);
}

void ViewEventHandlers::OnEntityMoveWarning(int guid, int stepType, int warningTime)
{
    if (auto* const view = mViews.Find(guid))
        view->ShowMoveWarning(stepType, warningTime);
}

// Switches the whole scene object on or off, whereas OnEntityActiveChanged leaves it to the view
// how to respond. True means shown, despite the word hidden in the name.
void ViewEventHandlers::OnControlHiddenUnit(int guid, bool show)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->sceneObject->SetActive(show);
}

void ViewEventHandlers::OnUpdateProgress(int guid, FP progress)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->ResetProgress(progress, false);
}

// Makes the same call as OnUpdateProgress, with the last argument true to mark a warning. A later
// plain update passes false again, so the sender has to keep using this event for as long as the
// warning should last.
void ViewEventHandlers::OnUpdateProgressWarning(int guid, FP progress)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->ResetProgress(progress, true);
}

void ViewEventHandlers::OnClearProgress(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->ClearProgress();
}

void ViewEventHandlers::OnUpdateOwnerProgress(int guid, int guidOwner, FP progress)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->ResetOwnerProgress(guidOwner, progress, false);
}

void ViewEventHandlers::OnPlateState(int guid, PlateState state)
{
    if (auto* const view = mViews.Find<MonoUtensilPlate>(guid))
        view->ChangePlateState(state);
}

// The tips appear on the view of guid, while guidOwner only decides whether they are shown at all:
// nothing happens unless the owner passes the watched player check. The text is a string_view, so
// a view that needs it later must copy it.
void ViewEventHandlers::OnShowDialogTips(int guidOwner, int guid, std::string_view tips)
{
    if (auto* const view = mViews.Find(guid); view && mViews.CheckLookPlayer(guidOwner))
        view->OnShowDialogTips(tips);
}

void ViewEventHandlers::OnShowDialogImageTips(int guidOwner, int guid, std::string_view tips, int img)
{
    if (auto* const view = mViews.Find(guid); view && mViews.CheckLookPlayer(guidOwner))
        view->OnShowDialogImageTips(tips, img);
}

// Shows a ping only to the chef's own team. If SelfTeam differs from the team of the chef who
// pinged, the method ends before looking at the station. The station's team is not compared, so a
// teammate may ping any station that has a view.
void ViewEventHandlers::OnShowPingEffect(int playerGuid, int stationGuid)
{
    const auto* const chef = mViews.GetMonoMoveable<MonoMoveable>(playerGuid);
    if (!chef || chef->GetBindTeam() != mViews.SelfTeam)
        return;
    if (auto* const station = mViews.GetMonoMoveable<MonoMoveable>(stationGuid))
        station->ShowPingEffect(mViews.SelfTeam);
}

void ViewEventHandlers::OnResetContentsTransform(int guid)
{
    if (auto* const view = mViews.Find<MonoContainer>(guid))
        view->ResetContentsTransform();
}

// Needs both views and does nothing if either is missing, so a container never receives a null
// content. The content is declared inside the if, but the condition after the semicolon tests the
// two together. The same pattern is used by the next three handlers.
void ViewEventHandlers::OnContainerPutIn(int guid, int guidContent, int handler, bool top)
{
    auto* const container = mViews.Find<MonoContainer>(guid);
    if (auto* const content = mViews.Find(guidContent); container && content)
        container->PutContent(*content, handler, top);
}

// The variant without a handler argument. It ends in PutContent2, not PutContent, so a change to
// how contents are put in has to be considered in both paths.
void ViewEventHandlers::OnContainerPutIn2(int guid, int guidContent, bool top)
{
    auto* const container = mViews.Find<MonoContainer>(guid);
    if (auto* const content = mViews.Find(guidContent); container && content)
        container->PutContent2(*content, top);
}

void ViewEventHandlers::OnContainerTakeOut(int guid, int guidContent, int handler)
{
    auto* const container = mViews.Find<MonoContainer>(guid);
    if (auto* const content = mViews.Find(guidContent); container && content)
        container->TakeContent(*content, handler);
}

void ViewEventHandlers::OnContainerTakeOut2(int guid, int guidContent)
{
    auto* const container = mViews.Find<MonoContainer>(guid);
    if (auto* const content = mViews.Find(guidContent); container && content)
        container->TakeContent2(*content);
}

// Mind the argument order: the handler comes first and the guid second, unlike in the other
// container events. The animation is asked of any view with this guid, while the take-out needs a
// MonoContainer, hence two lookups; a view that is no container still gets the animation call.
void ViewEventHandlers::OnContainerSpecialTakeOut(int handler, int guid, int param)
{
    if (auto* const view = mViews.Find(guid))
        view->ChangeAnimation("Open");
    if (auto* const container = mViews.Find<MonoContainer>(guid))
        container->SpecialTakeOut(handler, param);
}

void ViewEventHandlers::OnForcePositionSync(int guid, FPVector position)
{
    if (auto* const view = mViews.Find(guid))
        view->SetForcePosition(position);
}

void ViewEventHandlers::OnForceRotationSync(int guid, FP angle)
{
    if (auto* const view = mViews.Find(guid))
        view->SetForceRotation(angle);
}

// Uses SetPosition where OnForcePositionSync uses SetForcePosition. The sender picks between them
// by choosing the event; nothing here switches from one to the other.
void ViewEventHandlers::OnPositionSync(int guid, FPVector position)
{
    if (auto* const view = mViews.Find(guid))
        view->SetPosition(position);
}

void ViewEventHandlers::OnRotationSync(int guid, FP angle)
{
    if (auto* const view = mViews.Find(guid))
        view->SetRotation(angle);
}

// The view takes a float vector here, so the fixed-point value is converted at this border. The
// result is for display and should not be fed back into the battle's fixed-point arithmetic.
void ViewEventHandlers::OnScaleSync(int guid, FPVector scale)
{
    if (auto* const view = mViews.Find(guid))
        view->SetScale(scale.GetVector());
}

void ViewEventHandlers::OnLocalPositionSync(int guid, FPVector position)
{
    if (auto* const view = mViews.Find(guid))
        view->SetLocalPosition(position.GetVector());
}

// The battle gives a single angle, which becomes a turn about the y axis with x and z at zero. An
// angle of 90 is passed on as the Euler angles (0, 90, 0), so a local tilt cannot be sent this
// way.
void ViewEventHandlers::OnLocalRotationSync(int guid, FP angle)
{
    if (auto* const view = mViews.Find(guid))
        view->SetLocalRotation(FromEuler({0, angle.AsFloat(), 0}));
}

// Clears the prediction data of one view. The event names a single guid, so a round reset that
// concerns several entities takes one event for each.
void ViewEventHandlers::OnRoundResetHandle(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoMoveable>(guid))
        view->ClearPredictionData();
}

// Two unrelated view types react to movement, each with its own method, so the type is tested at
// run time. A null view fails both casts and is ignored, as is a view of any other type.
void ViewEventHandlers::OnItemMoving(int guid, bool move)
{
    MonoMoveable* const view = mViews.GetMonoMoveable(guid);
    if (auto* const item = dynamic_cast<MonoMove*>(view))
        item->OnItemMoving(move);
    else if (auto* const food = dynamic_cast<MonoHugeFood*>(view))
        food->OnMoving(move);
}

void ViewEventHandlers::OnPlayerChangeState(int guid, PlayerStateType stateType, bool show)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->OnChangeState(stateType, show);
}

// The body stands in this source file, so its instances come from the constructor's uses with
// bool, int and float. Another value type needs its own event and its own On line there, as well
// as a PlayAnimator that accepts it.
template <class Value>
void ViewEventHandlers::OnPlayerPlayAnimator(int guid, std::string_view name, int animatorType, Value value)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->PlayAnimator(name, animatorType, value);
}

// NPCs have their own handler because the lookup asks for MonoNpc instead of MonoPlayer. Only bool
// values are supported on this path.
void ViewEventHandlers::OnNpcPlayAnimator(int guid, std::string_view name, int animatorType, bool value)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoNpc>(guid))
        view->PlayAnimator(name, animatorType, value);
}

// The state travels as an int and is cast unchecked, so the sender must use the values of
// NpcState.
void ViewEventHandlers::OnNpcChangeState(int guid, int state)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoNpc>(guid))
        view->ChangeNpcState(static_cast<NpcState>(state));
}

// The first argument is fixed, so only layer 1 is affected: true sends (1, 1) and false sends (1,
// 0).
void ViewEventHandlers::OnPlayerSetAnimatorUpperBody(int guid, bool on)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->PlayAnimatorLayer(1, on ? 1 : 0);
}

void ViewEventHandlers::OnPlayerExitState(int guid, bool value)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->ExitState(value);
}

void ViewEventHandlers::OnPlayerClickEnd(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->UpdateState();
}

void ViewEventHandlers::WolfCut(int guid, bool start)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->WolfCut(start);
}

// The station in the event is ignored: the speed goes to the chef's current action, whichever
// station it belongs to.
void ViewEventHandlers::OnCutSpeedSync(int guid, int /*stationGuid*/, FP speed)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->AdjustCurrentSpeed(speed);
}

// Both times stay in fixed point, and the place of rebirth is already known at death. The trigger
// type is cast from an int without a check, so it must be a valid DeathTriggerType. The return
// itself comes later through OnPlayerRebornHandle, which brings its own position.
void ViewEventHandlers::OnPlayerDeathHandle(int guid, int triggerType, FP deathTime, FP resurrectionTime,
                                            FPVector rebornPosition)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->OnDeathHandle(static_cast<DeathTriggerType>(triggerType), deathTime, resurrectionTime, rebornPosition);
}

void ViewEventHandlers::OnPlayerRebornHandle(int guid, FPVector rebornPosition)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoPlayer>(guid))
        view->OnRebornHandle(rebornPosition);
}

} // namespace brigade
