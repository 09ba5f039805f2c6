/*
 * Walks a mover to a station, to an object on a station, or to a point. MoveTo plans a path from
 * the cache, on foot or over platforms, and StartMove begins it; called again with the same goal,
 * it reports on the walk instead of planning. Update then follows: it keeps the path's end on an
 * object that is passed around, checks progress, and steers to the first node, dropping nodes as
 * they are reached. Both halves share mPath and mCurBehavior, whose status a finished walk keeps
 * until a MoveTo has reported it.
 */
#include "battle/ai/navigation/NavigateComponent.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/navigation/LinkRoute.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/entities/Character.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationBin.h"
#include "battle/kitchen/stations/StationConvey.h"
#include "battle/map/LatticeManager.h"

#include <utility>

namespace brigade
{
namespace
{

constexpr FPVector OnFloor(FPVector2 vector)
{
    return {vector.X, 0, vector.Y};
}

} // namespace

// Planning

MoveStatus NavigateComponent::MoveTo(int target, bool /*refresh*/)
{
    AbstractMoveable* const object = MoveableManager::Instance()->GetMoveable(target);
    Station* const station = object ? As<Station>(object->GetRoot()) : nullptr;
    if (!AiManager::Instance()->CheckCanReach(mMover, station))
        return MoveStatus::Failure;
    // A walk that still serves must be answered before planning, because planning replaces mPath
    // and would lose its progress.
    if (const auto status = ContinueMove(target, *station))
        return *status;

    if (!GetPathNodes(*station))
        return MoveStatus::Failure;
    mCurBehavior.target = target;
    StartMove();
    return mCurBehavior.curStatus;
}

MoveStatus NavigateComponent::MoveTo(FPVector target)
{
    const FPVector2 point = target.ToXZ();
    if (mCurBehavior.curStatus != MoveStatus::Invalid && mCurBehavior.target == 0 && mCurBehavior.targetPoint == point)
        return Report();

    // Cleared before planning, so a failure leaves no former walk for Update to follow.
    mCurBehavior = {};
    if (!GetPathNodes(point))
        return MoveStatus::Failure;
    mCurBehavior = {.targetPoint = point, .curStatus = MoveStatus::Running};
    StartMove();
    return mCurBehavior.curStatus;
}

bool NavigateComponent::Stop()
{
    mCurBehavior = {};
    mPath.clear();
    mLastPos = mMover->Position();
    mStuckChecks = 0;
    mMover->StopMove();
    return true;
}

void NavigateComponent::Clear()
{
    if (mMover)
        mMover->StopMove();
    mMover = nullptr;
    mPath.clear();
}

bool NavigateComponent::CheckMoveDistanceBiggerThan(int dist) const
{
    if (mPath.empty())
        return false;

    FP length;
    FPVector2 from = Point();
    for (const PathNode& node : mPath)
        length += FPVector2::Distance(std::exchange(from, node.node), node.node);
    return length < dist;
}

/// The answer when the current walk still serves; none when a new one must be planned.
std::optional<MoveStatus> NavigateComponent::ContinueMove(int target, Station& station)
{
    if (mCurBehavior.curStatus == MoveStatus::Invalid)
        return std::nullopt;

    const FPVector2 point = station.Position().ToXZ();
    // The same station half a unit or more from where the plan put it has moved, so the path to it
    // is planned again.
    if (mCurBehavior.targetStation == station.GetGuid())
        return FPVector2::Distance(mCurBehavior.targetPoint, point) < FP::Half ? std::optional(Report()) : std::nullopt;
    if (mCurBehavior.target != target)
        return std::nullopt;
    if (!IsNavigating())
        return Report();

    // The object has changed station. When the new one is close by, only the end of the path follows.
    const AbstractMoveable* const former = MoveableManager::Instance()->GetMoveable(mCurBehavior.targetStation);
    if (!former || mPath.empty() || FPVector::Distance(former->Position(), station.Position()) >= 2)
        return std::nullopt;
    mPath.back().node = point;
    return MoveStatus::Running;
}

MoveStatus NavigateComponent::Report()
{
    // A result is given once. After Success the status is Invalid, so the same request made again
    // plans a new walk.
    return IsNavigating() ? MoveStatus::Running : std::exchange(mCurBehavior.curStatus, MoveStatus::Invalid);
}

bool NavigateComponent::GetPathNodes(Station& table)
{
    PolyPathFindingManager& finder = *PolyPathFindingManager::Instance();
    // Copied, because following drops nodes and moves the last one, which must not change the
    // cached path.
    const auto cached = finder.GetPath(table.GetGuid(), Point());
    mPath.assign(cached.begin(), cached.end());
    if (mPath.empty() && !LinkUnderMover())
        GetPathNodesByFinding(table);
    if (mPath.empty() && finder.Links().HasLinks())
        LinkRoute::GetLinkPathNode3(table, *mMover, mPath);
    if (mPath.empty())
        return false;

    // RefreshTarget also comes here to follow an object to its next station, so the target is kept
    // while the station changes.
    mCurBehavior = {mCurBehavior.target, table.GetGuid(), table.Position().ToXZ(), MoveStatus::Running};
    return true;
}

bool NavigateComponent::GetPathNodes(FPVector2 target)
{
    mPath.clear();
    if (!LinkUnderMover())
        GetPathNodesByFinding(target);
    if (mPath.empty() && PolyPathFindingManager::Instance()->Links().HasLinks())
        LinkRoute::GetLinkPathNode3(target, *mMover, mPath);
    return !mPath.empty();
}

void NavigateComponent::GetPathNodesByFinding(Station& table)
{
    PolyPathFindingManager& finder = *PolyPathFindingManager::Instance();
    for (const FPVector2 approach : finder.SortReachPos(table.GetGuid(), mMover))
    {
        finder.GetPathNodes(mMover, approach, mMover->Radius(), mPath);
        if (mPath.empty())
            continue;
        // The first approach with a path wins. The station's centre goes on the end, a node he
        // stops short of: DistanceToGo measures to the edge.
        mPath.push_back({.node = table.Position().ToXZ(), .isTarget = true});
        return finder.AddPath(table.GetGuid(), Point(), mPath);
    }
}

void NavigateComponent::GetPathNodesByFinding(FPVector2 target)
{
    PolyPathFindingManager::Instance()->GetPathNodes(mMover, target, mMover->Radius(), mPath);
    if (mPath.empty())
        return;
    // A single node more than 2 away gets a halfway node: from (0, 0) to (6, 0) the path is (3,
    // 0), (6, 0) and the target. With three nodes, RevisionDirection steers it from the start.
    if (const FPVector2 first = mPath.front().node; mPath.size() == 1 && FPVector2::Distance(first, Point()) > 2)
        mPath.insert(mPath.begin(), {FP::Half * (first + Point())});
    mPath.push_back({.node = target, .isTarget = true});
}

void NavigateComponent::StartMove()
{
    mStuckChecks = 0;
    // A path with nodes differs from this 0, so the first GetsNearer counts as progress and sets
    // mNearest afresh.
    mNodesLeft = 0;
    if (FPVector2::Distance(mPath.front().node, Point()) < FP::EN1 * 2)
        DropNode();
    if (mPath.empty())
        mCurBehavior.curStatus = MoveStatus::Success;
    else
        CheckReachTarget();
}

// Following

void NavigateComponent::Update()
{
    if (!IsNavigating() || !mMover)
        return;
    // Walks to a point have both ids 0 and skip the refresh, as do walks whose target is the
    // station itself.
    if (mCurBehavior.target != mCurBehavior.targetStation && !RefreshTarget())
        mCurBehavior.curStatus = MoveStatus::Failure;
    else
        CheckReachTarget();
}

/// Keeps the path on an object that stations pass around; false when it is lost.
bool NavigateComponent::RefreshTarget()
{
    const MoveableManager& registry = *MoveableManager::Instance();
    AbstractMoveable* const target = registry.GetMoveable(mCurBehavior.target);
    if (!target || !registry.Get<Station>(mCurBehavior.targetStation))
        return false;

    AbstractMoveable* const root = target->GetRoot();
    const bool canReach = AiManager::Instance()->CheckCanReach(mMover, As<Station>(root));
    if (const auto* const convey = As<StationConvey>(root); convey && !canReach)
    {
        // Meet it where it will arrive.
        Station* const next = convey->GetNextStation();
        return next && !next->Is<StationBin>() && GetPathNodes(*next);
    }

    if (mPath.empty())
        return false;
    mCurBehavior.targetStation = root->GetGuid();
    mCurBehavior.targetPoint = root->Position().ToXZ();
    mPath.back().node = mCurBehavior.targetPoint;
    return true;
}

void NavigateComponent::CheckReachTarget()
{
    constexpr int ChecksUntilStuck = 5;
    constexpr int MostChecksInVain = 90; // he may be held up by somebody who soon walks on
    const bool hasMoved = !(mLastPos - mMover->Position()).IsNearlyZero();
    const bool mayWait = mPath.empty() || mPath.front().isOnLink || LinkUnderMover();
    // Standing still counts against him only on the floor with a floor node ahead; on a platform,
    // or before one, he may have to wait for it to dock.
    mStuckChecks = hasMoved || mayWait ? 0 : mStuckChecks + 1;
    // Being shoved to and fro resets the first counter but not this one. mayWait is tested first,
    // so GetsNearer finds a node in mPath.
    mVainChecks = mayWait || GetsNearer() ? 0 : mVainChecks + 1;

    const auto* const walker = As<AbstractContainer>(mMover);
    const bool isChef = walker && walker->GetContainerType() == ContainerType::Player;
    if (mPath.empty() || (isChef && (mStuckChecks >= ChecksUntilStuck || mVainChecks >= MostChecksInVain)))
        Finish(MoveStatus::Failure);
    else
        CheckReachPolyTarget();
    // Set last: RevisionDirection still needs the place of the check before.
    mLastPos = mMover->Position();
}

/// Whether the walker has dropped a node, or has come nearer to the next one than ever.
bool NavigateComponent::GetsNearer()
{
    const FP rest = FPVector2::Distance(Point(), mPath.front().node);
    // A gain must be at least 0.1 on the nearest so far: after 3, a distance of 2.95 is no
    // progress and 2.9 is.
    if (mPath.size() == mNodesLeft && rest > mNearest - FP::EN1)
        return false;
    mNodesLeft = mPath.size();
    mNearest = rest;
    return true;
}

void NavigateComponent::CheckReachPolyTarget()
{
    // The platform may have moved since the last check, so the node is brought up to date before
    // distances are taken.
    RefreshNodeOnLink();

    // A point of the floor that a platform happens to cover is walked to like any other. Its cell stays movable when
    // the platform has left, so a passenger, who may have water before him, goes by his own platform.
    const PathNode next = mPath.front();
    const Grid* const cell = LatticeManager::Instance()->GetGridByPos(next.node.X, next.node.Y);
    const NodeLink* const platform = LinkUnderMover();
    const bool walksPlainly =
        !next.isOnLink && cell && cell->IsMoveAble() && (!platform || platform->Poly().Contains(next.node));

    const FPVector2 rest = next.node - Point();
    // On a platform half a unit is near enough; a floor node must be met almost exactly, or be
    // dropped by RevisionDirection once passed. The last two nodes stay, as the methods below
    // decide about them.
    const bool isThere = (next.isOnLink && rest.Magnitude() < FP::Half) || OnFloor(rest).IsNearlyZero();
    if (isThere && mPath.size() > 2)
        DropNode();

    const bool usesLink = !walksPlainly && (mPath.front().isOnLink || platform);
    const FPVector2 dir = usesLink ? GoThroughLink() : (mPath.front().node - Point()).Normalized();
    if (mPath.size() >= 3)
        return RevisionDirection(dir);

    const std::optional<FP> distance = DistanceToGo();
    if (!distance)
        return;
    if (*distance > mMover->Radius() * 2)
        mMover->MoveInDirection(OnFloor(dir));
    else if (mPath.size() == 1)
        ReachLastNode(dir, *distance);
    else
        ReachLastButOneNode(dir);
}

void NavigateComponent::RefreshNodeOnLink()
{
    PathNode& next = mPath.front();
    if (!next.isOnLink)
        return;

    if (next.isTarget)
    {
        const AbstractMoveable* const station = MoveableManager::Instance()->GetMoveable(mCurBehavior.targetStation);
        next.node = station ? station->Position().ToXZ() : mCurBehavior.targetPoint;
    }
    else if (const NodeLink* const link = PolyPathFindingManager::Instance()->Links().GetLink(next.nodeLinkId))
        next.node = link->WaitPoint();
}

/// To the next node, or at last to the station's edge; none when the station is gone.
std::optional<FP> NavigateComponent::DistanceToGo() const
{
    if (mPath.size() > 1 || mCurBehavior.targetStation == 0)
        return FPVector2::Distance(Point(), mPath.front().node);

    AbstractMoveable* const target = MoveableManager::Instance()->GetMoveable(mCurBehavior.targetStation);
    const Station* const station = target ? As<Station>(target->GetRoot()) : nullptr;
    if (!station)
        return std::nullopt;

    const FPVector size = station->Size();
    const FP distance = FPVector2::Distance(Point(), station->Position().ToXZ()) - FPMath::Min(size.X, size.Z) / 2;
    const Station* const faced = HighLightTarget();
    const bool facesAnother = faced && faced->GetGuid() != mCurBehavior.targetStation;
    // Facing another station, he counts as one unit nearer to a station 2 long: a 2 by 1 station
    // whose centre is 1.8 away gives 1.3, then 0.3. That brings on ReachLastNode earlier, which
    // can still turn him.
    return facesAnother && (size.X == 2 || size.Z == 2) ? distance - 1 : distance;
}

void NavigateComponent::ReachLastNode(FPVector2 dir, FP distance)
{
    if (mCurBehavior.targetStation == 0)
    {
        if (distance <= mMover->Radius() / 2)
            Finish(MoveStatus::Success);
        else if (mMover->MoveDirection() == FPVector::Zero && LinkUnderMover())
            mMover->MoveInDirection(OnFloor(dir)); // somebody pushed him there, where waiting never fails
        return;
    }

    const Station* const faced = HighLightTarget();
    // Facing the station is what counts, not the distance; until then he is steered on towards it.
    if (faced && faced->GetGuid() == mCurBehavior.targetStation)
        Finish(MoveStatus::Success);
    else
        RevisionDirection(dir);
}

void NavigateComponent::ReachLastButOneNode(FPVector2 dir)
{
    const NodeLink* const link = LinkUnderMover();
    if (mPath.front().isOnLink && !link)
    {
        mCurBehavior.curStatus = MoveStatus::Failure;
        return;
    }
    // link can't be null at the second test, as a platform node without a platform has returned
    // above. dir still leads to the dropped node; the next check turns him.
    if (!mPath.front().isOnLink || IsNextNodeAtCenterOf(*link))
        DropNode();
    mMover->MoveInDirection(OnFloor(dir));
}

/// Steers only when the direction has changed, and drops a node that has been passed instead of turning back to it.
void NavigateComponent::RevisionDirection(FPVector2 dir)
{
    const FPVector wanted = OnFloor(dir);
    const NodeLink* const link = LinkUnderMover();
    if (link && wanted.IsNearlyZero() && IsNextNodeAtCenterOf(*link))
    {
        // Standing at the platform's centre, he is done with its node. mChangeDir makes the next
        // revision steer instead of dropping another.
        mChangeDir = true;
        return DropNode();
    }

    const FPVector current = mMover->MoveDirection();
    if (current != FPVector::Zero && (wanted - current).IsNearlyZero())
    {
        if (link)
            mMover->MoveInDirection(wanted);
        return;
    }

    const FPVector2 next = mPath.front().node;
    // Passed when the node lay ahead of the last position but lies behind the present one: from x
    // = 0 to 1.2 with the node at 1, the product is 1 * -0.2.
    const bool hasPassed = (next - mLastPos.ToXZ()).Dot(next - Point()) < 0;
    // After a drop the next revision steers, so this test doesn't drop two nodes in a row, and it
    // leaves the last node alone.
    mChangeDir = !mChangeDir && hasPassed && mPath.size() >= 2;
    if (mChangeDir)
        DropNode();
    else
        mMover->MoveInDirection(wanted);
}

FPVector2 NavigateComponent::GoThroughLink() const
{
    const LinkNetwork& links = PolyPathFindingManager::Instance()->Links();
    const PathNode& next = mPath.front();
    const NodeLink* const link = LinkUnderMover();
    // A null link means the next node is on a platform, for the caller doesn't come here
    // otherwise.
    if (!link)
        return links.GetPlayerEmbarkation(mMover, next.nodeLinkId);
    if (!next.isOnLink)
        return links.GetPlayerDisembark(mMover, next.node);
    if (!next.isTarget)
        return links.GetPlayerGoThroughLink(mMover, next);
    return CanUseTargetFrom(*link) ? (next.node - Point()).Normalized() : FPVector2::Zero;
}

/// Whether the platform has floor in front of one of the station's two sides that face its centre.
bool NavigateComponent::CanUseTargetFrom(const NodeLink& link) const
{
    const auto* const station = MoveableManager::Instance()->Get<Station>(mCurBehavior.targetStation);
    const FPVector half = station ? station->TransformSize() / FP::Two : FPVector(FP::Half);
    const PathRectangle platform = link.Poly();
    const FPVector2 target = mPath.front().node;
    const FP towardsX = platform.center.X > target.X ? 1 : -1;
    const FP towardsZ = platform.center.Y > target.Y ? 1 : -1;
    // The probes lie 0.1 beyond the station's edge: a 1 by 1 station at (5, 5) with the platform's
    // centre at (3, 8) tests (4.4, 5) and (5, 5.6).
    return platform.Contains({target.X + (FP::EN1 + half.X) * towardsX, target.Y}) ||
           platform.Contains({target.X, target.Y + (FP::EN1 + half.Z) * towardsZ});
}

bool NavigateComponent::IsNextNodeAtCenterOf(const NodeLink& link) const
{
    return FPVector2::Distance(link.WaitPoint(), mPath.front().node) < mMover->Radius();
}

void NavigateComponent::Finish(MoveStatus status)
{
    mCurBehavior.curStatus = status;
    mMover->StopMove();
}

FPVector2 NavigateComponent::Point() const
{
    return mMover->Position().ToXZ();
}

const NodeLink* NavigateComponent::LinkUnderMover() const
{
    return PolyPathFindingManager::Instance()->Links().GetPlayerLink(mMover);
}

Station* NavigateComponent::HighLightTarget() const
{
    // Movers that aren't characters face nothing, so ReachLastNode can't end their walk to a
    // station with success.
    auto* const character = As<Character>(mMover);
    return character ? character->GetHighLightTarget() : nullptr;
}

} // namespace brigade
