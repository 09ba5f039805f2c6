#pragma once

#include "physics/common/Slab.h"
#include "physics/dynamics/Filter.h"
#include "physics/shapes/Shape.h"

#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace brigade::physics
{

class Body;
class BroadPhase;
class Fixture;

struct FixtureDef
{
    const physics::Shape* Shape = nullptr; ///< cloned
    physics::Filter Filter;
    FP Density;
    FP Friction = FP::EN1 * 2;
    FP Restitution;
    bool IsSensor = false;
    void* UserData = nullptr;
};

/// One child of a fixture's shape as the broad phase knows it.
struct FixtureProxy
{
    physics::AABB AABB; ///< without the margin that the broad phase adds
    physics::Fixture* Fixture = nullptr;
    int ChildIndex = 0;
    int ProxyId = -1;  ///< -1 while not in the broad phase
    uint64_t mark = 0; ///< the stamp of ContactManager's duplicate check
};

/// A shape attached to a body, with its material and collision filter.
class Fixture
{
public:
    FP Friction;
    FP Restitution;
    void* UserData;

    Body& GetBody() const { return *mBody; }
    const Shape& GetShape() const { return *mShape; }
    FP Density() const { return mDensity; }
    /// Takes effect with the body's next ResetMassData.
    void SetDensity(FP density) { mDensity = density; }

    const Filter& GetFilter() const { return mFilter; }
    /// The contacts are filtered again in the next step.
    void SetFilter(const Filter& filter);
    void Refilter();

    /// A sensor reports overlaps but has no collision response.
    bool IsSensor() const { return mIsSensor; }
    void SetSensor(bool isSensor);
    /// Whether the fixture is a sensor for the bodies of one battle object: their own entry, or else IsSensor.
    bool GetSensor(int guid) const;
    void SetSpecialSensor(int guid, bool isSensor);
    void RemoveSpecialSensor(int guid);
    void ClearSpecialSensor() { mSpecialSensors.clear(); }

    bool TestPoint(FPVector2 point) const;
    std::optional<RayCastOutput> RayCast(const RayCastInput& ray, int childIndex) const;
    MassData GetMassData() const { return mShape->ComputeMass(mDensity); }
    /// The child's box as of the last synchronisation, without margin.
    const AABB& GetAABB(int childIndex) const { return mProxies[childIndex].AABB; }
    /// One for each child of the shape; they lie in the broad phase while the body is active.
    std::span<const FixtureProxy> Proxies() const { return mProxies; }

    Fixture* Previous = nullptr; ///< on the body
    Fixture* Next = nullptr;

private:
    friend class Body;
    friend class World;
    friend class Slab<Fixture>;

    Fixture(Body& body, const FixtureDef& def);

    void CreateProxies(BroadPhase& broadPhase, const Transform& transform);
    void DestroyProxies(BroadPhase& broadPhase);
    /// Updates the proxies to the swept AABBs between two transforms.
    void Synchronize(BroadPhase& broadPhase, const Transform& from, const Transform& to);

    Body* mBody;
    std::unique_ptr<Shape> mShape;
    std::vector<FixtureProxy> mProxies;
    std::vector<std::pair<int, bool>> mSpecialSensors; ///< by guid; a handful at most
    FP mDensity;
    Filter mFilter;
    bool mIsSensor;
    bool mIsDying = false;
};

} // namespace brigade::physics
