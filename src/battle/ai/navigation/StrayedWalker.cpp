/*
 * Watches in each Update whether a walker stands off the known floor, and steers it straight to
 * the nearest floor once it has rested there long enough. Two Stay counters drive this: one
 * measures the rest before the return, the other notices that the return makes no headway.
 * Reaching the floor, a link or a moving carrier resets both phases through Stop.
 */
#include "battle/ai/navigation/StrayedWalker.h"

#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/AbstractMoveable.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/map/movers/MoveComponent.h"

#include <utility>

namespace brigade
{
namespace
{

constexpr int SecondsUntilReturn = 2;

/// Whoever steps off something that moves may miss the floor.
bool IsCarriedAlong(const AbstractMoveable& walker)
{
    const MoveComponent* const mover = walker.GetPhysicsComponent()->ParentMoveComponent();
    return mover && mover->CurrMoveState() != MoveState::Idle;
}

} // namespace

bool StrayedWalker::Update(AbstractMoveable& walker, int step)
{
    const PolyPathFindingManager& paths = *PolyPathFindingManager::Instance();
    const FPVector2 pos = walker.Position().ToXZ();
    const auto floor = paths.FindNearestFloor(pos);
    if (!floor || *floor == pos || paths.Links().PlayerOnLink(&walker) || IsCarriedAlong(walker))
    {
        Stop(walker);
        mRest.since = step;
        return false;
    }

    const int second = GameRoom::Instance()->FramesPerSecond;
    if (!mIsReturning)
    {
        // At 30 frames per second the walker must rest for 60 steps.
        if (mRest.Steps(walker.Position(), step) < SecondsUntilReturn * second)
            return false;
        walker.GetNavigateComponent()->Stop();
        mIsReturning = true;
        mHoldUp = {walker.Position(), step};
    }

    // The nearest floor may begin at the corner of a station, which holds the walker up.
    mIsHeldUp = mIsHeldUp || mHoldUp.Steps(walker.Position(), step) >= second;
    const FPVector2 goal = mIsHeldUp ? *paths.FindNearestFloor(pos, walker.Radius()) : *floor;
    const FPVector2 direction = (goal - pos).Normalized();
    walker.MoveInDirection({direction.X, 0, direction.Y});
    return true;
}

int StrayedWalker::Stay::Steps(FPVector position, int step)
{
    // The distance is taken from where the stay began, not from the last step, so slow drift adds
    // up and ends the stay too.
    if (FPVector::Distance(place, position) > FP::EN1)
        *this = {position, step};
    return step - since;
}

void StrayedWalker::Stop(AbstractMoveable& walker)
{
    mIsHeldUp = false;
    // StopMove is called only if a walk back was under way, so a walker on the floor keeps its own
    // movement.
    if (std::exchange(mIsReturning, false))
        walker.StopMove();
}

} // namespace brigade
