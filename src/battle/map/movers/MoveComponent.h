#pragma once

#include "battle/map/movers/MovePathData.h"

#include <functional>
#include <span>
#include <string>

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class AreaData;
class DropImitateComponent;
class MoveTriggerComponent;
class PhysicsComponent;
class Player;

/// Drives one battle object along the paths of its map record, and carries passengers and block areas with it. When to
/// move is the matter of the subclasses, through one hook for each phase. Times are milliseconds.
class MoveComponent
{
public:
    /// The record must live as long as the battle.
    MoveComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record);
    virtual ~MoveComponent() = default;
    MoveComponent(const MoveComponent&) = delete;
    MoveComponent& operator=(const MoveComponent&) = delete;

    /// The object that is driven; null once it has been released.
    AbstractMoveable* BindMoveable() const;
    /// The name by which other map records refer to the mover.
    const std::string& BindObjectKey() const;
    const PB_MapMoveDataList& MoveDataList() const { return mRecord; }
    MoveType GetMoveType() const;
    const std::vector<MovePathData>& MovePathDatas() const { return mPaths; }
    /// Null for a mover with a timetable.
    virtual MoveTriggerComponent* AsTrigger() { return nullptr; }

    MoveState CurrMoveState() const { return mState; }
    /// Whether the travel, or the turn, of the current run is over.
    bool MoveFinish() const { return mMoveFinish; }
    bool RotateFinish() const { return mRotateFinish; }
    /// The direction of the last step of travel, of length 1 or zero.
    FPVector GetDir() const { return mMoveDirection; }

    /// The driven object's callbacks: for each step of a timetable's run, and for each idle step.
    void SetMovingAction(std::function<void()> action) { mMovingAction = std::move(action); }
    void SetStopAction(std::function<void()> action) { mStopAction = std::move(action); }

    /// Runs the hook of the current phase.
    void Update(FP deltaTime);
    /// Back to idle, between two rounds.
    virtual void RoundReset();
    /// At the end of the battle.
    virtual void Reset() {}

    // Passengers

    /// In the order in which they got on.
    std::span<PhysicsComponent* const> BindPhysicsComponents() const { return mPassengers; }
    std::span<AreaData* const> BindBlockAreaDatas() const { return mBlockAreas; }
    /// Whether the body's layer may ride: grounds, events and missiles never do.
    static bool isCanBindMove(const PhysicsComponent& body);
    /// Ignores null, a passenger, and a body that may not ride.
    void AddChild(PhysicsComponent* body);
    /// A chef on a platform that moves below the floor stays on it, and only begins to collide with the floors around.
    void RemoveChild(PhysicsComponent* body);
    /// Unlists a body that is being destroyed.
    void ForgetPassenger(const PhysicsComponent& body) { std::erase(mPassengers, &body); }
    /// Whether a body that touches a platform stands on other ground: beside it, or above it.
    bool StandsBeside(const PhysicsComponent& body) const;
    /// By how many degrees the object has turned since it was made.
    FP Turned() const;
    /// Where a place is now that has travelled with the object since then.
    FPVector Carried(FPVector place) const;
    /// Whether the table is the driven object or a passenger.
    bool HasTable(const AbstractContainer& table) const;
    /// Makes the object and the passengers forget the mover, before it is freed.
    void Unbind();

    // The driven body calls these, in this order, when it reports a new place.

    /// Moves passengers and block areas along.
    void UpdateBindPosition(FPVector oldPosition, FPVector newPosition);
    /// For a platform that rises or sinks: makes whichever is higher, the platform or the floor beside it, block the
    /// chefs.
    void CheckVerticalMotion(FPVector oldPosition, FPVector newPosition);
    /// The same for one chef, who comes to a platform that rests above him.
    void BlockFromBelow(const Player& chef);
    /// Turns passengers and block areas along.
    void UpdateBindRotate(FP oldDegree, FP newDegree);
    /// The position at the mover's height, or at the passenger's own while it falls from above. Ends a fall that has
    /// arrived.
    static FPVector ToDropImitate(const DropImitateComponent* fall, FPVector position, FP newAxisY);

protected:
    virtual void Idle(FP deltaTime);
    virtual void BeforeStart(FP /*deltaTime*/) {}
    virtual void Before(FP /*deltaTime*/) {}
    virtual void BeforeEnd(FP /*deltaTime*/) {}
    virtual void MoveStart(FP /*deltaTime*/) {}
    virtual void Moving(FP deltaTime);
    virtual void MoveEnd(FP /*deltaTime*/) {}
    /// The platform is about to become a wall for the chefs beside it, or passable again. This ends all its contacts,
    /// and the next step finds them anew.
    virtual void OnContactsRenewal(bool /*isPassable*/) {}

    void SetCurrMoveState(MoveState state) { mState = state; }
    /// The path of that number, if it can be run; otherwise null and an error line.
    const MovePathData* FindPath(int number) const;
    /// Begins a run: the object jumps to the path's first point.
    void InitMove(const MovePathData& path, FP totalTime);
    void DoMove(FP deltaTime);
    void DoRotation(FP deltaTime);
    bool IsRunFinished() const { return mMoveFinish && mRotateFinish; }
    void FinishRun() { mMoveFinish = mRotateFinish = true; }

private:
    struct Run
    {
        const MovePathData* path = nullptr;
        FP totalTime;
        FP startAngle;
        FP rotateSpeed; ///< degrees in a millisecond
        FP travelTime;
        FP rotateTime;
    };

    /// Null when the driven object has none.
    PhysicsComponent* DrivenBody() const;
    bool IsPassenger(const PhysicsComponent* body) const;
    /// Calls carry with each passenger and its fall, last first. The dead, and those that fall past the mover, get off
    /// instead, and those beside a platform stay.
    template <class Carry>
    void CarryPassengers(Carry carry);
    /// Ends the falls that have reached a platform, and lets whoever has walked onto it from above fall.
    void SettlePassengers();
    /// The guids of the objects around a moving item; none for anything else.
    std::span<const int> AroundIds() const;
    bool IsChefBelowFloor(const PhysicsComponent& body) const;
    /// For a chef beside the platform; false when it stands on something around that is no floor.
    bool BlockIfAboveFloor(const Player& chef, std::span<const int> grounds, FP height);
    void BlockPassengersBelowFloors(FP height);

    int mGuid; ///< of the driven object
    const PB_MapMoveDataList& mRecord;
    FPVector mStartPosition;
    FP mStartAngle;
    std::vector<MovePathData> mPaths;
    std::vector<PhysicsComponent*> mPassengers;
    std::vector<AreaData*> mBlockAreas;
    std::function<void()> mMovingAction;
    std::function<void()> mStopAction;
    MoveState mState = MoveState::Idle;
    Run mRun;
    bool mMoveFinish = false;
    bool mRotateFinish = false;
    FPVector mMoveDirection;
};

} // namespace brigade
