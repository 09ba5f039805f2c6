/*
 * Ties a battle object to its body in the physics world. Initialized creates body and fixture,
 * registers the component and starts listening; after that the setters write to the body, and only
 * its report, through OnPositionUpdated, renews the stored position and angle. Contacts go to the
 * owner's callbacks and to the add-ons. Either may destroy this component in the middle of a call,
 * so values are copied beforehand and the body is checked again afterwards.
 */
#include "battle/map/bodies/PhysicsComponent.h"

#include "battle/map/bodies/PhysicsGroundData.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "core/Debugger.h"
#include "fixedpoint/EngineVectorExtension.h"
#include "physics/PhysicsManager.h"

namespace brigade
{
namespace
{

/// Calls a copy, since the owner may replace the callback or be released inside it.
template <class Callback, class... Arguments>
void CallOwner(const Callback& callback, Arguments... arguments)
{
    if (!callback)
        return;
    const Callback copy = callback;
    copy(arguments...);
}

uint32_t CategoryBitsOf(EnumGroup group)
{
    // Nothing is lost by the narrowing: the largest group, 2048, fits into 16 bits.
    return static_cast<uint16_t>(group);
}

} // namespace

bool PhysicsComponent::Initialized(physics::BodyDef bodyDef, physics::FixtureDef fixtureDef, EnumGroup group)
{
    PhysicsManager& manager = *PhysicsManager::Instance();
    physics::World* const world = manager.WorldSpace();
    // A locked world is in the middle of a step and takes no new bodies. A second body would leave
    // the first without an owner.
    if (mBody || mIsDestroyed || !world || world->IsLocked())
    {
        Debugger::LogError("The body cannot be created now, guid = {0}", mGuid);
        return false;
    }

    // Stored by hand, since nobody listens to the body yet. An angle of half pi is kept as 90
    // degrees and then converted once more for the body. The height starts at 0.
    mPosition = EngineVectorExtension::ToYZero3D(bodyDef.Position);
    mAngle = PhysicsHelper::FormatAngle(bodyDef.Angle * FP::Rad2Deg);
    bodyDef.Angle = PhysicsHelper::ToBoxRadian(mAngle);
    mBody = world->CreateBody(bodyDef);

    fixtureDef.Filter.CategoryBits = CategoryBitsOf(group);
    mFixture = mBody->CreateFixture(fixtureDef);
    // Hears goes by this number, so a body whose guid is below 1 stays unnoticed by the components
    // it touches.
    mBody->GUID = mGuid;
    mBody->GravityScale = 0;
    manager.AddPhysicsComponent(*this);

    // Filtering anew touches the broad phase, and so takes part in the order of the first contacts.
    if (group != EnumGroup::Max)
        SetLayerGroup(group);
    // Comes last, so that nothing during the creation reaches OnPositionUpdated.
    SetBodyEvents(true);
    return true;
}

void PhysicsComponent::SetBodyEvents(bool listen)
{
    if (mBody)
        mBody->PositionUpdated = listen ? this : nullptr;
}

void PhysicsComponent::SetTransform(FPVector position, FP angle)
{
    if (!mBody)
        return;
    // Set before the body is placed: between steps the report arrives from inside SetTransform,
    // and OnPositionUpdated already needs the new height.
    mHeight = position.Y;
    mBody->SetTransform(position.ToXZ(), PhysicsHelper::ToBoxRadian(angle));
}

void PhysicsComponent::OnPositionUpdated(physics::Body& body)
{
    const FPVector position = EngineVectorExtension::To3D(body.GetPosition(), mHeight);
    const FP angle = PhysicsHelper::FormatAngle(PhysicsHelper::ToMapAngle(body.GetAngle()));
    // A report without news disturbs neither owner nor lattice. A new height alone does count as a
    // change, even though the body stays where it is on the floor.
    if (position == mPosition && angle == mAngle)
        return;

    // The passengers follow while this body still tells its old place.
    if (mMoveComponent && position != mPosition)
    {
        mMoveComponent->UpdateBindPosition(mPosition, position);
        mMoveComponent->CheckVerticalMotion(mPosition, position);
    }
    if (mMoveComponent && angle != mAngle)
        mMoveComponent->UpdateBindRotate(mAngle, angle);

    // Stored before the callback, so that an owner who asks for Position() gets the new place.
    mPosition = position;
    mAngle = angle;
    CallOwner(mOwner.moved, position, angle);
    // The callback may have destroyed this component. GetActive is then false, and the check of
    // mBody below covers the same case for the add-ons.
    if (GetActive())
        mDataGroup.Tell(&PhysicsData::OnPositionUpdate);
    if (mBody)
        OnPlaceChanged();
}

bool PhysicsComponent::ContainsPoint(FPVector point) const
{
    return mFixture && mFixture->TestPoint(point.ToXZ());
}

FPVector PhysicsComponent::Gravity() const
{
    return mBody ? EngineVectorExtension::ToYZero3D(mBody->GetWorld().Gravity * mBody->GravityScale) : FPVector::Zero;
}

void PhysicsComponent::SetGravity(FPVector gravity)
{
    // Kept as a share of the world's pull: with -10 in the world, a wish for -5 gives a scale of
    // 0.5. The world's own gravity must not be zero.
    if (mBody)
        mBody->GravityScale = gravity.Y / mBody->GetWorld().Gravity.Y;
}

void PhysicsComponent::SetLinearDamping(FP damping)
{
    if (mBody)
        mBody->LinearDamping = damping;
}

EnumGroup PhysicsComponent::LayerGroup() const
{
    // Without a fixture the result is 0, which is none of the named groups.
    return static_cast<EnumGroup>(mFixture ? mFixture->GetFilter().CategoryBits : 0);
}

void PhysicsComponent::SetLayerGroup(EnumGroup group)
{
    // Only the category is given; the filter's other fields return to their defaults.
    if (mFixture)
        mFixture->SetFilter({.CategoryBits = CategoryBitsOf(group)});
}

void PhysicsComponent::SetActive(bool isActive)
{
    if (!mBody)
        return;
    // Read before SetActive changes the answer: a repeated true must not count as a return.
    const bool returns = isActive && !mBody->IsActive();
    mBody->SetActive(isActive);
    if (returns)
        OnPlaceChanged();
    ClearData();
}

void PhysicsComponent::SetIsSensor(bool isSensor)
{
    if (mFixture)
        mFixture->SetSensor(isSensor);
    else
        Debugger::LogError("[PhysicsComponent] Set IsSensor Error {0} {1}", "", "");
}

void PhysicsComponent::SetSpecialSensor(int guid, bool isSensor)
{
    if (mFixture)
        mFixture->SetSpecialSensor(guid, isSensor);
}

void PhysicsComponent::RemoveSpecialSensor(int guid)
{
    if (mFixture)
        mFixture->RemoveSpecialSensor(guid);
}

void PhysicsComponent::ClearSpecialSensor()
{
    if (mFixture)
        mFixture->ClearSpecialSensor();
}

void PhysicsComponent::SetLateUpdate(std::function<void()> callback)
{
    mOwner.lateUpdate = std::move(callback);
    IsNeedLateUpdate = true;
}

void PhysicsComponent::OnDeath(DeathTriggerType type)
{
    CallOwner(mOwner.death, type);
}

void PhysicsComponent::AddPhysicsData(std::unique_ptr<PhysicsData> data)
{
    // The move below empties the pointer, so the reference is taken first. It may be used only if
    // the group accepted the add-on.
    PhysicsData& added = *data;
    if (mDataGroup.AddData(std::move(data)))
        added.SetPhysicsComp(*this);
}

void PhysicsComponent::UpdateData()
{
    if (GetActive())
        mDataGroup.Tell(&PhysicsData::UpdateData);
}

void PhysicsComponent::AwaitGround()
{
    PhysicsManager::Instance()->EndDropImitate(*this);
    if (PhysicsData* const ground = GetPhysicsData(PhysicsDataID::Ground))
        static_cast<PhysicsGroundData*>(ground)->AwaitGround();
}

const std::vector<int>* PhysicsComponent::GetContactGroundIDs() const
{
    const PhysicsData* const ground = GetPhysicsData(PhysicsDataID::Ground);
    return ground ? ground->GetContactGroundIDs() : nullptr;
}

bool PhysicsComponent::OnContactFilterHandle(IPhysicsComponent& other)
{
    // Without a callback the answer is false, and the contact is allowed.
    return mOwner.filter && mOwner.filter(other.GUID());
}

void PhysicsComponent::OnCollisionEnter(physics::Body& other)
{
    if (!Hears(other))
        return;
    const int guid = other.GUID; // the callback may destroy the other body
    CallOwner(mOwner.enter, guid);
    if (GetActive())
        mDataGroup.Tell(&PhysicsData::OnCollisionEnter, guid);
}

void PhysicsComponent::OnCollisionStay(physics::Body& other, physics::Contact& contact)
{
    // Spares the work on the manifold when nobody would hear of it.
    if (!Hears(other) || (mDataGroup.IsEmpty() && !mOwner.stay))
        return;
    const int guid = other.GUID;
    // Worked out before anyone is told, as a listener may end the contact by destroying a body.
    const physics::WorldManifold manifold = contact.GetWorldManifold();
    const FPVector point = EngineVectorExtension::ToYZero3D(manifold.Points[0]);
    const FPVector normal = EngineVectorExtension::ToYZero3D(manifold.Normal);
    // Here the add-ons hear before the owner. If one of them brings about the destruction of this
    // component, mOwner is empty by the next call and CallOwner does nothing.
    if (GetActive())
        mDataGroup.Tell(&PhysicsData::OnCollisionStay, guid, point, normal);
    CallOwner(mOwner.stay, guid, point, normal);
}

void PhysicsComponent::OnCollisionExit(physics::Body& other)
{
    if (!Hears(other))
        return;
    const int guid = other.GUID;
    CallOwner(mOwner.exit, guid);
    if (GetActive())
        mDataGroup.Tell(&PhysicsData::OnCollisionExit, guid);
}

void PhysicsComponent::LateUpdate()
{
    CallOwner(mOwner.lateUpdate);
    UpdateData();
}

void PhysicsComponent::UnbindFromMovers()
{
    MoveComponentManager::Instance()->ForgetBody(*this);
}

void PhysicsComponent::Destroy()
{
    // The body is not to be touched here: the world may have freed it already.
    mIsDestroyed = true;
    mBody = nullptr;
    mFixture = nullptr;
    mDataGroup.RemoveAll();
    // Frees what the callbacks captured. One that is running goes on, because CallOwner holds a
    // copy.
    mOwner = {};
    mGuid = -1;
}

void PhysicsComponent::ForgetOwner()
{
    // The body stays in the world and still collides, but without the owner's contact filter.
    mOwner = {};
}

} // namespace brigade
