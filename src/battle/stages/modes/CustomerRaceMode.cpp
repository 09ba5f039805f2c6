/*
 * Runs a race as a series of timed rounds. A round ends when its clock runs out in Update or when
 * a special order is served. Both paths either finish the race or, with mFlagRoundDone raised, set
 * three timers that lead to the reset and the next round. The flag stays up until
 * PrepareNextRound, so nothing in the pause can schedule a second set.
 */
#include "battle/stages/modes/CustomerRaceMode.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/MoveableManager.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

namespace
{

int RevealedElements(const Order& order, Team team)
{
    // Two of three entries give 2, but three of three give AllElements instead of 3. An empty
    // array also gives AllElements, as 0 equals 0.
    const auto count = std::ranges::count(order.TeamArray(), team);
    return count == std::ssize(order.TeamArray()) ? WinCustomer::AllElements : static_cast<int>(count);
}

} // namespace

CustomerRaceMode::CustomerRaceMode() : RankedRaceMode({"Rank_Mode2_Enter", "Rank_Mode2_Finish", "Rank_Mode2_Win"})
{
}

void CustomerRaceMode::Initialize(const DataFormula* data)
{
    RankedRaceMode::Initialize(data);
    mRounds = static_cast<const DataCustomerRace*>(data)->Round();
    AddEventListener(EventToLogic::EVT_FINISH_SPECIAL_ORDER, ListenInStep<&CustomerRaceMode::FinishSpecialOrder>(this));
    LogEnter();
}

void CustomerRaceMode::Update(FP deltaTime)
{
    RankedRaceMode::Update(deltaTime);
    // While the clock stays below 1, the flag keeps further steps from ending the round again.
    if (Seconds() < 1 && !mFlagRoundDone)
        SetRoundDone();
}

void CustomerRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::CustomerRaceModeClear);
    RankedRaceMode::Clear();
    mFlagRoundDone = false;
    mRounds = 0;
    mCurrentRound = 1;
}

void CustomerRaceMode::FinishSpecialOrder(Team team, Order* specialOrder, uint64_t playerId)
{
    GameInfoRecorder::Instance()->RecordWinCustomer(playerId, team, ElapsedTime(), Seconds(),
                                                    RevealedElements(*specialOrder, team), mCurrentRound);

    // Integer division makes this a strict majority: of 3 rounds the second win decides (2 > 1),
    // of 4 the third (3 > 2). The last round ends the race whatever the score.
    if (TeamManager::Instance()->GetScore(team) > mRounds / 2 || mCurrentRound == mRounds)
        SetDone();
    else if (!std::exchange(mFlagRoundDone, true)) // a dish served between two rounds only scores
        InitEndRoundPromise();
}

void CustomerRaceMode::SetRoundDone()
{
    mFlagRoundDone = true;
    if (mCurrentRound < mRounds)
        InitEndRoundPromise();
    else
        SetDone();
}

void CustomerRaceMode::InitEndRoundPromise()
{
    DispatchEvent(EventToView::EVT_TIME_UP);
    MoveableManager::Instance()->StopPlayerUpdate(true);

    // The three delays all count from now, so the steps fall at 3000, 3500 and 4500 ms.
    EngineBattle& engine = *EngineBattle::Instance();
    engine.AddTimer(RoundEndTime, [] { DispatchEvent(EventToView::EVT_PREPARE_RESET_STAGE_STATUS); });
    engine.AddTimer(RoundEndTime + PrepareRoundAnimTime, [this] { RequestReset(); });
    engine.AddTimer(RoundEndTime + PrepareRoundAnimTime + WaitEndRoundAnim, [this] { StartNextRound(); });
}

void CustomerRaceMode::PrepareNextRound()
{
    ++mCurrentRound;
    SetSeconds(DataRace()->BattleTime());
    mFlagRoundDone = false;
}

void CustomerRaceMode::RequestReset() const
{
    // A race that was decided in this very step must keep its request to end, which comes only once.
    if (!CheckDone())
        EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagReset);
}

void CustomerRaceMode::StartNextRound()
{
    // Renews the clock together with the flag; a lowered flag over a spent clock would let the
    // next Update end the new round at once.
    PrepareNextRound();
    MoveableManager::Instance()->StopPlayerUpdate(false);
    DispatchEvent(EventToView::EVT_BATTLE_RUNNING);
    EventManager.DispatchEvent(EventToLogic::EVT_END_RESET_STAGE_STATUS);
    OrderManager::Instance()->PrepareOrder();
}

} // namespace brigade
