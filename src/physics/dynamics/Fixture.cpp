/*
 * Ties a cloned shape to its body and keeps one broad-phase proxy for each child of the shape.
 * CreateProxies enters them, Synchronize moves them along with the body, and DestroyProxies takes
 * them out again. Changes of filter or sensor state do not touch contacts directly; they flag
 * contacts, touch proxies or wake the body.
 */
#include "physics/dynamics/Fixture.h"

#include "physics/collision/BroadPhase.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/World.h"

namespace brigade::physics
{

// The proxy count comes from mShape, which must therefore stay declared before mProxies. The
// vector must not be resized later, since the broad phase is given pointers to its elements.
Fixture::Fixture(Body& body, const FixtureDef& def)
    : Friction(def.Friction), Restitution(def.Restitution), UserData(def.UserData), mBody(&body),
      mShape(def.Shape->Clone()), mProxies(mShape->GetChildCount()), mDensity(def.Density), mFilter(def.Filter),
      mIsSensor(def.IsSensor)
{
    for (size_t i = 0; i < mProxies.size(); ++i)
    {
        mProxies[i].Fixture = this;
        mProxies[i].ChildIndex = static_cast<int>(i);
    }
}

void Fixture::SetFilter(const Filter& filter)
{
    mFilter = filter;
    Refilter();
}

void Fixture::Refilter()
{
    for (const ContactEdge& edge : mBody->ContactEdges())
        if (&edge.Contact->FixtureA() == this || &edge.Contact->FixtureB() == this)
            edge.Contact->mIsToBeFiltered = true;

    // Pairs that were refused so far may be allowed now.
    for (const FixtureProxy& proxy : mProxies)
        if (proxy.ProxyId != BroadPhase::NullProxy)
            mBody->GetWorld().mContactManager.broadPhase.TouchProxy(proxy.ProxyId);
}

void Fixture::SetSensor(bool isSensor)
{
    if (mIsSensor == isSensor)
        return;
    // Contacts are updated for awake bodies only, so a sleeping one would not react to the change.
    mBody->SetAwake(true);
    mIsSensor = isSensor;
}

bool Fixture::GetSensor(int guid) const
{
    for (const auto& [known, isSensor] : mSpecialSensors)
        if (known == guid)
            return isSensor;
    return mIsSensor;
}

void Fixture::SetSpecialSensor(int guid, bool isSensor)
{
    // Keeps one entry per guid. GetSensor takes the first match, so an older entry would otherwise
    // hide the new one.
    RemoveSpecialSensor(guid);
    mSpecialSensors.emplace_back(guid, isSensor);
}

void Fixture::RemoveSpecialSensor(int guid)
{
    std::erase_if(mSpecialSensors, [guid](const auto& entry) { return entry.first == guid; });
}

bool Fixture::TestPoint(FPVector2 point) const
{
    return mShape->TestPoint(mBody->GetTransform(), point);
}

std::optional<RayCastOutput> Fixture::RayCast(const RayCastInput& ray, int childIndex) const
{
    return mShape->RayCast(ray, mBody->GetTransform(), childIndex);
}

void Fixture::CreateProxies(BroadPhase& broadPhase, const Transform& transform)
{
    for (FixtureProxy& proxy : mProxies)
    {
        proxy.AABB = mShape->ComputeAABB(transform, proxy.ChildIndex);
        proxy.ProxyId = broadPhase.CreateProxy(proxy.AABB, &proxy);
    }
}

void Fixture::DestroyProxies(BroadPhase& broadPhase)
{
    for (FixtureProxy& proxy : mProxies)
    {
        if (proxy.ProxyId != BroadPhase::NullProxy)
            broadPhase.DestroyProxy(proxy.ProxyId);
        // The reset makes a second call do nothing and lets Refilter skip the proxy.
        proxy.ProxyId = BroadPhase::NullProxy;
    }
}

void Fixture::Synchronize(BroadPhase& broadPhase, const Transform& from, const Transform& to)
{
    for (FixtureProxy& proxy : mProxies)
    {
        // The box covers both the start and the end pose, so a fast body still meets what lies
        // between. The proxies must have been created before.
        proxy.AABB =
            AABB::Combine(mShape->ComputeAABB(from, proxy.ChildIndex), mShape->ComputeAABB(to, proxy.ChildIndex));
        broadPhase.MoveProxy(proxy.ProxyId, proxy.AABB, to.Position - from.Position);
    }
}

} // namespace brigade::physics
