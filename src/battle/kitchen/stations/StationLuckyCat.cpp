/*
 * Runs a station that orders a dish for itself and rewards the side that delivers it. Update
 * counts the wait and AskForDish puts an order into the PVE book; PutContent recognises a matching
 * dish, and FinishOrder grants the chef's side a number of batches. Later Updates spend these
 * through UpdateReward and CreateFood, which fill that side's free output stations. AfterInit has
 * to find those outputs first, and the wait for an order runs only while none is out.
 */
#include "battle/kitchen/stations/StationLuckyCat.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/PlateReturn.h"
#include "battle/kitchen/stations/Produce.h"
#include "battle/kitchen/utensils/RebornManager.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"
#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

int TeamOfSide(size_t side)
{
    return static_cast<int>(side == 0 ? Team::TeamA : Team::TeamB);
}

} // namespace

void StationLuckyCat::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::LuckyCatReset, resId);
    Station::Reset(record, resId);

    DataManager& tables = *DataManager::Instance();
    mLife.canAsk = true;
    mLife.orderInterval = tables.GetBattleOptionNumerator(RES::BATTLE_OPTION_CLIENT_TYPE_LUCKY_CAT_ORDER_TIME);
    mLife.config = Produce::RequiredListOf(*this);
    // Without a config batchesPerReward stays 0, so a finished order grants nothing and
    // UpdateReward returns before it reads the config.
    if (!mLife.config)
        return;

    const int rewardTime = tables.GetBattleOptionNumerator(RES::BATTLE_OPTION_CLIENT_TYPE_LUCKY_CAT_CREATE_FOOD_TIME);
    const auto [whole, rest] = Produce::IntervalsIn(rewardTime, *mLife.config);
    // A started interval counts as a full batch: 3 whole intervals and a rest give 4 batches, 3
    // without a rest give 3.
    mLife.batchesPerReward = whole + (rest != 0 ? 1 : 0);
}

void StationLuckyCat::Clear()
{
    EvolutionManager::LogTrack(TraceId::LuckyCatClear);
    mLife = {};
    for (std::vector<int>& outputs : mOutputs)
        outputs.clear();
    Station::Clear();
}

// Turns the square keys of the map into guids, so the other stations have to exist by now. An
// unknown key is logged and left out. The lists are emptied first, so a repeated call adds no
// duplicates.
void StationLuckyCat::AfterInit()
{
    for (size_t side = 0; side < Sides; ++side)
    {
        mOutputs[side].clear();
        for (const auto& square : side == 0 ? PbMapStation()->team_a_convey() : PbMapStation()->team_b_convey())
        {
            if (const Station* const output = MoveableManager::Instance()->GetStationByKey(square.key()))
                mOutputs[side].push_back(output->GetGuid());
            else
                Debugger::LogError("Lucky cat {0} names an unknown station {1}.", Key(), square.key());
        }
    }
}

void StationLuckyCat::Rebuild2()
{
    Station::Rebuild2();
    for (size_t side = 0; side < Sides; ++side)
    {
        if (mLife.rewards[side].batches > 0)
            DispatchEvent(EventToView::EVT_SHOW_LUCKY_CAT_ARM, GetGuid(), TeamOfSide(side), true);
    }

    const OrderPVEMode* const book = OrderManager::Instance()->PveMode();
    if (Order* const order = mLife.hasOrder && book ? book->GetLuckCatOrder(GetGuid()) : nullptr)
        DispatchEvent(EventToView::EVT_NEW_LUCKY_CAT_ORDER, order, GetGuid());
}

void StationLuckyCat::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (mLife.canAsk && !mLife.hasOrder)
    {
        // Stays at 0 while an order is out, because AskForDish resets it and only this branch adds
        // to it; ShowTips relies on that.
        mLife.waitOrderTime += deltaTime;
        if (mLife.waitOrderTime >= mLife.orderInterval)
            AskForDish();
    }

    bool created = false;
    // The |= does not short-circuit, so both sides advance in each tick, and one sound is enough
    // when both get food.
    for (size_t side = 0; side < Sides; ++side)
        created |= UpdateReward(side, deltaTime);
    if (created)
        DispatchEvent(EventToView::SHOW_LUCKY_CAT_CREATE_SOUND);
}

