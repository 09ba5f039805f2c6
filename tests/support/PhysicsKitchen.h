#pragma once

#include "physics/CircleShape.h"
#include "physics/PhysicsManager.h"
#include "physics/PolygonShape.h"

#include <vector>

namespace brigade
{

/// A body with just enough around it to take part in a battle's physics.
class PhysicsDummy : public IPhysicsComponent, public physics::IPositionListener
{
public:
    PhysicsDummy(int guid, physics::BodyDef bodyDef, physics::FixtureDef fixtureDef, const physics::Shape& shape,
                 uint32_t layer)
        : mGuid(guid), mPosition(bodyDef.Position.X, 0, bodyDef.Position.Y)
    {
        bodyDef.GravityScale = 0;
        fixtureDef.Shape = &shape;
        fixtureDef.Filter.CategoryBits = layer;
        mBody = PhysicsManager::Instance()->WorldSpace()->CreateBody(bodyDef);
        mBody->CreateFixture(fixtureDef);
        mBody->GUID = guid;
        mBody->PositionUpdated = this;
    }

    int GUID() const override { return mGuid; }
    bool IsDestroyed() const override { return !mBody; }
    physics::Body* Body() const override { return mBody; }
    FPVector Position() const override { return mPosition; }
    void SetPosition(FPVector position) override
    {
        mPosition.Y = position.Y;
        mBody->SetTransform(position.ToXZ(), mBody->GetAngle());
    }
    void OnPositionUpdated(physics::Body& body) override
    {
        mPosition = {body.GetPosition().X, mPosition.Y, body.GetPosition().Y};
    }

    bool OnContactFilterHandle(IPhysicsComponent& /*other*/) override { return false; }
    void OnCollisionEnter(physics::Body& /*other*/) override { ++Enters; }
    void OnCollisionStay(physics::Body& /*other*/, physics::Contact& /*contact*/) override { ++Stays; }
    void OnCollisionExit(physics::Body& /*other*/) override { ++Exits; }
    bool IsNeedLateUpdate() const override { return false; }
    void LateUpdate() override {}
    void UnbindFromMovers() override {}
    void Destroy() override
    {
        mBody = nullptr;
        mGuid = -1;
    }
    void ForgetOwner() override {}

    int Enters = 0, Stays = 0, Exits = 0;

private:
    int mGuid;
    physics::Body* mBody;
    FPVector mPosition;
};

/// A full kitchen in the battle's physics: rows of fixed stations, chefs who run into them and each other, loose items,
/// and a carried station that is pressed against a wall.
class PhysicsKitchen
{
public:
    static constexpr int BoxesInRow = 12, Rows = 10, Chefs = 8, Items = 20;

    /// Several floors lie side by side. Boxes for which the filter says no are left out.
    template <typename Filter>
    PhysicsKitchen(int floors, Filter hasBox)
    {
        PhysicsManager::Instance()->Initialize(FrameLength);
        for (int floor = 0; floor < floors; ++floor)
            AddFloor(floor, hasBox);
    }
    explicit PhysicsKitchen(int floors = 1) : PhysicsKitchen(floors, [](size_t) { return true; }) {}
    ~PhysicsKitchen() { PhysicsManager::Instance()->Clear(); }
    PhysicsKitchen(const PhysicsKitchen&) = delete;
    PhysicsKitchen& operator=(const PhysicsKitchen&) = delete;

    void Step()
    {
        // Every chef runs for a while, then turns; all directions come from one counter.
        for (size_t i = 0; i < mChefs.size(); ++i)
        {
            if ((mSteps + 7 * i) % 40 == 0)
                mHeadings[i] = Next() % 360;
            const FP heading = static_cast<int>(mHeadings[i]);
            mChefs[i]->Body()->SetLinearVelocity(5 * FPVector2(FPMath::Cos(heading), FPMath::Sin(heading)));
        }
        for (PhysicsDummy* station : mCarried)
            station->Body()->SetLinearVelocity({0, -3});
        PhysicsManager::Instance()->Update(FrameLength);
        ++mSteps;
    }

    /// Folds the state of all bodies into a digest.
    void AddTo(uint64_t& digest) const
    {
        const auto add = [&digest](FP value)
        { digest = (digest ^ static_cast<uint64_t>(value.RawValue())) * 0x100000001B3 + (digest >> 29); };
        for (const physics::Body& body : PhysicsManager::Instance()->WorldSpace()->Bodies())
        {
            add(body.GetPosition().X);
            add(body.GetPosition().Y);
            add(body.GetAngle());
            add(body.LinearVelocity().X);
            add(body.LinearVelocity().Y);
        }
    }

