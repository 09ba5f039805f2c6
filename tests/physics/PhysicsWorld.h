/*
 * Gives the physics tests a small world that turns its notices into short texts. Add makes a body
 * with one fixture and the next guid, and Step moves the world on; contact and position notices
 * pass through Tell into Events and then to OnEvent, so a test can compare texts or act in the
 * middle of a step. The constructor hooks up only the contact listener and the filter.
 */
#pragma once

#include "physics/dynamics/DefaultContactFilter.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/World.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"
#include "support/FixedPoint.h"

#include <functional>
#include <string>
#include <vector>

namespace brigade::physics
{

/// A box around the origin, given by its half extents.
inline PolygonShape Box(FP hx, FP hy)
{
    PolygonShape box;
    box.SetAsBox(hx, hy);
    return box;
}

/// A world without gravity that writes down what it reports: "begin 1 2" for the bodies with these guids.
class PhysicsWorld : public IContactListener, public IPositionListener
{
public:
    PhysicsWorld()
    {
        // Both pointers lead into this object, so a PhysicsWorld has to stay where it was built
        // and must not be copied or moved.
        World.SetContactListener(this);
        World.SetContactFilter(&mFilter);
    }

    physics::World World{{0, 0}};
    std::vector<std::string> Events;
    /// Called with each event as it arrives.
    std::function<void(const std::string&)> OnEvent;
    std::function<void(Contact&)> OnPreSolve;
    std::function<void()> OnPostSolve;

    /// A body with the next guid, beginning with 1.
    Body& Add(const Shape& shape, FPVector2 position, BodyType type = BodyType::DynamicBody, FixtureDef fixtureDef = {})
    {
        BodyDef bodyDef;
        bodyDef.BodyType = type;
        bodyDef.Position = position;
        // CreateBody returns null while the world is locked, so Add must not be called from a
        // listener during a step.
        Body& body = *World.CreateBody(bodyDef);
        // AddBox and AddCircle pass temporaries, so this pointer is good only for the duration of
        // the call. Shape, density and category override whatever the caller set in fixtureDef.
        fixtureDef.Shape = &shape;
        // With density 1 the mass equals the area: half extents of 1 and 2 give 8.
        fixtureDef.Density = 1;
        fixtureDef.Filter.CategoryBits = 4; // chefs meet chefs
        body.CreateFixture(fixtureDef);
        body.GUID = ++mLastGuid;
        return body;
    }
    Body& AddBox(FP hx, FP hy, FPVector2 position, BodyType type = BodyType::DynamicBody, FixtureDef fixtureDef = {})
    {
        return Add(Box(hx, hy), position, type, fixtureDef);
    }
    Body& AddCircle(FP radius, FPVector2 position, BodyType type = BodyType::DynamicBody, FixtureDef fixtureDef = {})
    {
        return Add(CircleShape(radius), position, type, fixtureDef);
    }

    void Step(int count = 1)
    {
        // Thirty steps make one unit of time, so a speed of 30 covers one unit per step.
        for (int i = 0; i < count; ++i)
            World.Step(FP::One / 30, 4, 3);
    }
    std::vector<std::string> TakeEvents() { return std::exchange(Events, {}); }

    void BeginContact(Contact& contact) override { Tell("begin", contact); }
    void EndContact(Contact& contact) override { Tell("end", contact); }
    void StayContact(Contact& contact) override { Tell("stay", contact); }
    void PreSolve(Contact& contact, const Manifold& /*oldManifold*/) override
    {
        if (OnPreSolve)
            OnPreSolve(contact);
    }
    void PostSolve(Contact& /*contact*/, const ContactImpulse& /*impulse*/) override
    {
        if (OnPostSolve)
            OnPostSolve();
    }
    void LateUpdate() override {}
    void OnPositionUpdated(Body& body) override { Tell("position " + std::to_string(body.GUID)); }

private:
    void Tell(const char* what, const Contact& contact)
    {
        // The order is that of the contact, not of creation: a circle added before a box can give
        // "begin 2 1".
        Tell(std::string(what) + " " + std::to_string(contact.FixtureA().GetBody().GUID) + " " +
             std::to_string(contact.FixtureB().GetBody().GUID));
    }
    void Tell(const std::string& event)
    {
        // Stored before OnEvent runs, so the event is kept even if the handler throws.
        Events.push_back(event);
        if (OnEvent)
            OnEvent(event);
    }

    DefaultContactFilter mFilter;
    int mLastGuid = 0;
};

/// Whether two numbers are at most this far apart.
inline bool IsNear(FP a, FP b, FP tolerance = FP::EN3)
{
    return FP::Abs(a - b) <= tolerance;
}

} // namespace brigade::physics
