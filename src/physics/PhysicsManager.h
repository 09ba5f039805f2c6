#pragma once

#include "core/Singleton.h"
#include "physics/DropImitateComponent.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/IDestructionListener.h"
#include "physics/dynamics/World.h"

#include <unordered_map>

namespace brigade
{

/// The battle's facade of its physics world. Battle objects register their physics components here and get collision
/// callbacks through them.
class PhysicsManager final : public Singleton<PhysicsManager>,
                             public physics::IContactListener,
                             public physics::IDestructionListener
{
public:
    /// How far below the death height a fall ends.
    static constexpr FP FallMargin = FP::FromRaw(0xC0000000); // 0.75

    /// The height below which a falling object is lost; a matter of the stage, 0 in every new battle.
    FP DeathHeight;

    /// Creates the world of a battle; the length of its steps is in milliseconds.
    void Initialize(FP frameLength);
    /// Ends the battle's world.
    void Clear() override;
    void Dispose() { Clear(); }
    /// Null between two battles.
    physics::World* WorldSpace() const { return mWorldSpace.get(); }

    /// One battle step: steps the world, runs the collision callbacks, and moves what is dragged.
    void Update(FP deltaTime);
    /// Moves an object at the end of this step, by the same distance however many traps drag it.
    void AppendDragDirection(int guid, FPVector direction);
    /// Makes the next step look for new contacts before anything else.
    void NotifyRefreshContact();

    /// Null, with a log line, when there is none or it is destroyed.
    IPhysicsComponent* GetPhysicsComponent(int guid) const;
    /// -1 for a component that is not registered.
    int GetGuid(const IPhysicsComponent& component) const;
    /// The first component of a guid stays.
    void AddPhysicsComponent(IPhysicsComponent& component);
    /// Destroys the body and the component. While the world is locked both stay, but forget their owner.
    void RemovePhysicsComponent(IPhysicsComponent& component);

    /// Lets an object fall.
    void RunDropImitate(IPhysicsComponent& component, bool canStop);
    void EndDropImitate(const IPhysicsComponent& component);
    bool IsDroping(const IPhysicsComponent& component) const { return GetDropImitate(component) != nullptr; }
    /// The running fall of an object, or null.
    DropImitateComponent* GetDropImitate(const IPhysicsComponent& component) const;

    /// Null without a world, or while it is locked. The joint may be kept: it outlives its bodies, without effect.
    std::shared_ptr<physics::Joint> CreateJoint(const physics::JointDef& def);
    void DestroyJoint(physics::Joint& joint);

    /// Returns true for a pair that must not collide, because one of the two components says so.
    bool OnContactFilterHandle(physics::Fixture& a, physics::Fixture& b);
    void BeginContact(physics::Contact& contact) override;
    void EndContact(physics::Contact& contact) override;
    void StayContact(physics::Contact& contact) override;
    void PreSolve(physics::Contact& /*contact*/, const physics::Manifold& /*oldManifold*/) override {}
    void PostSolve(physics::Contact& /*contact*/, const physics::ContactImpulse& /*impulse*/) override {}
    void LateUpdate() override;
    void SayGoodbye(physics::Joint& /*joint*/) override {}
    void SayGoodbye(physics::Fixture& /*fixture*/) override {}

private:
    struct Drag
    {
        int guid;
        FPVector direction;
    };

    IPhysicsComponent* Find(int guid) const;
    /// Calls each component of a contact with the other one's body.
    template <typename Notify>
    void NotifyBoth(const char* event, const physics::Contact& contact, Notify notify);
    void MoveDragged();

    std::shared_ptr<physics::World> mWorldSpace;
    std::shared_ptr<physics::World> mLastWorld; ///< kept until the next step, as are the removed components
    std::unordered_map<int, IPhysicsComponent*> mPhysicsObjDic;
    std::vector<std::shared_ptr<IPhysicsComponent>> mPhysicsObjs; ///< in the order of their registration
    std::vector<std::shared_ptr<IPhysicsComponent>> mRemoved; ///< kept until the next step: one may still be running
    std::vector<Drag> mDrags;                                 ///< in the order of their first direction
    FP mDragSpeed;
    std::vector<std::unique_ptr<DropImitateComponent>> mDropImitates;
    std::vector<physics::Body*> mLeftBodies; ///< of falls that ended while the world was locked
};

} // namespace brigade
