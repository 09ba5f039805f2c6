/*
 * Keeps the state of one pair of fixture children from step to step and tells a listener when
 * their touch begins, lasts and ends. Update computes a new manifold, or just a yes or no for a
 * sensor, and compares the result with the former mIsTouching to pick the event. Those events go
 * through the world's DeferredEventManager, while PreSolve is called directly and last.
 */
#include "physics/Contact.h"

#include "physics/CollisionUtils.h"
#include "physics/IContactListener.h"
#include "physics/World.h"

namespace brigade::physics
{

// Friction is the geometric mean, so 0.2 and 0.8 give 0.4, and a frictionless side makes the pair
// frictionless. Each edge names the other body, since it is linked into the list of its own.
Contact::Contact(Fixture& a, int indexA, Fixture& b, int indexB, ContactRegister::Builder evaluate)
    : Friction(FPMath::Sqrt(a.Friction * b.Friction)), Restitution(FPMath::Max(a.Restitution, b.Restitution)),
      mFixtureA(&a), mFixtureB(&b), mChildIndexA(indexA), mChildIndexB(indexB),
      mEvaluate(evaluate), mEdgeA{&b.GetBody(), this}, mEdgeB{&a.GetBody(), this}
{
}

WorldManifold Contact::GetWorldManifold() const
{
    WorldManifold manifold;
    manifold.Initialize(mManifold, mFixtureA->GetBody().GetTransform(), mFixtureA->GetShape().Radius,
                        mFixtureB->GetBody().GetTransform(), mFixtureB->GetShape().Radius);
    return manifold;
}

// One side is enough, and each is asked about the body it meets, so a fixture can be a sensor for
// some bodies and solid for others.
bool Contact::IsSensor() const
{
    return mFixtureA->GetSensor(mFixtureB->GetBody().GUID) || mFixtureB->GetSensor(mFixtureA->GetBody().GUID);
}

void Contact::Update(IContactListener* listener)
{
    Body& bodyA = mFixtureA->GetBody();
    Body& bodyB = mFixtureB->GetBody();
    const Shape& shapeA = mFixtureA->GetShape();
    const Shape& shapeB = mFixtureB->GetShape();
    // Copied before the evaluation writes over it: the impulses and PreSolve need the old points.
    const Manifold old = mManifold;
    const bool wasTouching = mIsTouching;
    const bool isSensor = IsSensor();
    mIsEnabled = true;

    if (isSensor)
    {
        mIsTouching = CollisionUtils::TestOverlap(shapeA, mChildIndexA, shapeB, mChildIndexB, bodyA.GetTransform(),
                                                  bodyB.GetTransform());
        mManifold.PointCount = 0;
    }
    else
    {
        mEvaluate(mManifold, shapeA, mChildIndexA, bodyA.GetTransform(), shapeB, bodyB.GetTransform());
        mIsTouching = mManifold.PointCount > 0;

        // A point that was there before goes on pushing as it did.
        for (int i = 0; i < mManifold.PointCount; ++i)
        {
            ManifoldPoint& point = mManifold.Points[i];
            point.NormalImpulse = point.TangentImpulse = 0;
            for (int j = 0; j < old.PointCount; ++j)
                if (old.Points[j].Id == point.Id)
                {
                    point.NormalImpulse = old.Points[j].NormalImpulse;
                    point.TangentImpulse = old.Points[j].TangentImpulse;
                    break;
                }
        }
        // Just a change wakes the bodies, so a lasting touch does not keep a resting pile awake.
        if (mIsTouching != wasTouching)
        {
            bodyA.SetAwake(true);
            bodyB.SetAwake(true);
        }
    }

    if (!listener)
        return;
    DeferredEventManager& events = bodyA.GetWorld().GetDeferredEventManager();
    if (mIsTouching && !wasTouching)
        events.OnBeginContact(*listener, *this);
    else if (mIsTouching)
        events.OnStayContact(*listener, *this);
    else if (wasTouching)
        events.OnEndContact(*listener, *this);
    if (mIsTouching && !isSensor)
        listener->PreSolve(*this, old);
}

} // namespace brigade::physics
