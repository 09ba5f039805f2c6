/*
 * Moves one battle object along recorded paths and keeps its riders in step. Update first settles
 * the riders of a plane, then runs the hook of the current phase; a run is begun with InitMove and
 * advanced by DoMove and DoRotation. When the driven body reports a new place, the UpdateBind
 * methods shift riders and block areas, and CheckVerticalMotion decides through special sensors
 * whether platform or floor blocks a chef. The object is held by guid and looked up anew for each
 * use, because it may be released while the mover lives on.
 */
#include "battle/map/movers/MoveComponent.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/map/AreaManager.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/stages/items/FixedItems.h"
#include "battle/stages/items/ItemTrain.h"
#include "core/Debugger.h"
#include "core/PooledList.h"
#include "fixedpoint/FPQuaternion.h"
#include "physics/PhysicsManager.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

/// The body of the plane item with that guid, or null.
PhysicsComponent* FindFloor(int guid)
{
    const ItemPlane* const floor = MoveableManager::Instance()->Get<ItemPlane>(guid);
    return floor ? floor->GetPhysicsComponent() : nullptr;
}

bool HasGuid(std::span<const int> guids, int guid)
{
    return std::ranges::find(guids, guid) != guids.end();
}

/// The angle that faces a direction of length 1; along +Z it is 360, not 0.
FP HeadingOf(FPVector direction)
{
    // The arc cosine gives only 0 to 180, so the sign of X picks the side: (1, 0, 0) gives 90 and
    // (-1, 0, 0) gives 360 - 90 = 270. The clamp keeps a Z that rounding has pushed just past 1
    // within the range of Acos.
    const FP angle = FPMath::Acos(FPMath::Clamp(direction.Z, -1, 1));
    return direction.X > 0 ? angle : 360 - angle;
}

} // namespace

// The start position and angle are fixed here for good, as Turned and Carried measure against
// them.
MoveComponent::MoveComponent(AbstractMoveable& moveable, const PB_MapMoveDataList& record)
    : mGuid(moveable.GetGuid()), mRecord(record), mStartPosition(moveable.Position()), mStartAngle(moveable.Angle()),
      mPaths(record.path().begin(), record.path().end())
{
    // A key without an area is skipped silently.
    for (const std::string& key : record.bindblockareas())
        if (AreaData* const* area = AreaManager::Instance()->KeyAreaDataDict().Find(key))
            mBlockAreas.push_back(*area);
}

AbstractMoveable* MoveComponent::BindMoveable() const
{
    return MoveableManager::Instance()->GetMoveable(mGuid);
}

PhysicsComponent* MoveComponent::DrivenBody() const
{
    const AbstractMoveable* const object = BindMoveable();
    return object ? object->GetPhysicsComponent() : nullptr;
}

const std::string& MoveComponent::BindObjectKey() const
{
    return mRecord.key();
}

MoveType MoveComponent::GetMoveType() const
{
    return static_cast<MoveType>(mRecord.movetype());
}

void MoveComponent::Update(FP deltaTime)
{
    // SettlePassengers uses the object without a check and relies on this return.
    if (!BindMoveable())
    {
        mState = MoveState::Idle;
        return;
    }
    SettlePassengers();

    switch (mState)
    {
    case MoveState::Idle:
        return Idle(deltaTime);
    case MoveState::BeforeStart:
        return BeforeStart(deltaTime);
    case MoveState::Before:
        return Before(deltaTime);
    case MoveState::BeforeEnd:
        return BeforeEnd(deltaTime);
    case MoveState::MoveStart:
        return MoveStart(deltaTime);
    case MoveState::Moving:
        return Moving(deltaTime);
    case MoveState::MoveEnd:
        return MoveEnd(deltaTime);
    }
}

// Riders, block areas and the object's place are left as they are.
void MoveComponent::RoundReset()
{
    mState = MoveState::Idle;
    mMoveFinish = mRotateFinish = false;
}

void MoveComponent::Idle(FP /*deltaTime*/)
{
    if (mStopAction)
        mStopAction();
}

void MoveComponent::Moving(FP /*deltaTime*/)
{
    if (mMovingAction)
        mMovingAction();
}

// The paths are filled only by the constructor, so the pointer stays good for the run that keeps
// it.
const MovePathData* MoveComponent::FindPath(int number) const
{
    if (number >= 0 && number < std::ssize(mPaths) && mPaths[number].IsValid())
        return &mPaths[number];
    Debugger::LogError("The path {0} of a mover is missing or incomplete, key = {1}", number, BindObjectKey());
    return nullptr;
}

