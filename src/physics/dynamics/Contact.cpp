/*
 * Holds the state of one pair of fixtures and refreshes it in each collision pass. Update either
 * tests a sensor for overlap or computes a new manifold, carries over the impulses of points that
 * persist, and compares touching before and after to choose the event. Begin, stay and end go
 * through the world's deferred events, whereas PreSolve is called directly.
 */
#include "physics/dynamics/Contact.h"

#include "physics/collision/CollisionUtils.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/World.h"

namespace brigade::physics
{

Contact::Contact(FixtureProxy& a, FixtureProxy& b, ContactRegister::Builder evaluate)
    : Friction(FPMath::Sqrt(a.Fixture->Friction * b.Fixture->Friction)),
      Restitution(FPMath::Max(a.Fixture->Restitution, b.Fixture->Restitution)), mProxyA(&a), mProxyB(&b),
      mEvaluate(evaluate), mEdgeA{&b.Fixture->GetBody(), this}, mEdgeB{&a.Fixture->GetBody(), this}
{
}

WorldManifold Contact::GetWorldManifold() const
{
    WorldManifold manifold;
    manifold.Initialize(mManifold, FixtureA().GetBody().GetTransform(), FixtureA().GetShape().Radius,
                        FixtureB().GetBody().GetTransform(), FixtureB().GetShape().Radius);
    return manifold;
}

bool Contact::IsSensor() const
{
    // The answer depends on the other body's GUID, so it is asked anew each time.
    return FixtureA().GetSensor(FixtureB().GetBody().GUID) || FixtureB().GetSensor(FixtureA().GetBody().GUID);
}

void Contact::Update(IContactListener* listener)
{
    Body& bodyA = FixtureA().GetBody();
    Body& bodyB = FixtureB().GetBody();
    const Shape& shapeA = FixtureA().GetShape();
    const Shape& shapeB = FixtureB().GetShape();
    // Copied because the evaluation overwrites the manifold, while matching and PreSolve need the
    // previous one.
    const Manifold old = mManifold;
    const bool wasTouching = mIsTouching;
    const bool isSensor = IsSensor();
    mIsEnabled = true;

    if (isSensor)
    {
        mIsTouching = CollisionUtils::TestOverlap(shapeA, ChildIndexA(), shapeB, ChildIndexB(), bodyA.GetTransform(),
                                                  bodyB.GetTransform());
        // Without points, a sensor has nothing to push with.
        mManifold.PointCount = 0;
    }
    else
    {
        mEvaluate(mManifold, shapeA, ChildIndexA(), bodyA.GetTransform(), shapeB, bodyB.GetTransform());
        mIsTouching = mManifold.PointCount > 0;

        // Matching points keep their impulses, for warm starting.
        for (int i = 0; i < mManifold.PointCount; ++i)
        {
            ManifoldPoint& point = mManifold.Points[i];
            // A point without a match starts from zero.
            point.NormalImpulse = point.TangentImpulse = 0;
            for (int j = 0; j < old.PointCount; ++j)
                if (old.Points[j].Id == point.Id)
                {
                    point.NormalImpulse = old.Points[j].NormalImpulse;
                    point.TangentImpulse = old.Points[j].TangentImpulse;
                    break;
                }
        }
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
    // Comes after the re-enabling above, so a listener's SetEnabled(false) lasts until the next
    // Update.
    if (mIsTouching && !isSensor)
        listener->PreSolve(*this, old);
}

} // namespace brigade::physics
