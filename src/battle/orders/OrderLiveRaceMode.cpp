/*
 * Builds one sequence of dishes on demand and remembers it, so the same position gives the same
 * dish whoever asks. A serve records and announces its gain, sends a view event for the table, and
 * ends with the refill and removal.
 */
#include "battle/orders/OrderLiveRaceMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToView.h"

namespace brigade
{

void OrderLiveRaceMode::Init(int battleId)
{
    OrderBaseMode::Init(battleId);
    EvolutionManager::LogTrack(TraceId::LiveRaceBookInit, battleId);
}

void OrderLiveRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::LiveRaceBookClear);
    OrderBaseMode::Clear();
    EvolutionManager::LogTrack(TraceId::LiveRaceBookCleared, BattleId());
    mSequence.clear();
}

const RES::SingleOrderConfig* OrderLiveRaceMode::GetFormula(int nextIdx)
{
    // Positions start at 1. With two entries stored, a request for 4 draws positions 3 and 4 and
    // returns the last. If a draw fails, the earlier entries stay and a later call resumes at the
    // missing position.
    while (std::ssize(mSequence) < nextIdx)
    {
        const auto* entry = GenerateNextFormula(static_cast<int>(mSequence.size()) + 1, Team::TeamA);
        if (!entry)
            return nullptr;
        mSequence.push_back(entry);
    }
    return nextIdx > 0 ? mSequence[nextIdx - 1] : nullptr;
}

void OrderLiveRaceMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    const OrderGain gain = order->GetGain(player, hasPlate);
    GameInfoRecorder::Instance()->RecordPlayerFinishOrder(player, order, 0, gain.Total(), food);
    AnnounceTips(player, gain.tips);
    AnnounceServe(player, table, order, 0);
    AnnounceServeToConditions(player, order);
    DispatchEvent(EventToView::EVT_TOWARD_TO_PLATE_STATION, table->GetGuid());
    // The refill goes to the order's team, which is read before the order is removed.
    RefillAndRemove(order->GetTeam(), player, order);
}

} // namespace brigade
