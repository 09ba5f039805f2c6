/*
 * Drives the animation and the progress bar of a rod, shows a model of its catch and gives a hint
 * about orders that need it. The id of the catch and the waiting state may arrive in either order;
 * the model is made once both are there. The hint follows one target order at a time: the first
 * that counts in a round, then the current one whenever the target is finished. A reset subscribes
 * to the orders, and MonoClear cancels that together with the hint and the model.
 */
#include "view/stations/MonoFishingRod.h"

#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "config/DataManager.h"
#include "element.pb.h"
#include "events/EventToView.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "view/base/DB_RES_CONST.h"
#include "view/guide/HighlightArrowFactory.h"

#include <algorithm>

namespace brigade
{

void MonoFishingRod::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    Transform* const mesh = transform->Find("Rig_FishingRod/FishingRod_Mesh");
    mFishingRodMesh = mesh ? &mesh->Object() : nullptr;
    mGuideOpreateRing = PooledObject(DB_RES_CONST::Guide_OpreateRing, transform.Get());
    SetElementId(0);
    FollowOrders();
    // This subscription is held apart from the two that RemoveEvent cancels. A rod that has
    // stopped following the orders therefore starts again when they are cleared away for a new
    // round.
    mNextRound =
        EventManager.Subscribe(EventToView::EVT_REMOVE_ALL_UI_ORDER, Listen<&MonoFishingRod::FollowOrders>(this));
}

void MonoFishingRod::MonoClear()
{
    mNextRound.Cancel();
    RemoveEvent();
    ClearWeakGuide();
    mGuideOpreateRing.Reset();
    mFoodSceneObject.Reset();
    SetElementId(0);
    MonoStation::MonoClear();
}

void MonoFishingRod::Update()
{
    MonoStation::Update();
    const auto* const rod = dynamic_cast<const StationFishingRod*>(LogicSelf());
    // The bar is fed at each update, but only while the rod is working; OnChangeState clears it
    // when the rod goes on to wait or start over.
    if (rod && rod->FishingState() == StationFishingRod::FishingRodState::WORKING)
        ResetProgress(rod->PullProgress(), false);
}

void MonoFishingRod::PutContent(MonoMoveable& content, int /*handler*/, bool top)
{
    ListContent(content, top);
    content.SetParent(AttachPoint.Get(), false);
    content.SetLocalRotation({});
    content.SetMonoParent(this, MonoRoot());
    // The content takes on the light that the rod has at this moment.
    content.SetHighLight(Lighting, false, nullptr);
}

void MonoFishingRod::OnChangeState(int fishingRodState)
{
    using State = StationFishingRod::FishingRodState;
    switch (static_cast<State>(fishingRodState))
    {
    case State::WORKING:
        // The chef has a rod of his own in his hands.
        ChangeAnimation("Work");
        Show(mFishingRodMesh.Get(), false);
        PlayTeamSound(DB_RES_CONST::diaoyu);
        break;
    case State::WAITING:
        ChangeAnimation("Wait");
        Show(mFishingRodMesh.Get(), true);
        ClearProgress();
        GenerateFoodSceneObject();
        // This matters for a model that is kept from before: it comes back to the rod from
        // whatever parent it was last given.
        SetFoodParent(AttachPoint.Get());
        break;
    case State::START:
        ChangeAnimation("Initial");
        Show(mFishingRodMesh.Get(), true);
        ClearProgress();
        SetFoodParent(AttachPoint.Get());
        // The model is hidden and not given back, so the same catch can be shown again without
        // making a new one.
        Show(mFoodSceneObject.Get(), false);
        break;
    default:
        break;
    }
}

void MonoFishingRod::SetElementId(int foodId)
{
    // The same id sent twice counts as a change too, and the next showing makes a new model.
    mElementIdChanged = foodId > 0;
    mElementId = foodId;
    if (foodId <= 0)
        return;

    // A rebuild tells what has bitten only after it has told of the bite.
    const auto* const rod = dynamic_cast<const StationFishingRod*>(LogicSelf());
    if (rod && rod->FishingState() == StationFishingRod::FishingRodState::WAITING)
        GenerateFoodSceneObject();

    // Who comes back in mid-round has missed its first order.
    if (mNewOrders)
        ShowWeakGuide(CurrentOrder());
}

void MonoFishingRod::GenerateFoodSceneObject()
{
    // The mark is read and cleared in one step, so one change makes one model, and calls after
    // that only show it again.
    if (!std::exchange(mElementIdChanged, false))
        return Show(mFoodSceneObject.Get(), true);

    mFoodSceneObject = TakeFoodModel("MonoFishingRod", mElementId, nullptr);
    SetFoodParent(AttachPoint.Get());
}

void MonoFishingRod::SetFoodParent(Transform* parent)
{
    if (!mFoodSceneObject)
        return;

    Transform& food = mFoodSceneObject->GetTransform();
    food.SetParent(parent, false);
    food.SetLocalPosition({});
    food.SetLocalRotation({});
}

