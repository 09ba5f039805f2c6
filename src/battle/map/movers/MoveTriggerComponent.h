#pragma once

#include "battle/map/movers/MoveComponent.h"
#include "events/EventBus.h"

namespace brigade
{

class DataMoveObjectTrigger;
class Order;
class StationCustomer;
struct StateInfo;
struct TriggerMoveGroup;

/// A mover that waits for a served order or for a chef on its footboard. Its state selects the runs of each move, and
/// each move sets the next state. Triggers queue up.
class MoveTriggerComponent final : public MoveComponent
{
public:
    /// Without rows it ignores all triggers.
    MoveTriggerComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record,
                         std::vector<const DataMoveObjectTrigger*> rows);

    MoveTriggerComponent* AsTrigger() override { return this; }
    StationState GetStationState() const { return mStationState; }

    /// Back to the first state; queued triggers stay.
    void RoundReset() override;
    /// Stops listening to served orders.
    void Reset() override { mServedOrders = {}; }

    /// Queues the row's group of that key.
    void OnTrigger(const DataMoveObjectTrigger& row, const std::string& key);
    /// Triggers the first row of the serving chef's team.
    void OnFinishOrderHandler(Order* order, StationCustomer* station, int score, Player* chef);
    /// The moving item tells of the chefs that touch it; on a footboard they trigger the first row.
    void OnFootboardContactCreated(const Player* chef);
    /// When the last chef leaves before the monitor time is over, nothing moves.
    void OnFootboardCollisionEnded(const Player* chef);

private:
    void Idle(FP deltaTime) override;
    void BeforeStart(FP deltaTime) override;
    void Before(FP deltaTime) override;
    void BeforeEnd(FP deltaTime) override;
    void Moving(FP deltaTime) override;
    void MoveEnd(FP deltaTime) override;
    void OnContactsRenewal(bool isPassable) override;

    void WaitFor(FP duration, FP deltaTime, MoveState next);
    /// Prepares that run of the move; false when there is none.
    bool GetNextPathInfo(size_t index);
    TriggerType GetTriggerType() const;

    std::vector<const DataMoveObjectTrigger*> mRows;
    StationState mStationState;
    std::vector<const TriggerMoveGroup*> mQueue;
    std::vector<int> mChefs;   ///< on the footboard: a guid for each contact
    std::vector<int> mRenewed; ///< the same, for contacts that mRenewalStep finds anew
    int mRenewalStep = 0;
    std::vector<int> mCallers; ///< who touched the raised platform's side, and will trigger it when they step on
    const StateInfo* mMove = nullptr;
    size_t mRunIndex = 0;
    FP mRunDelay;
    FP mWaited;
    Subscription mServedOrders;
};

} // namespace brigade
