/*
 * Moves an object when an order is served or a chef steps on it. Triggers put groups into mQueue;
 * BeforeStart takes the oldest and looks up the move for the current state. Before waits the
 * monitor time once, then BeforeEnd and Moving alternate for each run, and MoveEnd sets the next
 * state and turns to the queue again. For a footboard, mChefs, mRenewed and mCallers together tell
 * a real step onto it from contacts that are merely made anew.
 */
#include "battle/map/movers/MoveTriggerComponent.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/orders/Order.h"
#include "battle/tables/DataMoveObjectTrigger.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"

#include <algorithm>
#include <utility>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

/// The only group of a row that triggers select.
const std::string TriggerKey = "1";

} // namespace

MoveTriggerComponent::MoveTriggerComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record,
                                           std::vector<const DataMoveObjectTrigger*> rows)
    : MoveComponent(moveable, record), mRows(std::move(rows)),
      mStationState(static_cast<StationState>(record.stationstate()))
{
    // Footboard movers do not subscribe, so served orders cannot start them.
    if (GetTriggerType() == TriggerType::PayFood)
        mServedOrders = EventManager.Subscribe(EventToLogic::EVT_FINISH_ORDER,
                                               ListenInStep<&MoveTriggerComponent::OnFinishOrderHandler>(this));
}

void MoveTriggerComponent::RoundReset()
{
    MoveComponent::RoundReset();
    mStationState = static_cast<StationState>(MoveDataList().stationstate());
}

void MoveTriggerComponent::OnTrigger(const DataMoveObjectTrigger& row, const std::string& key)
{
    // Cleared even if no group is found, or Idle would trigger again in each step for the same
    // caller.
    mCallers.clear();
    const TriggerMoveGroup* const group = row.GroupDic().Find(key);
    if (!group)
    {
        Debugger::LogError("Not found trigger data, Key = 1");
        return;
    }
    mQueue.push_back(group);
    // During a move the trigger just waits in the queue, and MoveEnd goes on to it.
    if (CurrMoveState() == MoveState::Idle)
        SetCurrMoveState(MoveState::BeforeStart);
}

void MoveTriggerComponent::OnFinishOrderHandler(Order* /*order*/, StationCustomer* /*station*/, int /*score*/,
                                                Player* chef)
{
    if (!chef)
        return;
    // Rows are searched by their group, which holds the team; the first match wins.
    const auto row = std::ranges::find(mRows, chef->GetTeam(),
                                       [](const auto* each) { return static_cast<Team>(each->DB().group()); });
    if (row != mRows.end())
        OnTrigger(**row, TriggerKey);
}

TriggerType MoveTriggerComponent::GetTriggerType() const
{
    return static_cast<TriggerType>(MoveDataList().triggertype());
}

void MoveTriggerComponent::OnFootboardContactCreated(const Player* chef)
{
    if (!chef || GetTriggerType() != TriggerType::Footboard || mRows.empty())
        return;
    // A chef with two contacts is entered twice, so the end of one does not count as leaving.
    mChefs.push_back(chef->GetGuid());

    // Who was in contact before has not stepped on now.
    const auto renewed = std::ranges::find(mRenewed, chef->GetGuid());
    // Contacts found anew in the step after a renewal use up one entry each and trigger nothing. A
    // chef without an entry, or in any other step, has really stepped on.
    if (renewed != mRenewed.end() && EngineBattle::Instance()->StepCountClient() == mRenewalStep)
        mRenewed.erase(renewed);
    else
        OnTrigger(*mRows.front(), TriggerKey);
}

void MoveTriggerComponent::OnFootboardCollisionEnded(const Player* chef)
{
    if (!chef || GetTriggerType() != TriggerType::Footboard)
        return;
    if (const auto contact = std::ranges::find(mChefs, chef->GetGuid()); contact != mChefs.end())
        mChefs.erase(contact);
    // A renewal in step 10 sets mRenewalStep to 11, so contacts that end during step 10 are being
    // replaced and must not cancel the move.
    const bool isRenewal = EngineBattle::Instance()->StepCountClient() < mRenewalStep;
    // Idle, BeforeStart and Before can still be called off. From BeforeEnd on the move is settled
    // and goes on without a chef.
    if (!mChefs.empty() || isRenewal || CurrMoveState() > MoveState::Before)
        return;
    SetCurrMoveState(MoveState::Idle);
    mQueue.clear();
}

