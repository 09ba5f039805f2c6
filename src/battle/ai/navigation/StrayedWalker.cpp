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
        mSince = step;
        return false;
    }

    if (!mIsReturning)
    {
        if (FPVector::Distance(mPlace, walker.Position()) > FP::EN1)
        {
            mPlace = walker.Position();
            mSince = step;
        }
        if (step - mSince < SecondsUntilReturn * GameRoom::Instance()->FramesPerSecond)
            return false;
        walker.GetNavigateComponent()->Stop();
        mIsReturning = true;
    }
    const FPVector2 direction = (*floor - pos).Normalized();
    walker.MoveInDirection({direction.X, 0, direction.Y});
    return true;
}

void StrayedWalker::Stop(AbstractMoveable& walker)
{
    if (std::exchange(mIsReturning, false))
        walker.StopMove();
}

} // namespace brigade
