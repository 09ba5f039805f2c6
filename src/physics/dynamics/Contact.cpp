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
    manifold.Initialize(mManifold, GetFixtureA().GetBody().GetTransform(), GetFixtureA().GetShape().Radius,
                        GetFixtureB().GetBody().GetTransform(), GetFixtureB().GetShape().Radius);
    return manifold;
}

bool Contact::IsSensor() const
{
    return GetFixtureA().GetSensor(GetFixtureB().GetBody().GUID) ||
           GetFixtureB().GetSensor(GetFixtureA().GetBody().GUID);
}

void Contact::Update(IContactListener* listener)
{
    Body& bodyA = GetFixtureA().GetBody();
    Body& bodyB = GetFixtureB().GetBody();
    const Shape& shapeA = GetFixtureA().GetShape();
    const Shape& shapeB = GetFixtureB().GetShape();
    const Manifold old = mManifold;
    const bool wasTouching = mIsTouching;
    const bool isSensor = IsSensor();
    mIsEnabled = true;

    if (isSensor)
    {
        mIsTouching = CollisionUtils::TestOverlap(shapeA, ChildIndexA(), shapeB, ChildIndexB(), bodyA.GetTransform(),
                                                  bodyB.GetTransform());
        mManifold.PointCount = 0;
    }
    else
    {
        mEvaluate(mManifold, shapeA, ChildIndexA(), bodyA.GetTransform(), shapeB, bodyB.GetTransform());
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
