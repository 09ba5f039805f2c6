/*
 * Takes a dish that fits an order, finishes that order, lets the customer eat for a while and then
 * deals with the plate. CanPut decides with CheckFood whether a dish is welcome; PutContent asks
 * again, starts the meal and calls FinishOrder. Update counts the meal down to FinishEat, which
 * sends the plate home through TryToBornStation or, when Keeps says so, leaves it emptied on the
 * table. mLife.eating ties these together: whatever ends a meal early must clear it, or the
 * countdown goes on for a plate that is gone.
 */
#include "battle/kitchen/stations/StationCustomer.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/PlateReturn.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

constexpr FP EatingTime = 2000;

/// What a customer answers.
constexpr std::string_view OrderedThis = "Battle_Error_Prompt_1";
constexpr std::string_view NeedsPlate = "Battle_Error_Prompt_3";

/// Where a plate goes from a customer table; null when it has nowhere to go.
Station* HomeAfterMeal(const UtensilPlate& plate)
{
    Station* const born = plate.BornStation();
    if (!born)
        return nullptr;
    if (born->GetContainerType() == ContainerType::Sink || born->GetContainerType() == ContainerType::PlateTable)
        return born;

    // A plate born elsewhere goes to the first Sink of its birthplace's team, else to the first
    // PlateTable, and back to its birthplace only if nothing stands there.
    for (const ContainerType type : {ContainerType::Sink, ContainerType::PlateTable})
    {
        if (AbstractContainer* const stack = MoveableManager::Instance()->GetFirstContainer(type, born->GetTeam()))
            return As<Station>(stack);
    }
    return born->HasContent() ? nullptr : born;
}

} // namespace

void StationCustomer::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::CustomerTableReset, resId);
    Station::Reset(record, resId);

    mLife.customerId = GameRoom::Instance()->CustomerID;
    const auto& customers = EngineBattle::Instance()->DataStage()->customer_id_array();
    // The room's customer has precedence; an id of 0 means that none is set, and it stays 0 if the
    // stage lists none either.
    if (mLife.customerId == 0 && !customers.empty())
    {
        EvolutionManager::LogTrack(TraceId::CustomerTableDrawCustomer, 0);
        mLife.customerId = customers[RandomManager::Instance()->Range(0, customers.size(), GetTeam())];
    }
}

void StationCustomer::Clear()
{
    EvolutionManager::LogTrack(TraceId::CustomerTableClear);
    mLife = {};
    Station::Clear();
}

void StationCustomer::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (!mLife.eating)
        return;

    mLife.waitEatingTime -= deltaTime;
    if (mLife.waitEatingTime <= 0)
        FinishEat();
}

Order* StationCustomer::CheckFood(const Food* food, Team team) const
{
    // In a CustomerRace the order is looked up by table, and the team plays no part. Null means
    // that the food fits no order.
    if (EngineBattle::Instance()->GetFightMode() == FightMode::CustomerRace)
        return OrderManager::Instance()->CheckFoodByStation(this, food);
    return OrderManager::Instance()->CheckFood(food, team);
}

bool StationCustomer::CanPut(AbstractMoveable* content, int handler)
{
    if (mLife.notAccept || !Station::CanPut(content, handler))
        return false;

    Food* const food = PlateReturn::DishOn(content);
    const AbstractMoveable* const server = MoveableManager::Instance()->GetMoveable(handler);
    if (!food || !server)
        return false;

    // Judged by the team of whoever brings the dish, not by the table's own. A refused dish is
    // announced too, with accepted false.
    const bool accepted = CheckFood(food, server->GetTeam()) != nullptr;
    // Robots and skills learn from what is offered, but not from what an onlooker only asks.
    if (SimulationScope::MayChangeBattle() && !LatticeReadOnlyScope::IsActive())
        EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_SERVE, server->GetTeam(), food, accepted);
    return accepted;
}

bool StationCustomer::CanExchange(AbstractMoveable* content, int handler)
{
    if (mLife.notAccept || !Station::CanExchange(content, handler))
        return false;

    const Food* const food = PlateReturn::DishOn(content);
    const AbstractMoveable* const server = MoveableManager::Instance()->GetMoveable(handler);
    return food && server && CheckFood(food, server->GetTeam());
}

bool StationCustomer::CanTakeOut(AbstractMoveable* content, bool exchange)
{
    // Only a plate may be taken out, not a bare dish. An exchange may have it in whatever state;
    // otherwise it must be dirty.
    const auto* const plate = As<UtensilPlate>(GetTopContent());
    if (!plate || (content && content != plate))
        return false;
    return exchange || plate->GetPlateState() == PlateState::Dirty;
}

bool StationCustomer::CheckMultiContainer() const
{
    const auto* const plate = As<UtensilPlate>(GetTopContent());
    // A plate due to go home does not block the table, because PutContent sends it off before it
    // adds the new content.
    return plate && !Keeps(*plate);
}

void StationCustomer::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::CustomerTablePutContent, handler, top);
    // Must come before the base call, while the old plate is still the top content that this looks
    // at. It also cuts short a meal that is still going on.
    TryToBornStation();
    Station::PutContent(content, handler, top);

    auto* const chef = MoveableManager::Instance()->Get<Player>(handler);
    Food* const food = PlateReturn::DishOn(content);
    // Only a Player can start a meal; content from another handler just lies on the table.
    Order* const order = chef && food ? CheckFood(food, chef->GetTeam()) : nullptr;
    if (!order)
        return;

    mLife.eating = true;
    mLife.waitEatingTime = EatingTime;
    // With acceptWithoutScore the customer still eats, but the order is not finished and no score
    // is announced.
    if (!mLife.acceptWithoutScore)
        FinishOrder(chef, content->Is<UtensilPlate>(), food, order);
}

