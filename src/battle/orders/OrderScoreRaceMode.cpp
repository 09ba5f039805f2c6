/*
 * Scores serves and charges time-outs for the score race; a timed-out order stays in its team's
 * list, but at the back.
 */
#include "battle/orders/OrderScoreRaceMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/statistics/GameInfoRecorder.h"

#include "element.pb.h"

namespace brigade
{

void OrderScoreRaceMode::Init(int battleId)
{
    OrderBaseMode::Init(battleId);
    EvolutionManager::LogTrack(TraceId::ScoreRaceBookInit, battleId);
}

void OrderScoreRaceMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    // The gain is read once up front, and the order is removed only after the recorder and the
    // announcements have used it. The chef's team scores, while the order's own team gets the
    // refill.
    const OrderGain gain = order->GetGain(player, hasPlate);
    ShowPoints(player, table, gain.value, gain.tips);
    AddScore(player->GetTeam(), player, gain.Total());
    AnnounceServe(player, table, order, gain.Total());
    AnnounceTips(player, gain.tips);
    AnnounceServeToConditions(player, order);

    GameInfoRecorder* const recorder = GameInfoRecorder::Instance();
    recorder->RecordPlayerFinishOrder(player, order, gain.tips, gain.Total(), food);
    RecordScoreTime(player, gain.Total());
    recorder->OBShowTip(player->GetRoomPlayer(), order->Formula()->order_icon(), gain.Total().AsInt());

    RefillAndRemove(order->GetTeam(), player, order);
}

void OrderScoreRaceMode::OnOrderTimeOut(Order* order)
{
    OrderBaseMode::OnOrderTimeOut(order);
    EvolutionManager::LogTrack(TraceId::ScoreRaceBookTimeOut, BattleId(), order->OrderId(), order->GetTeam());
    // With A, B and C listed, a time-out of A leaves B, C, A. Only an order that was really erased
    // is put back, so none is listed twice or added anew.
    if (TeamOrders* const book = FindTeam(order->GetTeam()); book && std::erase(book->orders, order) > 0)
        book->orders.push_back(order);
    ChargeTimeOut(order);
}

} // namespace brigade