// The time must not be zero, since the turning speed is divided by it: 90 degrees in 3000 ms make
// 0.03 a millisecond. A part that the path lacks counts as finished from the start, so that
// IsRunFinished waits only for the other.
void MoveComponent::InitMove(const MovePathData& path, FP totalTime)
{
    mRun = {};
    mRun.path = &path;
    mRun.totalTime = totalTime;
    mRun.rotateSpeed = path.Degree() / totalTime;
    mMoveFinish = !path.EnableMove();
    mRotateFinish = path.Degree() == 0;

    if (AbstractMoveable* const object = BindMoveable())
    {
        object->SetPosition(path.GetInitPos());
        mRun.startAngle = object->Angle();
    }
}

void MoveComponent::DoMove(FP deltaTime)
{
    AbstractMoveable* const object = BindMoveable();
    if (mMoveFinish || !object)
        return;

    mRun.travelTime += deltaTime;
    if (mRecord.rotate())
    {
        const auto [position, direction] = mRun.path->GetPosAndDir(mRun.travelTime, mRun.totalTime);
        mMoveDirection = direction.Normalized();
        object->SetAngle(HeadingOf(mMoveDirection));
        object->SetPosition(position);
    }
    else
    {
        const FPVector position = mRun.path->GetPos(mRun.travelTime, mRun.totalTime);
        // Must be worked out before the object is moved, or the difference would be zero.
        mMoveDirection = (position - object->Position()).Normalized();
        object->SetPosition(position);
    }
    // Checked after the step has been made, so the step that crosses the end is still placed. With
    // a total of 1000 and steps of 300, the fourth step reaches 1200 and ends the travel.
    mMoveFinish = mRun.travelTime >= mRun.totalTime;
}

void MoveComponent::DoRotation(FP deltaTime)
{
    AbstractMoveable* const object = BindMoveable();
    if (mRotateFinish || !object)
        return;

    mRun.rotateTime += deltaTime;
    mRotateFinish = mRun.rotateTime >= mRun.totalTime;
    // Counted from the start angle rather than added up, so rounding does not pile up. The last
    // step takes the whole turn and cannot overshoot: from 10 by 90 degrees in 1000 ms, a time of
    // 1200 gives 100, not 118.
    object->SetAngle(mRun.startAngle + (mRotateFinish ? mRun.path->Degree() : mRun.rotateTime * mRun.rotateSpeed));
}

bool MoveComponent::isCanBindMove(const PhysicsComponent& body)
{
    switch (body.LayerGroup())
    {
    case EnumGroup::Kinematic:
    case EnumGroup::Dynamic:
    case EnumGroup::Character:
    case EnumGroup::Trap:
    case EnumGroup::DeathLayer:
    case EnumGroup::MoveStation:
        return true;
    default:
        return false;
    }
}

bool MoveComponent::IsPassenger(const PhysicsComponent* body) const
{
    return std::ranges::find(mPassengers, body) != mPassengers.end();
}

void MoveComponent::AddChild(PhysicsComponent* body)
{
    if (!body || IsPassenger(body) || !isCanBindMove(*body))
        return;
    body->SetParentMoveComponent(this);
    mPassengers.push_back(body);
}

void MoveComponent::RemoveChild(PhysicsComponent* body)
{
    if (!body)
        return;
    const int guid = body->GUID();
    PhysicsComponent* const platform = DrivenBody();

    // A special sensor of true lets that one body through, and false blocks it. The sunken
    // platform thus lets the chef pass while the floors around become walls to him. He is not
    // unlisted, and this comes before the passenger check, so it also holds for a chef who is not
    // on the list.
    if (IsChefBelowFloor(*body))
    {
        if (platform)
            platform->SetSpecialSensor(guid, true);
        for (const int around : AroundIds())
            if (PhysicsComponent* const floor = FindFloor(around))
                floor->SetSpecialSensor(guid, false);
        return;
    }
    if (!IsPassenger(body))
        return;

    // The entries made for this body go from the platform and from the floors around, so no rule
    // from this ride outlasts it.
    if (platform)
        platform->RemoveSpecialSensor(guid);
    for (const int around : AroundIds())
    {
        if (PhysicsComponent* const floor = FindFloor(around))
        {
            floor->SetIsSensor(true);
            floor->RemoveSpecialSensor(guid);
        }
    }
    // Another mover may have taken the body since, as AddChild overwrites the parent; that newer
    // tie must stay.
    if (body->ParentMoveComponent() == this)
        body->SetParentMoveComponent(nullptr);
    ForgetPassenger(*body);
}

