/*
 * Puts bare bodies into the physics manager's world and steps it, so that contacts and movement
 * can be tested without battle objects. The public Add methods describe a body and a fixture, and
 * end in one private Add, which makes a PhysicsDummy and registers it with the manager. The dummy
 * answers the manager's calls and passes contacts on to the test's callbacks. The manager has to
 * be initialized, as PhysicsBattle does, before the first dummy takes the world from it.
 */
#pragma once

#include "physics/PhysicsManager.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"

#include <functional>
#include <string_view>

namespace brigade
{

/// A battle object's body with nothing of the object around it.
class PhysicsDummy final : public IPhysicsComponent, public physics::IPositionListener
{
public:
    // The plane's Y is the depth Z here: a body at (3, 5) starts at (3, 0, 5).
    PhysicsDummy(int guid, physics::BodyDef bodyDef, physics::FixtureDef fixtureDef, const physics::Shape& shape,
                 uint32_t layer)
        : mGuid(guid), mPosition(bodyDef.Position.X, 0, bodyDef.Position.Y)
    {
        bodyDef.GravityScale = 0;
        // The definition only points at the shape, often a temporary of the caller, which lasts
        // through CreateFixture below.
        fixtureDef.Shape = &shape;
        fixtureDef.Filter.CategoryBits = layer;
        mBody = PhysicsManager::Instance()->WorldSpace()->CreateBody(bodyDef);
        mBody->CreateFixture(fixtureDef);
        mBody->GUID = guid;
        // The body is given a bare pointer, so the dummy has to live as long as the body reports
        // positions.
        mBody->PositionUpdated = this;
    }

    /// Called with "enter", "stay" or "exit" and the guid of the other body.
    std::function<void(std::string_view, int)> OnContact;
    /// Called with "late" or "unbind".
    std::function<void(std::string_view)> OnNotice;
    /// Refuses to touch the object with this guid.
    int Avoided = 0;

    int GUID() const override { return mGuid; }
    bool IsDestroyed() const override { return !mBody; }
    physics::Body* Body() const override { return mBody; }
    FPVector Position() const override { return mPosition; }
    // Stores only the height. X and Z arrive through OnPositionUpdated once the body reports them.
    // Needs a body, so it can't be called after Destroy.
    void SetPosition(FPVector position) override
    {
        mPosition.Y = position.Y;
        mBody->SetTransform(position.ToXZ(), mBody->GetAngle());
    }
    void OnPositionUpdated(physics::Body& body) override
    {
        mPosition = {body.GetPosition().X, mPosition.Y, body.GetPosition().Y};
    }

    // True means refused. The 0 that Avoided starts with matches none of the battle's bodies,
    // whose guids begin at 10000.
    bool OnContactFilterHandle(IPhysicsComponent& other) override { return other.GUID() == Avoided; }
    void OnCollisionEnter(physics::Body& other) override { Tell("enter", other); }
    void OnCollisionStay(physics::Body& other, physics::Contact& /*contact*/) override { Tell("stay", other); }
    void OnCollisionExit(physics::Body& other) override { Tell("exit", other); }
    void LateUpdate() override { Note("late"); }
    void UnbindFromMovers() override { Note("unbind"); }
    // Lets go of the body without removing it from the world here. From then on IsDestroyed holds
    // and GUID gives -1.
    void Destroy() override
    {
        mBody = nullptr;
        mGuid = -1;
    }
    void ForgetOwner() override { OnContact = {}; }

private:
    void Note(std::string_view what) const
    {
        if (OnNotice)
            OnNotice(what);
    }
    void Tell(std::string_view what, const physics::Body& other) const
    {
        // Held here, since the object may go while it is told.
        if (const auto onContact = OnContact)
            onContact(what, other.GUID);
    }

    int mGuid;
    physics::Body* mBody;
    FPVector mPosition;
};

/// A battle as far as the physics manager knows it, with bodies like those of the kitchen. Lengths are in units, steps
/// are a thirtieth of a second.
class PhysicsBattle
{
public:
    PhysicsBattle() { PhysicsManager::Instance()->Initialize(FrameLength); }
    ~PhysicsBattle() { PhysicsManager::Instance()->Clear(); }
    // The manager is a single instance, so the destructor of a copy would clear it under the
    // battle that still runs.
    PhysicsBattle(const PhysicsBattle&) = delete;
    PhysicsBattle& operator=(const PhysicsBattle&) = delete;