void MoveTriggerComponent::OnContactsRenewal(bool isPassable)
{
    // It may happen twice in one step.
    const int nextStep = EngineBattle::Instance()->StepCountClient() + 1;
    // In step 10 the first call finds an older number and clears the list; a second call finds 11
    // and keeps what the first has gathered.
    if (std::exchange(mRenewalStep, nextStep) != nextStep)
        mRenewed.clear();
    mRenewed.insert(mRenewed.end(), mChefs.begin(), mChefs.end());
    if (!isPassable)
        return;

    // Whoever has called the platform by touching its side is still in contact when he steps on.
    mCallers = mChefs;
    // Riders are on top already, so they are not waiting to step on.
    for (const PhysicsComponent* rider : BindPhysicsComponents())
        std::erase(mCallers, rider->GUID());
}

void MoveTriggerComponent::Idle(FP deltaTime)
{
    MoveComponent::Idle(deltaTime);

    const auto hasSteppedOn = [this](const PhysicsComponent* rider)
    { return std::ranges::find(mCallers, rider->GUID()) != mCallers.end() && !StandsBeside(*rider); };
    // A caller came from mChefs, which is filled only if there are rows, so a first row exists.
    if (std::ranges::any_of(BindPhysicsComponents(), hasSteppedOn))
        OnTrigger(*mRows.front(), TriggerKey);
}

void MoveTriggerComponent::BeforeStart(FP /*deltaTime*/)
{
    if (mQueue.empty())
        return SetCurrMoveState(MoveState::Idle);

    // The state is read when the move starts, not when it was triggered: a queued trigger acts on
    // the state that the move before it has left.
    const StateInfo* const move = mQueue.front()->stateInfoDic.Find(static_cast<int>(mStationState));
    mQueue.erase(mQueue.begin());
    if (!move)
    {
        Debugger::Log("Do nothing without the next data, stationState = S{0}", static_cast<int>(mStationState));
        return SetCurrMoveState(MoveState::Idle);
    }

    mMove = move;
    mRunIndex = 0;
    GetNextPathInfo(0);
    SetCurrMoveState(MoveState::Before);
}

bool MoveTriggerComponent::GetNextPathInfo(size_t index)
{
    // The lists of paths, durations and delays run in parallel, with one entry for each run.
    const bool hasRun = index < mMove->pathIndexList.size();
    const MovePathData* const path = hasRun ? FindPath(mMove->pathIndexList[index]) : nullptr;
    if (!path)
    {
        FinishRun();
        return false;
    }
    InitMove(*path, mMove->durationTimeList[index]);
    mRunDelay = mMove->delayTimeList[index];
    mWaited = 0;
    return true;
}

void MoveTriggerComponent::Before(FP deltaTime)
{
    WaitFor(mMove->monitorTime, deltaTime, MoveState::BeforeEnd);
}

void MoveTriggerComponent::BeforeEnd(FP deltaTime)
{
    WaitFor(mRunDelay, deltaTime, MoveState::Moving);
}

void MoveTriggerComponent::WaitFor(FP duration, FP deltaTime, MoveState next)
{
    // A wait of 250 in steps of 100 ends in the third step. The 50 left over are dropped and do
    // not shorten what follows.
    mWaited += deltaTime;
    if (mWaited < duration)
        return;
    mWaited = 0;
    SetCurrMoveState(next);
}

// A further run goes back to BeforeEnd and not to Before, so its own delay applies but the monitor
// time does not.
void MoveTriggerComponent::Moving(FP deltaTime)
{
    // Unlike a timetable's, the end of a run is noticed in the step after it, and the moving action is never called.
    if (IsRunFinished())
        return SetCurrMoveState(GetNextPathInfo(++mRunIndex) ? MoveState::BeforeEnd : MoveState::MoveEnd);
    DoRotation(deltaTime);
    DoMove(deltaTime);
}

void MoveTriggerComponent::MoveEnd(FP /*deltaTime*/)
{
    // Set before the queue is looked at, since the next BeforeStart selects its move by this
    // state.
    mStationState = static_cast<StationState>(mMove->nextState);
    SetCurrMoveState(mQueue.empty() ? MoveState::Idle : MoveState::BeforeStart);
}

} // namespace brigade
