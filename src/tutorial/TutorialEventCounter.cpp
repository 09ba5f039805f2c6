/*
 * Listens to battle, logic and view events and turns them into marks in one set, from which
 * conditions take them by event id. Some listeners mark unconditionally, while the ones for served
 * orders and slot pulls filter by chef first. All of it works on the single static counter, so
 * marks arrive only between Init and Clear.
 */
#include "tutorial/TutorialEventCounter.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "tutorial/GameStateHelper.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

TutorialEventCounter TutorialEventCounter::sCounter;

void TutorialEventCounter::Init()
{
    using Self = TutorialEventCounter;
    sCounter.mPreOrder = {};
    // Letting go of the old subscriptions first keeps a repeated Init from hearing each event
    // twice.
    sCounter.mSubscriptions.clear();
    const auto listen = [](auto event, const auto& listener)
    { sCounter.mSubscriptions.push_back(EventManager.Subscribe(event, listener)); };

    listen(EventViewToView::EVT_END_NPC_TALK, Listen<&Self::OnEndNpcTalk>(&sCounter));
    listen(EventToView::EVT_NEW_ORDER, Listen<&Self::Mark<EventToView::EVT_NEW_ORDER, Order*>>(&sCounter));
    listen(EventToView::EVT_PLAYER_OPTION, Listen<&Self::Mark<EventToView::EVT_PLAYER_OPTION, int>>(&sCounter));
    listen(EventToLogic::EVT_FINISH_ORDER, Listen<&Self::OnSendFood>(&sCounter));
    listen(EventToView::EVT_BUTTON_B_DOWN, Listen<&Self::Mark<EventToView::EVT_BUTTON_B_DOWN>>(&sCounter));
    listen(EventViewToView::EVT_END_UI_HIGHLIGHT,
           Listen<&Self::Mark<EventViewToView::EVT_END_UI_HIGHLIGHT>>(&sCounter));
    listen(EventToView::EVT_PLAYER_SLOT, Listen<&Self::OnPlayerSlotEventEmmit>(&sCounter));
}

void TutorialEventCounter::Clear()
{
    ClearEvent();
    sCounter.mSubscriptions.clear();
}

Order* TutorialEventCounter::PreOrder()
{
    return sCounter.mPreOrder.Get();
}

void TutorialEventCounter::OnEndNpcTalk()
{
    Mark<EventViewToView::EVT_END_NPC_TALK>();
    GameStateHelper::PopAndApply();
}

void TutorialEventCounter::OnSendFood(Order* order, Station* /*table*/, int /*score*/, Player* chef)
{
    // An order served by nobody or by another team leaves both the mark and the remembered order
    // as they were, so PreOrder still answers team A's last one.
    if (!chef || chef->GetTeam() != Team::TeamA)
        return;
    Mark<EventToLogic::EVT_FINISH_ORDER>();
    mPreOrder = ObjectHandle(order);
}

void TutorialEventCounter::OnPlayerSlotEventEmmit(int chefGuid)
{
    // The event carries the guid of whichever chef pulled; pulls by chefs that the view does not
    // follow leave no mark.
    if (MonoMoveableManager::Instance()->CheckLookPlayer(chefGuid))
        Mark<EventToView::EVT_PLAYER_SLOT>();
}

} // namespace brigade
