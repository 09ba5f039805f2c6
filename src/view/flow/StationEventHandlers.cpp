/*
 * Routes station events to the views that show them. The constructor binds events to handlers, and
 * from then on control enters through the event bus, or directly through the two public lucky cat
 * handlers. A typical handler takes the guid from the event, asks the shared view manager for the
 * view of the expected type and makes one call on it; when the lookup gives null, the event is
 * dropped without being kept for later. A view must therefore be registered before events for its
 * guid arrive. Fishing and flowerpot changes go further and also consult the battle-side manager
 * to reach related stations.
 */
#include "view/flow/StationEventHandlers.h"

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationSpray.h"
#include "battle/orders/Order.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/stations/MonoBonfire.h"
#include "view/stations/MonoCustomer.h"
#include "view/stations/MonoFishingRod.h"
#include "view/stations/MonoFlowerpot.h"
#include "view/stations/MonoHugeFood.h"
#include "view/stations/MonoLuckyCat.h"
#include "view/stations/MonoSakura.h"
#include "view/stations/MonoSlime.h"
#include "view/stations/MonoSlotMachine.h"
#include "view/stations/MonoSpray.h"
#include <algorithm>

namespace brigade
{

// Subscribes with `this`, so the object has to stay at its address while the subscriptions last.
// The views are held by reference and must outlive it too. Each handler's parameters have to fit
// the arguments its event is raised with.
StationEventHandlers::StationEventHandlers(MonoMoveableManager& views) : mViews(views)
{
    On<&StationEventHandlers::OnStationWorkDone>(EventToView::EVT_STATION_WORK_DONE);
    On<&StationEventHandlers::OnPhysicsActiveSync>(EventToView::EVT_SYNC_PHYSICS_ACTIVE);
    On<&StationEventHandlers::OnStationRebornHandle>(EventToView::EVT_STATION_REBORN);

    On<&StationEventHandlers::OnCustomerEatDone>(EventToView::EVT_CUSTOMER_EAT_DONE);
    On<&StationEventHandlers::OnCustomerGetScore>(EventToView::EVT_CUSTOMER_GET_SCORE);
    On<&StationEventHandlers::OnCustomerCasting>(EventToView::EVT_CUSTOMER_CASTING);

    On<&StationEventHandlers::OnBonfireChangeFireLevel>(EventToView::EVT_BONFIRE_LEVEL_CHANGE);
    On<&StationEventHandlers::OnBonfireUpdateProgress>(EventToView::EVT_UPDATE_BONFIRE_PROGRESS);
    On<&StationEventHandlers::OnPlaySlotMachine>(EventToView::EVT_PLAYE_SLOTMACHINE);
    On<&StationEventHandlers::OnSakuraStationState>(EventToView::EVT_SAKURA_STATION_STATE);
    On<&StationEventHandlers::OnHugeFoodChangeState>(EventToView::EVT_HUGE_FOOD_CHANGE_STEATE);
    // Unlike its neighbours, this event comes from the view side (EventViewToView), so the cut
    // animation is triggered by another view and not by the battle.
    On<&StationEventHandlers::OnPlayerCutFood>(EventViewToView::EVT_PLAYER_CUT_FOOD);

    On<&StationEventHandlers::OnShowFishingRodInHandle>(EventToView::EVT_SHOW_FISHING_ROD_IN_HANDLE);
    On<&StationEventHandlers::OnFishingChangeState>(EventToView::EVT_FISHING_CHANGE_STATE);
    On<&StationEventHandlers::OnFishingElementChanged>(EventToView::EVT_FISHING_ELEMENT_CHANGED);
    On<&StationEventHandlers::OnFlowerpotChangeState>(EventToView::EVT_FLOWERPOT_CHANGE_STEATE);

    On<&StationEventHandlers::OnNewLuckyCatOrder>(EventToView::EVT_NEW_LUCKY_CAT_ORDER);
    On<&StationEventHandlers::OnLuckyCatAnimator>(EventToView::EVT_SHOW_LUCKY_CAT_ARM);
    On<&StationEventHandlers::OnLuckyCatSmoke>(EventToView::SHOW_LUCKY_CAT_SMOKE);
    On<&StationEventHandlers::OnLuckyCatCreateFoodSound>(EventToView::SHOW_LUCKY_CAT_CREATE_SOUND);

    On<&StationEventHandlers::OnNewSlime>(EventToView::EVT_SLIME_NEW);
    On<&StationEventHandlers::OnSlimePlayTake>(EventToView::EVT_SLIME_PLAY_TAKE);
    On<&StationEventHandlers::OnSlimePlayDeath>(EventToView::EVT_SLIME_PLAY_DEATH);
    On<&StationEventHandlers::OnSlimeDeath>(EventToView::EVT_SLIME_DEATH);
    On<&StationEventHandlers::OnSlimeBlew>(EventToView::EVT_SLIME_PLAY_BLEW);
    On<&StationEventHandlers::OnSlimeRun>(EventToView::EVT_SLIME_RUN);
}

void StationEventHandlers::OnStationWorkDone(int guid, Team /*team*/)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoStation>(guid))
        view->OnWorkDone();
}