void StationCustomer::FinishOrder(Player* player, bool onPlate, Food* food, Order* order)
{
    OrderManager::Instance()->FinishOrder(player, this, order, food, onPlate);
    MoveableManager::Instance()->FinishOrder(player->GetTeam());
    GameInfoRecorder::Instance()->RecordRobToServe(food, player);
    DispatchEvent(EventToView::EVT_CUSTOMER_GET_SCORE, GetGuid());
}

void StationCustomer::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::CustomerTableTakeContent, handler);

    // A plate that is taken in mid-meal must not go home as well: it would be in two places.
    if (auto* const plate = As<UtensilPlate>(GetTopContent()); plate && mLife.eating)
        EatUp(*plate);
    Station::TakeContent(content, handler);
}

void StationCustomer::ClearContent()
{
    EvolutionManager::LogTrack(TraceId::CustomerTableClearContent);
    mLife.eating = false;
    Station::ClearContent();
}

void StationCustomer::FinishEat()
{
    // False means that there is no plate to send, or one that this table keeps; the latter is
    // emptied where it stands.
    if (TryToBornStation())
        return;
    if (auto* const plate = As<UtensilPlate>(GetTopContent()))
        EatUp(*plate);
}

void StationCustomer::EatUp(UtensilPlate& plate)
{
    PlateReturn::Empty(plate);
    mLife.eating = false;
    DispatchEvent(EventToView::EVT_CUSTOMER_EAT_DONE, GetGuid());
}

bool StationCustomer::TryToBornStation()
{
    auto* const plate = As<UtensilPlate>(GetTopContent());
    if (!plate || Keeps(*plate))
        return false;

    // Cleared before the plate moves: while it is set, TakeContent empties the plate and reports
    // the end of the meal, which is reported below already.
    mLife.eating = false;
    PlateReturn::Send(*plate, *this, HomeAfterMeal(*plate));
    DispatchEvent(EventToView::EVT_CUSTOMER_EAT_DONE, GetGuid());
    return true;
}

bool StationCustomer::Keeps(const UtensilPlate& plate) const
{
    const Station* const born = plate.BornStation();
    // A plate that needs washing stays for its own team to fetch. At a table of Team::NoTeam, a
    // plate born at a team's station is not kept.
    return plate.NeedWash() && born && born->GetTeam() == GetTeam();
}

void StationCustomer::ShowTips(AbstractContainer* other)
{
    if (mLife.notAccept || EngineBattle::Instance()->GetFightMode() == FightMode::CustomerRace || !other->HasContent())
        return;

    if (CheckRestrict(other->GetGuid()))
        return ShowDialogTip(other, "prompt_cannot_handin");
    if (!CheckInsideSameTeam(other, 0))
        return ShowDialogTip(other, "Battle_Error_Prompt_2");

    auto* const food = As<Food>(other->GetInsideContent());
    // Garbage goes into neither record: it is not an order that lacks a plate, nor a wrong order.
    const bool isDish = food && !food->CheckGarbage();
    const bool needsPlate = isDish && IsOrderedWithoutPlate(*food, other->GetTeam());
    if (needsPlate)
        GameInfoRecorder::Instance()->RecordOrderNeedPlate(As<Player>(food->GetRoot()));
    else if (isDish)
        GameInfoRecorder::Instance()->RecordErrorOrder(As<Player>(food->GetRoot()));
    // At a team's table the answer ends here; at a shared one it is left to AnswerAtSharedTable,
    // after the error event.
    if (needsPlate && GetTeam() != Team::NoTeam)
        return ShowDialogTip(other, NeedsPlate);

    DispatchEvent(EventToView::EVT_ERROR_ORDER_TIPS);
    const Order* const wanted = OrderManager::Instance()->GetFirstOrder(this);
    if (wanted)
    {
        DispatchEvent(EventToView::EVT_SHOW_DIALOG_IMAGE_TIPS, other->GetGuid(), GetGuid(), OrderedThis,
                      wanted->Formula()->order_icon());
    }
    if (GetTeam() == Team::NoTeam && BattleDef::EventEnable)
        AnswerAtSharedTable(*other, needsPlate, wanted != nullptr);
}

bool StationCustomer::IsOrderedWithoutPlate(Food& food, Team chefTeam) const
{
    // A dish already on a plate cannot be lacking one, whatever the orders say.
    if (As<UtensilPlate>(food.Parent()))
        return false;
    // HasOrder also sorts the food's elements: at a shared table that would change the hash of recorded battles.
    return GetTeam() == Team::NoTeam ? CheckFood(&food, chefTeam) != nullptr
                                     : OrderManager::Instance()->HasOrder(GetTeam(), food.ElementIds());
}

void StationCustomer::AnswerAtSharedTable(const AbstractContainer& other, bool needsPlate, bool hasShownOrder) const
{
    // Straight to the view bus: other clients trace nothing here.
    const std::span<Order* const> orders = OrderManager::Instance()->GetOrders(other.GetTeam());
    // The missing plate has precedence. Otherwise the first order of the chef's team is pictured,
    // but only if ShowTips has shown none.
    if (needsPlate)
        EventManager.DispatchEvent(EventToView::EVT_SHOW_DIALOG_TIPS, other.GetGuid(), GetGuid(), NeedsPlate);
    else if (!hasShownOrder && !orders.empty())
        EventManager.DispatchEvent(EventToView::EVT_SHOW_DIALOG_IMAGE_TIPS, other.GetGuid(), GetGuid(), OrderedThis,
                                   orders.front()->Formula()->order_icon());
}

} // namespace brigade
