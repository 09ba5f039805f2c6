/*
 * Plays a spin from the click to the served food. TryBeginWork draws the order and its foods at
 * once, keeps their icons for the view and queues their ids. Update then counts the roll down
 * until FinishRoll hands the order over, and PutFood moves the queued foods to the station in
 * front. The settings for the coming spin sit in mLife.next and go back to their defaults when the
 * roll ends.
 */
#include "battle/kitchen/stations/StationSlotMachine.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/Produce.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include <algorithm>

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

void StationSlotMachine::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::SlotStationReset, resId);
    Station::Reset(record, resId);

    const DataSlotMachine* const rules = BattleTables::GetDataSlotMachine(EngineBattle::Instance()->DataStage()->id());
    constexpr int MaxSlots = 1000; // against a damaged table
    // Without a row there are no slots. A count of 5000 is cut to 1000 and one of -3 to 0, so the
    // vectors never get a negative size.
    const int slots = rules ? std::clamp(rules->SlotRefreshFood(), 0, MaxSlots) : 0;
    mFoods.assign(slots, 0);
    mFoodIcons.assign(slots, 0);
}

void StationSlotMachine::Clear()
{
    EvolutionManager::LogTrack(TraceId::SlotStationClear);
    mLife = {};
    mElementQueue.clear();
    Station::Clear();
}

std::span<const int> StationSlotMachine::LastDraw() const
{
    // Reset fills the icons with 0, and a spin writes -1 for a food without an element, so 0 in
    // front means that no spin has filled the row.
    const bool hasSpun = !mFoodIcons.empty() && mFoodIcons.front() != 0;
    return hasSpun ? std::span<const int>(mFoodIcons) : std::span<const int>();
}

void StationSlotMachine::SetNextOrderQuality(int orderQuality, int orderId)
{
    mLife.next.quality = orderQuality;
    mLife.next.orderId = orderId;
}

bool StationSlotMachine::TryBeginWork(Player* player, bool valid)
{
    OrderManager& orders = *OrderManager::Instance();
    if (!CheckSameTeam(player, player->GetGuid()) || mLife.playing || !orders.EnableUseSlotMachine(player->GetTeam()))
        return false;
    // A mere question ends here, before any state changes.
    if (!valid)
        return true;

    mLife.playing = true;
    // Quality and dish are read at the click, but generateOrder only when the roll ends.
    mLife.order = orders.RandomOrderHandle(player->GetTeam(), mFoods, mLife.next.quality, mLife.next.orderId);
    for (size_t slot = 0; slot < mFoods.size(); ++slot)
    {
        const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(mFoods[slot]);
        mFoodIcons[slot] = element ? element->icon() : -1;
        // A food without an element shows as -1 and is not queued.
        if (element)
            mElementQueue.push_back(mFoods[slot]);
    }
    orders.UseSlotMachine(player->GetTeam());
    mLife.rollTime = orders.SlotRefreshTime();

    DispatchEvent(EventToView::EVT_PLAYER_SLOT, player->GetGuid());
    DispatchEvent(EventToView::EVT_PLAYE_SLOTMACHINE, GetGuid(), std::span<const int>(mFoodIcons));
    return true;
}

void StationSlotMachine::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (mLife.playing)
    {
        mLife.rollTime -= deltaTime;
        if (mLife.rollTime <= 0)
            FinishRoll();
    }

    if (mElementQueue.empty())
        mLife.putting = false;
    else if (mLife.putting)
        PutFood();
}

// Update looks at putting after this call, so the first food can go out in the same step.
void StationSlotMachine::FinishRoll()
{
    mLife.playing = false;
    mLife.putting = true;
    if (mLife.next.generateOrder && mLife.order)
        OrderManager::Instance()->OnSlotMachineUpdateOrder(mLife.order->GetTeam(), mLife.order);
    mLife.next = {};
}

void StationSlotMachine::PutFood()
{
    // At most one food leaves per update; while the place in front is missing or full, the queue
    // waits.
    Station* const target = StationInFront();
    if (!target || target->HasContent())
        return;

    const int id = mElementQueue.front();
    mElementQueue.erase(mElementQueue.begin());
    Produce::PutOn(*target, id);
}

bool StationSlotMachine::ShowEmptyHandTips(AbstractContainer* other)
{
    return !OrderManager::Instance()->EnableUseSlotMachine(other->GetTeam()) &&
           ShowTip(other, "SlotMachine_NoCoin_Alert");
}

} // namespace brigade