    /// In the order of their numbers.
    std::vector<PhysicsDummy*> Boxes;

private:
    static inline const FP FrameLength = FP::Ratio(1000, 30);

    template <typename Filter>
    void AddFloor(int floor, Filter hasBox)
    {
        using namespace physics;
        const FP left = floor * 20;
        BodyDef bodyDef;
        FixtureDef fixtureDef;
        fixtureDef.Friction = 0;
        PolygonShape box;

        bodyDef.Position = {left + 6, 15};
        box.SetAsBox(9, 17);
        fixtureDef.IsSensor = true;
        Add(bodyDef, fixtureDef, box, 32);
        fixtureDef.IsSensor = false;

        for (const FPVector2 side : {FPVector2(-3, 15), FPVector2(15, 15)})
        {
            bodyDef.Position = {left + side.X, side.Y};
            box.SetAsBox(FP::Half, 17);
            Add(bodyDef, fixtureDef, box, 1);
        }
        for (const FPVector2 side : {FPVector2(6, -2), FPVector2(6, 32)})
        {
            bodyDef.Position = {left + side.X, side.Y};
            box.SetAsBox(9, FP::Half);
            Add(bodyDef, fixtureDef, box, 1);
        }
        box.SetAsBox(FP::Half, FP::Half);
        for (int i = 0; i < BoxesInRow * Rows; ++i)
        {
            const size_t number = mNumbered++;
            bodyDef.Position = {left + i % BoxesInRow, 3 * (i / BoxesInRow) + 1};
            if (hasBox(number))
                Boxes.push_back(Add(bodyDef, fixtureDef, box, 1));
        }

        bodyDef.BodyType = BodyType::DynamicBody;
        bodyDef.LinearDamping = 2;
        bodyDef.AngularDamping = FP::Ratio(3, 10);
        fixtureDef.Density = 1;
        fixtureDef.Friction = 1;
        const CircleShape item(FP::Ratio(2, 10));
        for (int i = 0; i < Items; ++i)
        {
            bodyDef.Position = {left + (i * 7) % 12, 3 * (i % 10) + FP::Ratio(24, 10)};
            Add(bodyDef, fixtureDef, item, 2);
        }

        bodyDef.LinearDamping = bodyDef.AngularDamping = FP::MaxValue;
        bodyDef.FixedRotation = true;
        bodyDef.Position = {left - 1 - FP::EN1, -FP::EN1 * 9};
        PhysicsDummy* const station = Add(bodyDef, fixtureDef, box, 1024);
        station->Body()->SetMassData({FP::MaxValue, {}, 0});
        station->Body()->IsAlwaysAwake = true;
        mCarried.push_back(station);

        bodyDef.LinearDamping = bodyDef.AngularDamping = 0;
        fixtureDef.Friction = 0;
        const CircleShape chef(FP::Ratio(4, 10));
        for (int i = 0; i < Chefs; ++i)
        {
            bodyDef.Position = {left + (i * 5) % 12, 3 * i + FP::Ratio(25, 10)};
            PhysicsDummy* const added = Add(bodyDef, fixtureDef, chef, 4);
            added->Body()->SetMassData({1, {}, 0});
            added->Body()->IsAlwaysAwake = true;
            mChefs.push_back(added);
            mHeadings.push_back(0);
        }
    }

    PhysicsDummy* Add(const physics::BodyDef& bodyDef, const physics::FixtureDef& fixtureDef,
                      const physics::Shape& shape, uint32_t layer)
    {
        const auto dummy = std::make_shared<PhysicsDummy>(mNextGuid++, bodyDef, fixtureDef, shape, layer);
        PhysicsManager::Instance()->AddPhysicsComponent(*dummy);
        return dummy.get();
    }

    uint32_t Next() { return (mRandom = mRandom * 1664525 + 1013904223) >> 8; }

    int mNextGuid = 10000;
    size_t mNumbered = 0;
    size_t mSteps = 0;
    uint32_t mRandom = 1;
    std::vector<PhysicsDummy*> mChefs, mCarried;
    std::vector<uint32_t> mHeadings;
};

} // namespace brigade