    void Step(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            PhysicsManager::Instance()->Update(FrameLength);
    }

    PhysicsDummy& AddChef(FPVector2 position)
    {
        physics::BodyDef def = At(position, physics::BodyType::DynamicBody);
        def.FixedRotation = true;
        PhysicsDummy& chef = Add(def, Solid(0), physics::CircleShape(FP::Ratio(4, 10)), 4);
        // Replaces the mass that density 1 and radius 0.4 would give, about 0.5, so it comes after
        // Add has attached the fixture.
        chef.Body()->SetMassData({1, {}, 0});
        chef.Body()->IsAlwaysAwake = true;
        return chef;
    }
    /// A station or a wall.
    PhysicsDummy& AddFixed(FPVector2 position, FP width = 1, FP depth = 1)
    {
        return Add(At(position, physics::BodyType::StaticBody), Solid(0), Box(width, depth), 1);
    }
    PhysicsDummy& AddGround(FPVector2 position, FP width, FP depth)
    {
        physics::FixtureDef sensor = Solid(0);
        sensor.IsSensor = true;
        return Add(At(position, physics::BodyType::StaticBody), sensor, Box(width, depth), 32);
    }
    PhysicsDummy& AddItem(FPVector2 position)
    {
        physics::BodyDef def = At(position, physics::BodyType::DynamicBody);
        def.LinearDamping = 2;
        def.AngularDamping = FP::Ratio(3, 10);
        return Add(def, Solid(1), physics::CircleShape(FP::Ratio(2, 10)), 2);
    }
    PhysicsDummy& AddPushedStation(FPVector2 position)
    {
        physics::BodyDef def = At(position, physics::BodyType::DynamicBody);
        def.FixedRotation = true;
        def.LinearDamping = 10;
        return Add(def, Solid(1), Box(1, 1), 1024);
    }
    PhysicsDummy& AddCarriedStation(FPVector2 position)
    {
        physics::BodyDef def = At(position, physics::BodyType::DynamicBody);
        def.FixedRotation = true;
        // No velocity survives this damping, so the station is moved by SetPosition, and the huge
        // mass below keeps others from shoving it.
        def.LinearDamping = def.AngularDamping = FP::MaxValue;
        PhysicsDummy& station = Add(def, Solid(1), Box(1, 1), 1024);
        station.Body()->SetMassData({FP::MaxValue, {}, 0});
        station.Body()->IsAlwaysAwake = true;
        return station;
    }

private:
    // In milliseconds, 1000 / 30 or about 33.33; Initialize and Update get the same value.
    static inline const FP FrameLength = FP::Ratio(1000, 30);

    static physics::BodyDef At(FPVector2 position, physics::BodyType type)
    {
        physics::BodyDef def;
        def.BodyType = type;
        def.Position = position;
        return def;
    }
    static physics::FixtureDef Solid(FP friction)
    {
        physics::FixtureDef def;
        def.Density = 1;
        def.Friction = friction;
        return def;
    }
    static physics::PolygonShape Box(FP width, FP depth)
    {
        physics::PolygonShape box;
        // SetAsBox takes half the sides: a width of 1 reaches 0.5 to either side of the centre.
        box.SetAsBox(width / 2, depth / 2);
        return box;
    }
    PhysicsDummy& Add(const physics::BodyDef& bodyDef, const physics::FixtureDef& fixtureDef,
                      const physics::Shape& shape, uint32_t layer)
    {
        const auto dummy = std::make_shared<PhysicsDummy>(mNextGuid++, bodyDef, fixtureDef, shape, layer);
        // The local pointer goes when this returns, so the reference handed out is good only while
        // the manager keeps the object.
        PhysicsManager::Instance()->AddPhysicsComponent(*dummy);
        return *dummy;
    }

    int mNextGuid = 10000;
};

} // namespace brigade