void MonoFishingRod::FollowOrders()
{
    // The old target has to go first, or ShowWeakGuide would turn down the first order of the new
    // round. The assignments below renew subscriptions that an earlier order or RemoveEvent has
    // cancelled.
    ClearWeakGuide();
    mNewOrders = EventManager.Subscribe(EventToView::EVT_NEW_ORDER, Listen<&MonoFishingRod::OnNewOrderHandler>(this));
    mFinishedOrders =
        EventManager.Subscribe(EventToView::EVT_ORDER_FINISH, Listen<&MonoFishingRod::OnOrderFinished>(this));
}

void MonoFishingRod::OnNewOrderHandler(Order* order)
{
    // A guest's secret dish comes first, and the hint would give it away.
    if (order && order->Special())
        return;
    // The cancelled subscription also tells SetElementId that the round's first order has been
    // seen. An order skipped above leaves it active, so the next one is still heard.
    mNewOrders.Cancel();
    ShowWeakGuide(order);
}

void MonoFishingRod::OnOrderFinished(Order* order)
{
    // The key holds the team as well as the id, so order 7 of one team does not end the hint for
    // order 7 of the other. An empty target differs from every key, and nothing happens then.
    if (!order || mTargetOrder != OrderKey(order->GetTeam(), order->OrderId()))
        return;

    ClearWeakGuide();
    ShowWeakGuide(CurrentOrder());
}

bool MonoFishingRod::RemoveWeakGuide()
{
    // The flag is asked and not the target, since an order can be followed without a hint on show.
    // Such a target stays, and its finish still leads on to the next order.
    if (!mIsWeakGuideShow)
        return false;

    ClearWeakGuide();
    return true;
}

void MonoFishingRod::RemoveEvent()
{
    mNewOrders.Cancel();
    mFinishedOrders.Cancel();
}

const Order* MonoFishingRod::CurrentOrder() const
{
    std::vector<Order*> orders;
    OrderManager::Instance()->GetOrders(GetBindTeam(), orders);
    if (orders.empty())
        return nullptr;
    // A finished order may still head the list when the news of it arrives. With one finished and
    // one open order the second is returned; a finished order that stands alone is returned
    // itself.
    return orders[0]->HasFinish() && orders.size() > 1 ? orders[1] : orders[0];
}

bool MonoFishingRod::IsCatchNeededBy(const Order& order) const
{
    const auto isMadeOfCatch = [this](int id)
    {
        // A recipe lists elements, which may be prepared forms of the catch, so each is traced
        // back through food_source. With a catch of 12, an element whose food_source is 12
        // matches; an id without a table row does not.
        const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(id);
        return element && element->food_source() == mElementId;
    };
    return order.Formula() && std::ranges::any_of(order.Formula()->element_ids(), isMadeOfCatch);
}

void MonoFishingRod::ShowWeakGuide(const Order* order)
{
    const Player* const self = MoveableManager::Instance()->GetSelfPlayer();
    // A rod without a team counts as everyone's. Without a player of one's own, it is the only
    // kind that gets a hint.
    const bool isOwnRod = GetBindTeam() == Team::NoTeam || (self && self->GetTeam() == GetBindTeam());
    // A target that is already set keeps a second order from replacing it. The stored count is
    // compared with a limit of 3, so 0 to 3 uses still bring the hint and the fourth ends it.
    if (mTargetOrder || !order || !isOwnRod || EngineBattle::Instance()->IsWatched() ||
        PlayerprefsManager::GetInt(PlayerprefsConst::T_FISHING_ROD_USE_NUMBER, 0) > MAX_TRIGGER_NUM)
        return;

    // The order is followed even when it does not need the catch. Otherwise its finish would go
    // unnoticed, and the orders after it would never be looked at.
    mTargetOrder = OrderKey(order->GetTeam(), order->OrderId());
    if (IsCatchNeededBy(*order))
        OnWeakGuide(1);
}

void MonoFishingRod::OnWeakGuide(float time)
{
    mIsWeakGuideShow = true;
    Show(mGuideOpreateRing.Get(), true);
    // The ring comes first, and the arrow takes its place when the timer fires. ClearWeakGuide has
    // to cancel the timer, or a hint taken away in the meantime would come back as an arrow.
    mArrowTimer.Start(time,
                      [this]
                      {
                          Show(mGuideOpreateRing.Get(), false);
                          mHighlightArrow =
                              HighlightArrowFactory::CreateInstance(BindGuid, DB_RES_CONST::Ani_UI_SQFishing_0, false);
                          mHighlightArrow->EnableUpdate();
                      });
}

void MonoFishingRod::ClearWeakGuide()
{
    mIsWeakGuideShow = false;
    mTargetOrder.reset();
    mArrowTimer.Cancel();
    mHighlightArrow.reset();
    Show(mGuideOpreateRing.Get(), false);
}

} // namespace brigade