void StationEventHandlers::OnPhysicsActiveSync(int guid, bool active)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoStation>(guid))
        view->SetPhysicsActive(active);
}

// The position is passed on in fixed point, as the battle gave it; any conversion is left to the
// view.
void StationEventHandlers::OnStationRebornHandle(int guid, FPVector rebornPosition)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoStation>(guid))
        view->OnRebornHandle(rebornPosition);
}

void StationEventHandlers::OnCustomerEatDone(int guid)
{
    if (auto* const view = mViews.Find<MonoCustomer>(guid))
        view->OnEatDone();
}

void StationEventHandlers::OnCustomerGetScore(int guid)
{
    if (auto* const view = mViews.Find<MonoCustomer>(guid))
        view->OnGetScore();
}

void StationEventHandlers::OnCustomerCasting(int guid)
{
    if (auto* const view = mViews.Find<MonoCustomer>(guid))
        view->OnCasting();
}

void StationEventHandlers::OnBonfireChangeFireLevel(int guid, int level)
{
    if (auto* const view = mViews.Find<MonoBonfire>(guid))
        view->ChangeWorkingState(level);
}

void StationEventHandlers::OnBonfireUpdateProgress(int guid, FP progress, bool isUp)
{
    // The view is fetched under its base type and then narrowed. dynamic_cast turns both a null
    // pointer and a view of another kind into null, so this single test covers a missing view and
    // a guid that belongs to something other than a bonfire.
    if (auto* const view = dynamic_cast<MonoBonfire*>(mViews.GetMonoMoveable<MonoMoveable>(guid)))
        view->ResetBonfireProgress(progress, isUp);
}

// The span does not own the icons. A view that needs them after this call returns, say for a
// running animation, has to keep its own copy.
void StationEventHandlers::OnPlaySlotMachine(int guid, std::span<const int> icons)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlotMachine>(guid))
        view->BeginSlotMachine(icons);
}

void StationEventHandlers::OnSakuraStationState(int guid, int state, int num)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSakura>(guid))
        view->OnShowEffect(state, num);
}

void StationEventHandlers::OnHugeFoodChangeState(int guid, int state)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoHugeFood>(guid))
        view->OnChangeState(state);
}

void StationEventHandlers::OnPlayerCutFood(int guid)
{
    if (auto* const view = mViews.Find<MonoHugeFood>(guid))
        view->ShowCutAnimation();
}

// Here guid is the chef and stationGuid the rod. Both views are looked up before anything is
// changed, so if either is missing no object is generated that would be left without its parent.
void StationEventHandlers::OnShowFishingRodInHandle(int guid, int stationGuid)
{
    const auto* const chef = mViews.GetMonoMoveable<MonoPlayer>(guid);
    auto* const rod = mViews.GetMonoMoveable<MonoFishingRod>(stationGuid);
    if (!chef || !rod)
        return;
    // Generation comes first, so that the parent is set on the newly generated object and not on
    // whatever the rod held before.
    rod->GenerateFoodSceneObject();
    rod->SetFoodParent(chef->FishingRodNode());
}