bool MoveComponent::IsChefBelowFloor(const PhysicsComponent& body) const
{
    const MoveableManager& registry = *MoveableManager::Instance();
    const AbstractMoveable* const object = BindMoveable();
    if (!registry.Get<Player>(body.GUID()) || !object || mState != MoveState::Moving ||
        body.LayerGroup() != EnumGroup::Character)
        return false;

    // He may have died, walked off, fallen off or been taken elsewhere.
    const FP height = object->Position().Y;
    const PhysicsComponent* const platform = DrivenBody();
    const DropImitateComponent* const fall = PhysicsManager::Instance()->GetDropImitate(body);
    // A fall that can still stop on the platform counts as being on board.
    const bool isOnBoard = body.GetActive() && !StandsBeside(body) && (!fall || fall->CanStopImitate) &&
                           FP::Abs(body.Position().Y - height) <= ItemMove::LandingHeight && platform &&
                           platform->BoundingBox().Overlaps(body.BoundingBox());
    // Both bounds are exclusive. If the death height were -5, a platform at -1 would keep him, but
    // one at 0 or at -5 would not.
    return isOnBoard && height < 0 && height > registry.DeathHeight();
}

// Decides in two steps. A body that touches the platform, is not too high above it and has its
// middle over no touched floor around is a rider. Failing that, it stands beside as soon as some
// other touched ground can carry it; with no such ground it still counts as riding.
bool MoveComponent::StandsBeside(const PhysicsComponent& body) const
{
    // What the map put on a train or a sensor box rides on over any floor.
    const AbstractMoveable* const object = BindMoveable();
    const std::vector<int>* const grounds = body.GetContactGroundIDs();
    if (GetMoveType() != MoveType::Plane || !As<ItemMove>(object) || As<ItemTrain>(object) || !grounds)
        return false;

    // Who stands on a lift and on the floor around it stays where his middle is.
    const FP height = body.Position().Y;
    const auto isFloorUnderIt = [&](int guid)
    {
        const PhysicsComponent* const floor = HasGuid(*grounds, guid) ? FindFloor(guid) : nullptr;
        return floor && floor->ContainsPoint(body.Position());
    };
    if (HasGuid(*grounds, mGuid) && height - object->Position().Y <= ItemMove::LandingHeight &&
        std::ranges::none_of(AroundIds(), isFloorUnderIt))
        return false;
    const auto carriesIt = [&](int guid)
    {
        const AbstractMoveable* const ground = MoveableManager::Instance()->GetMoveable(guid);
        // A ground that rises above the body by more than the landing height is a wall it leans
        // on, not something it stands on.
        return guid != mGuid && ground && ground->Position().Y - height <= ItemMove::LandingHeight;
    };
    return std::ranges::any_of(*grounds, carriesIt);
}

std::span<const int> MoveComponent::AroundIds() const
{
    const ItemMove* const item = As<ItemMove>(BindMoveable());
    return item ? item->AroundIds() : std::span<const int>();
}

bool MoveComponent::HasTable(const AbstractContainer& table) const
{
    return &table == BindMoveable() || IsPassenger(table.GetPhysicsComponent());
}

FP MoveComponent::Turned() const
{
    const AbstractMoveable* const object = BindMoveable();
    return object ? object->Angle() - mStartAngle : 0;
}

FPVector MoveComponent::Carried(FPVector place) const
{
    const AbstractMoveable* const object = BindMoveable();
    // The offset from the start position is turned and put back at the present position. An object
    // that went from (2, 0, 0) to (10, 0, 0) without turning takes the place (3, 0, 0) to (11, 0,
    // 0). Once the object is gone, the place comes back unchanged.
    return object ? PhysicsHelper::TransformPoint(object->Position(), Turned(), place - mStartPosition) : place;
}

void MoveComponent::Unbind()
{
    if (AbstractMoveable* const object = BindMoveable())
        object->SetMoveComponent(nullptr);
    // Riders hold a plain pointer to the mover, which would dangle once it is freed.
    for (PhysicsComponent* passenger : mPassengers)
        passenger->SetParentMoveComponent(nullptr);
}