void StationLuckyCat::AskForDish()
{
    // Each step hands null on, so one test at the end catches a missing book, dish, formula or
    // order. A failure stops the asking until the next Reset, or the lookup and its error would
    // repeat in each tick.
    OrderPVEMode* const book = OrderManager::Instance()->PveMode();
    const auto* const dish = book ? book->GenerateNextFormula(1, Team::NoTeam) : nullptr;
    const auto* const formula = dish ? DataManager::Instance()->Get<RES::PB_Formula>(dish->order_id()) : nullptr;
    Order* const order = formula ? book->GenerateLuckyCatOrder(formula, this) : nullptr;
    if (!order)
    {
        Debugger::LogError("The stage has no dish for lucky cat {0}.", Key());
        mLife.canAsk = false;
        return;
    }

    DispatchEvent(EventToView::EVT_NEW_LUCKY_CAT_ORDER, order, GetGuid());
    mLife.waitOrderTime = 0;
    mLife.hasOrder = true;
}

bool StationLuckyCat::UpdateReward(size_t side, FP deltaTime)
{
    Reward& reward = mLife.rewards[side];
    if (reward.batches <= 0)
        return false;

    // Tested before the tick is added: with an interval of 1000 and ticks of 100, a wait that
    // starts at 0 serves on the 11th tick and then on every 10th after it. If no output is free,
    // the batch is kept and tried again in the next tick.
    const bool created = reward.waitTime >= mLife.config->IntervalTime() && CreateFood(mOutputs[side]);
    if (created)
    {
        reward.waitTime = 0;
        if (--reward.batches == 0)
            DispatchEvent(EventToView::EVT_SHOW_LUCKY_CAT_ARM, GetGuid(), TeamOfSide(side), false);
    }
    reward.waitTime += deltaTime;
    return created;
}

bool StationLuckyCat::CreateFood(std::span<const int> outputs)
{
    // A side without outputs counts as served, so its batches still run out and the arm comes
    // down.
    bool created = outputs.empty();
    for (const int guid : outputs)
    {
        auto* const output = MoveableManager::Instance()->Get<Station>(guid);
        // Occupied stations miss this batch: with 1 of 3 free, a single food uses it up.
        if (!output || output->HasContent())
            continue;
        Produce::PutOn(*output, mLife.config->GetRandomFoodId(GetTeam()));
        DispatchEvent(EventToView::SHOW_LUCKY_CAT_SMOKE, GetGuid(), guid);
        created = true;
    }
    return created;
}

Order* StationLuckyCat::CheckFood(const Food* food) const
{
    return food ? OrderManager::Instance()->CheckLuckCatFood(GetGuid(), food) : nullptr;
}

bool StationLuckyCat::CanPut(AbstractMoveable* content, int handler)
{
    return Station::CanPut(content, handler) && MoveableManager::Instance()->GetMoveable(handler) &&
           CheckFood(PlateReturn::DishOn(content));
}

void StationLuckyCat::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::LuckyCatPutContent, handler, top);
    // Has to precede the base call: it sends off a plate that still lies here, and afterwards it
    // would take the new one.
    SendPlateHome();
    Station::PutContent(content, handler, top);

    const auto* const chef = MoveableManager::Instance()->Get<Player>(handler);
    // Checked while the dish is still here, since FinishOrder sends the plate away.
    if (chef && CheckFood(PlateReturn::DishOn(content)))
        FinishOrder(*chef);
}

void StationLuckyCat::FinishOrder(const Player& player)
{
    OrderManager::Instance()->FinishLuckyCatOrder(GetGuid());
    SendPlateHome();
    // Assigned, not added: with 4 batches per reward and 1 left over, the side has 4, not 5. A
    // chef outside TeamA counts for side 1.
    mLife.rewards[player.GetTeam() == Team::TeamA ? 0 : 1].batches = mLife.batchesPerReward;
    mLife.hasOrder = false;

    DispatchEvent(EventToView::EVT_FINISH_LUCKY_CAT_ORDER);
    DispatchEvent(EventToView::EVT_SHOW_LUCKY_CAT_ARM, GetGuid(), static_cast<int>(player.GetTeam()), true);
    GameInfoRecorder::Instance()->RecorderLuckyCat(player.PlayerId());
}

void StationLuckyCat::SendPlateHome()
{
    auto* const plate = As<UtensilPlate>(GetTopContent());
    if (!plate)
        return;

    Station* const born = plate->BornStation();
    PlateReturn::Send(*plate, *this, born ? RebornManager::CheckPlateBornStation(*born, born->GetTeam()) : nullptr);
}

void StationLuckyCat::ShowTips(AbstractContainer* other)
{
    // A wait above 0 means that no order is out. This also holds after AskForDish has given up, as
    // the wait then keeps its value.
    if (mLife.waitOrderTime > 0)
        return ShowDialogTip(other, "Tips_PlutusCat_none");

    auto* const food = As<Food>(other->GetInsideContent());
    if (food && !food->CheckGarbage() && !OrderManager::Instance()->HasOrder(GetGuid(), food->ElementIds()))
        ShowDialogTip(other, "Tips_PlutusCat_Wrong");
}

} // namespace brigade
