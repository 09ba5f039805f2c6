#pragma once

#include "battle/map/bodies/EnumGroup.h"
#include "battle/map/bodies/PhysicsDataGroup.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/IPhysicsComponent.h"

#include <functional>

namespace brigade
{

class MoveComponent;
class PhysicsBoxComponent;
enum class DeathTriggerType : int;

/// Gives a battle object a body in the physics world, whose plane is the kitchen floor; the height is kept beside it.
///
/// Made with std::make_shared and initialised once by a subclass, which registers it with the physics manager. It ends
/// through PhysicsManager::RemovePhysicsComponent. Without a body it reads as zero and ignores what is written.
class PhysicsComponent : public IPhysicsComponent, private physics::IPositionListener
{
public:
    explicit PhysicsComponent(int guid = 0) : mGuid(guid) {}

    int GUID() const final { return mGuid; }
    bool IsDestroyed() const final { return mIsDestroyed; }
    physics::Body* Body() const final { return mBody; }
    /// Null for a body that is no box.
    virtual PhysicsBoxComponent* AsBox() { return nullptr; }

    // Position and angle change only when the world reports them: at once between steps, else after the step. A new
    // world reports nothing before the end of its first step.

    FPVector Position() const final { return mPosition; }
    void SetPosition(FPVector position) final { SetTransform(position, mAngle); }
    /// In degrees, 0 to 360. Each placement drifts a little on its way through radians.
    FP Angle() const { return mAngle; }
    void SetAngle(FP angle) { SetTransform(mPosition, angle); }
    void SetTransform(FPVector position, FP angle);

    /// On the floor; zero while the body is inactive.
    physics::AABB BoundingBox() const { return mBody ? mBody->GetAABB() : physics::AABB::Zero; }
    /// Whether the shape covers the place on the floor below the point.
    bool ContainsPoint(FPVector point) const;
    /// The world's gravity as this body feels it: along Z, and zero unless it was set.
    FPVector Gravity() const;
    /// Takes only Y.
    void SetGravity(FPVector gravity);
    FP Mass() const { return mBody ? mBody->Mass() : 0; }
    /// Has no effect: the kind of body decides the mass.
    void SetMass(FP /*mass*/) {}
    FP LinearDamping() const { return mBody ? mBody->LinearDamping : 0; }
    void SetLinearDamping(FP damping);
    EnumGroup LayerGroup() const;
    void SetLayerGroup(EnumGroup group);
    bool GetActive() const { return mBody && mBody->IsActive(); }
    /// An inactive body touches nothing. Either way the add-ons forget their contacts.
    void SetActive(bool isActive);

    /// A sensor reports what it touches and pushes nothing.
    bool IsSensor() const { return GetSpecialSensor(-1); }
    void SetIsSensor(bool isSensor);
    /// Whether it is a sensor towards one object: its own entry, or else IsSensor.
    bool GetSpecialSensor(int guid) const { return mFixture && mFixture->GetSensor(guid); }
    void SetSpecialSensor(int guid, bool isSensor);
    void RemoveSpecialSensor(int guid);
    void ClearSpecialSensor();

    /// The mover that drives this body, or null.
    MoveComponent* GetMoveComponent() const { return mMoveComponent; }
    void SetMoveComponent(MoveComponent* mover) { mMoveComponent = mover; }
    /// The mover that carries this body as a passenger, or null.
    MoveComponent* ParentMoveComponent() const { return mParentMoveComponent; }
    void SetParentMoveComponent(MoveComponent* mover) { mParentMoveComponent = mover; }

    // The owner's callbacks; each replaces the one before. The int is the guid of the other object.

    /// After every change of position or angle.
    void SetPositionUpdatedCallback(std::function<void(FPVector, FP)> callback) { mOwner.moved = std::move(callback); }
    /// True forbids any contact with that object.
    void SetContactFilter(std::function<bool(int)> callback) { mOwner.filter = std::move(callback); }
    void SetCollisionEnter(std::function<void(int)> callback) { mOwner.enter = std::move(callback); }
    /// With the contact's point and normal; both are zero for a sensor.
    void SetCollisionStay(std::function<void(int, FPVector, FPVector)> callback) { mOwner.stay = std::move(callback); }
    void SetCollisionExit(std::function<void(int)> callback) { mOwner.exit = std::move(callback); }
    void SetOnDeath(std::function<void(DeathTriggerType)> callback) { mOwner.death = std::move(callback); }
    /// After each physics step; also sets IsNeedLateUpdate.
    void SetLateUpdate(std::function<void()> callback);
    const std::function<void()>& LateUpdateCallBack() const { return mOwner.lateUpdate; }
    /// Tells the owner of a death.
    void OnDeath(DeathTriggerType type);

    // Add-ons

    void AddPhysicsData(std::unique_ptr<PhysicsData> data);
    PhysicsData* GetPhysicsData(PhysicsDataID id) const { return mDataGroup.GetPhysicsData(id); }
    void RemovePhysicsData(PhysicsDataID id) { mDataGroup.RemovePhysicsData(id); }
    /// They forget their contacts and stay attached.
    void ClearData() { mDataGroup.Tell(&PhysicsData::Clear); }
    void UpdateData();
    /// For a body that was put where there is ground: ends its fall, and begins none before it has found that ground.
    void AwaitGround();
    /// The guids of the grounds under the body; null without the ground add-on.
    const std::vector<int>* GetContactGroundIDs() const;

    // For the physics manager

    bool OnContactFilterHandle(IPhysicsComponent& other) final;
    void OnCollisionEnter(physics::Body& other) final;
    void OnCollisionStay(physics::Body& other, physics::Contact& contact) final;
    void OnCollisionExit(physics::Body& other) final;
    void LateUpdate() final;
    void UnbindFromMovers() final;
    void Destroy() override;
    void ForgetOwner() override;
    /// Starts or stops listening to the body's position reports.
    void SetBodyEvents(bool listen);

protected:
    /// Creates and registers the body; the definition's angle is the object's, in radians. False, with an error line,
    /// when there is a body already or no world that can take one.
    bool Initialized(physics::BodyDef bodyDef, physics::FixtureDef fixtureDef, EnumGroup group);
    /// The body has moved, turned or become active.
    virtual void OnPlaceChanged() {}

private:
    struct Callbacks
    {
        std::function<void(FPVector, FP)> moved;
        std::function<bool(int)> filter;
        std::function<void(int)> enter;
        std::function<void(int, FPVector, FPVector)> stay;
        std::function<void(int)> exit;
        std::function<void(DeathTriggerType)> death;
        std::function<void()> lateUpdate;
    };

    void OnPositionUpdated(physics::Body& body) final;
    /// Bodies without a battle object, such as those of falls, are nobody's concern.
    bool Hears(const physics::Body& other) const { return !mIsDestroyed && other.GUID >= 1; }

    int mGuid;
    bool mIsDestroyed = false;
    FPVector mPosition;
    FP mAngle;
    FP mHeight; ///< as last set; the next report takes it into mPosition
    physics::Body* mBody = nullptr;
    physics::Fixture* mFixture = nullptr;
    MoveComponent* mMoveComponent = nullptr;
    MoveComponent* mParentMoveComponent = nullptr;
    PhysicsDataGroup mDataGroup;
    Callbacks mOwner;
};

} // namespace brigade