// Not a mere calculation, as it may end the fall. With the mover at 1, a faller at 3 keeps its 3,
// while one at 0.9 is put at 1 and falls no more. Without a fall the result is simply at the given
// height.
FPVector MoveComponent::ToDropImitate(const DropImitateComponent* fall, FPVector position, FP newAxisY)
{
    position.Y = newAxisY;
    if (!fall)
        return position;

    const IPhysicsComponent& passenger = *fall->BindComponent;
    if (passenger.Position().Y <= newAxisY)
        PhysicsManager::Instance()->EndDropImitate(passenger);
    else
        position.Y = passenger.Position().Y;
    return position;
}

// Going from the back, removing the current rider shifts only those already handled. The index is
// then cut to the list's new length: if entry 4 was handled and only 2 riders remain, entry 1
// comes next.
template <class Carry>
void MoveComponent::CarryPassengers(Carry carry)
{
    // A passenger that dies of its new place may take others off the list.
    for (size_t i = mPassengers.size(); i-- > 0; i = std::min(i, mPassengers.size()))
    {
        PhysicsComponent& passenger = *mPassengers[i];
        const DropImitateComponent* const fall = PhysicsManager::Instance()->GetDropImitate(passenger);
        // A hidden table rides on.
        const bool isDead = !passenger.GetActive() && MoveableManager::Instance()->Get<Player>(passenger.GUID());
        // RemoveChild cannot keep these as chefs below the floor, since that needs an active body
        // and a fall that can stop. Riders that are still falling are carried without asking what
        // they touch.
        if (isDead || (fall && !fall->CanStopImitate))
            RemoveChild(&passenger);
        else if (fall || !StandsBeside(passenger))
            carry(passenger, fall);
    }
}

void MoveComponent::SettlePassengers()
{
    if (GetMoveType() != MoveType::Plane)
        return;

    const FP height = BindMoveable()->Position().Y;
    bool hasLanded = false;
    CarryPassengers(
        [&](PhysicsComponent& passenger, const DropImitateComponent* fall)
        {
            // Measured against the platform before this step's hook can move it. A faller at or
            // below the platform lands and is set to its height; a rider that is not falling but
            // touches the platform from more than the landing height above starts a fall that can
            // stop.
            const FP heightAbove = passenger.Position().Y - height;
            const std::vector<int>* const grounds = passenger.GetContactGroundIDs();
            if (fall && heightAbove <= 0)
            {
                passenger.SetPosition(ToDropImitate(fall, passenger.Position(), height));
                hasLanded = true;
            }
            else if (!fall && heightAbove > ItemMove::LandingHeight && grounds && HasGuid(*grounds, mGuid))
                PhysicsManager::Instance()->RunDropImitate(passenger, /*canStop=*/true);
        });
    // Whoever has just landed needs the floors around set to match the platform's height.
    if (hasLanded)
        BlockPassengersBelowFloors(height);
}

void MoveComponent::UpdateBindPosition(FPVector oldPosition, FPVector newPosition)
{
    const FPVector delta = newPosition - oldPosition;
    // X and Z shift by the difference, but the height is set outright unless the rider is falling.
    // When the mover goes from (0, 0, 0) to (1, 2, 0), a rider at (5, 0, 5) comes to (6, 2, 5).
    // Block areas instead take the difference on all three axes.
    CarryPassengers([&](PhysicsComponent& passenger, const DropImitateComponent* fall)
                    { passenger.SetPosition(ToDropImitate(fall, passenger.Position() + delta, newPosition.Y)); });
    for (AreaData* area : mBlockAreas)
        area->SetPosition(area->Position() + delta);
}

void MoveComponent::UpdateBindRotate(FP oldDegree, FP newDegree)
{
    const AbstractMoveable* const object = BindMoveable();
    if (!object)
        return;

    const FP turn = newDegree - oldDegree;
    const FPQuaternion rotation = FPQuaternion::Euler(0, turn, 0);
    const FPVector pivot = object->Position();
    CarryPassengers(
        [&](PhysicsComponent& passenger, const DropImitateComponent* fall)
        {
            // Turned about the object's place, not the world's origin: around (2, 0, 0), half a
            // turn takes (3, 0, 0) to (1, 0, 0).
            const FPVector turned = rotation * (passenger.Position() - pivot) + pivot;
            passenger.SetTransform(ToDropImitate(fall, turned, turned.Y), passenger.Angle() + turn);
        });
    // Areas turn on the spot and take the object's new angle itself, not the difference.
    for (AreaData* area : mBlockAreas)
        area->SetEuler({area->Euler().X, newDegree, area->Euler().Z});
}