// Passes every state to the rod's view, then handles the end of the usage hint, which concerns
// only the START state caused by the watched player. A START by another player, or any other
// state, ends after OnChangeState. The duration in the event is not used.
void StationEventHandlers::OnFishingChangeState(int guid, int state, FP /*durationTime*/, int playerGuid)
{
    auto* const rod = mViews.GetMonoMoveable<MonoFishingRod>(guid);
    if (!rod)
        return;
    rod->OnChangeState(state);
    // The order of these tests matters: RemoveWeakGuide changes the rod as well as answering, so
    // it must come last. Moved forward, it would take the hint away when another player starts
    // fishing. A false answer also ends the method, which keeps the counter below from rising
    // again.
    if (state != static_cast<int>(StationFishingRod::FishingRodState::START) || !mViews.CheckLookPlayer(playerGuid) ||
        !rod->RemoveWeakGuide())
        return;

    // The player has followed the hint: no rod of the team shows it again.
    rod->RemoveEvent();
    // The list comes from the battle side and holds stations, not views, so each one is mapped
    // back to its view by guid. Stations without a view are skipped.
    std::vector<AbstractContainer*> rods;
    MoveableManager::Instance()->GetContainers(ContainerType::FishingRod, rod->GetBindTeam(), rods);
    for (const AbstractContainer* const station : rods)
        if (auto* const other = mViews.GetMonoMoveable<MonoFishingRod>(station->GetGuid()))
        {
            other->RemoveEvent();
            // The answer is ignored here: the first rod has already decided that this use counts,
            // and the others only need their hint gone.
            other->RemoveWeakGuide();
        }
    // Counts once per removed hint, outside the loop, however many rods the team has. With nothing
    // stored, GetInt gives 0 and 1 is written; with 2 stored and three rods on the team, the new
    // value is 3, not 5.
    const char* const key = PlayerprefsConst::T_FISHING_ROD_USE_NUMBER;
    PlayerprefsManager::SetInt(key, PlayerprefsManager::GetInt(key, 0) + 1);
}

void StationEventHandlers::OnFishingElementChanged(int guid, int elementId)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoFishingRod>(guid))
        view->SetElementId(elementId);
}

// Updates the pot first and then the sprays that list it. The two parts are independent: sprays
// are told even if the pot itself has no view.
void StationEventHandlers::OnFlowerpotChangeState(int guid, int state)
{
    if (auto* const pot = mViews.GetMonoMoveable<MonoFlowerpot>(guid))
        pot->OnChangeState(state);

    // The link is stored on the spray, not on the pot, so finding the sprays of a pot means
    // searching them all. There is no break after a match, because several sprays may list the
    // same pot. If pot 7 is in the lists of two sprays, both views receive (7, state).
    for (const AbstractContainer* const station : MoveableManager::Instance()->GetAllContainers(ContainerType::Spray))
    {
        const auto* const spray = As<StationSpray>(station);
        if (!spray || std::ranges::count(spray->FlowerpotList(), guid) == 0)
            continue;
        if (auto* const view = mViews.GetMonoMoveable<MonoSpray>(spray->GetGuid()))
            view->OnFlowerpotChangeState(guid, state);
    }
}

void StationEventHandlers::OnNewLuckyCatOrder(Order* order, int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoLuckyCat>(guid))
        view->OnNewLuckyCatOrder(order);
}

// The team arrives as a plain int and is cast without a range check, so callers, scripts included,
// must pass the value of a Team member.
void StationEventHandlers::OnLuckyCatAnimator(int guid, int team, bool show)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoLuckyCat>(guid))
        view->ShowCatArm(static_cast<Team>(team), show);
}

void StationEventHandlers::OnLuckyCatSmoke(int guid, int target)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoLuckyCat>(guid))
        view->ShowCatSmoke(target);
}

// The event carries no guid, so the sound goes straight to the sound manager and plays even if no
// lucky cat view exists.
void StationEventHandlers::OnLuckyCatCreateFoodSound()
{
    MonoSoundManager::Instance()->PlaySound(MonoLuckyCat::CreateFood, false);
}

// Despite the word new, this creates no view: it acts on a slime view that is already registered
// under the guid.
void StationEventHandlers::OnNewSlime(int guid, int res)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->NewSlime(res);
}

void StationEventHandlers::OnSlimePlayTake(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->PlayTake();
}

void StationEventHandlers::OnSlimePlayDeath(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->PlayDeath();
}

// Separate from OnSlimePlayDeath, which calls PlayDeath. Neither handler calls the other, so the
// sender decides whether both happen and in which order.
void StationEventHandlers::OnSlimeDeath(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->Death();
}

void StationEventHandlers::OnSlimeBlew(int guid)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->Blew();
}

void StationEventHandlers::OnSlimeRun(int guid, bool run)
{
    if (auto* const view = mViews.GetMonoMoveable<MonoSlime>(guid))
        view->Run(run);
}

} // namespace brigade