void MoveComponent::CheckVerticalMotion(FPVector oldPosition, FPVector newPosition)
{
    // BlockIfAboveFloor uses the driven body unchecked, so a missing one must end the check here.
    if (newPosition.Y == oldPosition.Y || !As<ItemMove>(BindMoveable()) || !DrivenBody())
        return;

    for (const AbstractContainer* container : MoveableManager::Instance()->GetAllContainers(ContainerType::Player))
    {
        // Whatever is amiss ends the check for the later chefs too.
        const Player* const chef = As<Player>(container);
        const PhysicsComponent* const body = chef ? chef->GetPhysicsComponent() : nullptr;
        const std::vector<int>* const grounds = body ? body->GetContactGroundIDs() : nullptr;
        if (!grounds || !BlockIfAboveFloor(*chef, *grounds, newPosition.Y))
            return;
        // A chef on the platform also needs the floors around to become walls or open up as the
        // height changes.
        if (HasGuid(*grounds, mGuid))
            BlockPassengersBelowFloors(newPosition.Y);
    }
}

bool MoveComponent::BlockIfAboveFloor(const Player& chef, std::span<const int> grounds, FP height)
{
    const std::span<const int> around = AroundIds();
    // Searched from the back, so if he touches several objects around, the last one listed
    // decides.
    const auto ground = std::find_first_of(grounds.rbegin(), grounds.rend(), around.begin(), around.end());
    PhysicsComponent& platform = *DrivenBody();
    if (ground == grounds.rend())
    {
        // He may have left the floor from which he was blocked, and would push the platform away.
        platform.RemoveSpecialSensor(chef.GetGuid());
        return true;
    }
    const PhysicsComponent* const floor = FindFloor(*ground);
    if (!floor)
        return false;

    // The higher of the two blocks. With the floor at 0, a platform at 1 is a wall to him and one
    // at -1 is passable; at equal height it is passable too.
    const bool isPassable = floor->Position().Y >= height;
    // Leaving early when nothing changes also spares the platform a needless loss of its contacts.
    if (platform.GetSpecialSensor(chef.GetGuid()) == isPassable)
        return true;
    platform.SetSpecialSensor(chef.GetGuid(), isPassable);

    // While it blocks, it must not give way.
    const auto type = isPassable ? physics::BodyType::DynamicBody : physics::BodyType::StaticBody;
    if (platform.Body()->GetBodyType() != type)
    {
        OnContactsRenewal(isPassable);
        // Asleep, a table would not notice that it still stands on the platform.
        for (const PhysicsComponent* passenger : mPassengers)
            passenger->Body()->SetAwake(true);
        platform.Body()->SetBodyType(type);
        // This has ended all contacts, and who has none with a ground in the next step falls.
        PhysicsManager::Instance()->NotifyRefreshContact();
    }
    return true;
}

void MoveComponent::BlockFromBelow(const Player& chef)
{
    if (!DrivenBody())
        return;
    // Noted before the call, so that riders who drop off the list while the contacts end are still
    // looked after below.
    PooledList<PhysicsComponent*> passengers;
    passengers.assign(mPassengers.begin(), mPassengers.end());
    BlockIfAboveFloor(chef, chef.GetContactGroundIDs(), BindMoveable()->Position().Y);

    // If this has ended all contacts, it was in the midst of reporting them. Passengers would fall before the next step
    // finds theirs again.
    for (const PhysicsComponent* passenger : passengers)
    {
        // Only a rider left with no ground at all is told that it touches this platform; one that
        // still has a ground needs no help.
        PhysicsData* const ground = passenger->GetPhysicsData(PhysicsDataID::Ground);
        if (ground && ground->GetContactGroundIDs()->empty())
            ground->OnCollisionEnter(mGuid);
    }
}

void MoveComponent::BlockPassengersBelowFloors(FP height)
{
    for (const int around : AroundIds())
    {
        PhysicsComponent* const floor = FindFloor(around);
        if (!floor)
            continue;
        // The counterpart of the test in BlockIfAboveFloor, seen from the platform: with the
        // platform at -1, a floor at 0 is a wall to its riders, and at equal height both sides are
        // open.
        const bool isPassable = floor->Position().Y <= height;
        // Riders who really stand beside the platform are left out, or the floor that carries them
        // could be switched by the platform's height.
        for (const PhysicsComponent* passenger : mPassengers)
            if (!StandsBeside(*passenger) && floor->GetSpecialSensor(passenger->GUID()) != isPassable)
                floor->SetSpecialSensor(passenger->GUID(), isPassable);
    }
}

} // namespace brigade
