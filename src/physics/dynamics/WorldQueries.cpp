/*
 * Passes box and ray queries on to the broad phase and draws the world for debugging. Both queries
 * hand their caller's callback fixtures found through broad-phase proxies, with the world marked
 * as locked meanwhile. Drawing walks bodies, then their fixtures, then the joints, and lets the
 * drawer's flags choose what is shown.
 */
#include "physics/common/FlagGuard.h"
#include "physics/common/IDrawer.h"
#include "physics/dynamics/World.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"

namespace brigade::physics
{

namespace
{

constexpr IDrawer::Color Grey = 0xFF606060, Green = 0xFF3CA040, Blue = 0xFF3070D0, Orange = 0xFFF09020,
                         Violet = 0xFFA040C0, Cyan = 0xFF20B0B0;

// Activity is tested before the body type, so an inactive static body is grey and not green. A
// sleeping dynamic body shares that grey.
IDrawer::Color GetColor(const Body& body)
{
    if (!body.IsActive())
        return Grey;
    switch (body.GetBodyType())
    {
    case BodyType::StaticBody:
        return Green;
    case BodyType::KinematicBody:
        return Blue;
    default:
        return body.IsAwake() ? Orange : Grey;
    }
}

void DrawShape(IDrawer& drawer, const Shape& shape, const Transform& transform, IDrawer::Color color)
{
    switch (shape.GetShapeType())
    {
    case ShapeType::Circle:
        // The circle's position is local to the body and needs the transform. The rotation's X
        // axis goes along so that the drawer can show how far the circle has turned.
        drawer.DrawSolidCircle(transform.ToWorld(static_cast<const CircleShape&>(shape).Position), shape.Radius,
                               transform.Rotation.XAxis(), color);
        break;
    case ShapeType::Polygon:
    {
        const auto& polygon = static_cast<const PolygonShape&>(shape);
        // The array has a fixed size, so a polygon must not have more than MaxPolygonVertices
        // vertices.
        FPVector2 vertices[PhysicsSettings::MaxPolygonVertices];
        for (int i = 0; i < polygon.Count; ++i)
            vertices[i] = transform.ToWorld(polygon.Vertices[i]);
        drawer.DrawSolidPolygon({vertices, static_cast<size_t>(polygon.Count)}, color);
        break;
    }
    default:
        // Shapes without a case of their own are drawn as one segment per child, so each child's
        // proxy must have at least two vertices.
        for (int child = 0; child < shape.GetChildCount(); ++child)
        {
            const DistanceProxy edge = shape.GetDistanceProxy(child);
            drawer.DrawSegment(transform.ToWorld(edge.GetVertex(0)), transform.ToWorld(edge.GetVertex(1)), color);
        }
    }
}

// The corners run around the box, so that consecutive ones share an edge: bounds (0, 0) and (2, 1)
// give (0, 0), (2, 0), (2, 1), (0, 1).
void DrawBox(IDrawer& drawer, const AABB& box, IDrawer::Color color)
{
    const FPVector2 vertices[] = {
        box.LowerBound, {box.UpperBound.X, box.LowerBound.Y}, box.UpperBound, {box.LowerBound.X, box.UpperBound.Y}};
    drawer.DrawPolygon(vertices, color);
}

} // namespace

void World::QueryAABB(const std::function<bool(Fixture&)>& callback, const AABB& box) const
{
    const FlagGuard locked(mIsLocked, true, mIsLocked);
    const BroadPhase& boxes = GetBroadPhase();
    // Only boxes are compared, so the callback may get a fixture whose shape does not touch the
    // box. It runs per proxy, so a fixture with several proxies can be reported more than once.
    boxes.Query([&](int id) { return callback(*boxes.GetUserData(id)->Fixture); }, box);
}

void World::RayCast(const std::function<FP(Fixture&, FPVector2, FPVector2, FP)>& callback, FPVector2 p1,
                    FPVector2 p2) const
{
    const FlagGuard locked(mIsLocked, true, mIsLocked);
    const BroadPhase& boxes = GetBroadPhase();
    // The fraction is measured along the whole segment: from (0, 0) to (10, 0), a fraction of 0.25
    // is the point (2.5, 0). A proxy whose shape is missed yields -1 without a call of the
    // callback. Nothing here sorts the hits, so a caller who wants the nearest must compare
    // fractions.
    boxes.RayCast(
        [&](int id, const RayCastInput& ray)
        {
            const FixtureProxy& proxy = *boxes.GetUserData(id);
            const auto hit = proxy.Fixture->RayCast(ray, proxy.ChildIndex);
            return hit ? callback(*proxy.Fixture, p1 + hit->Fraction * (p2 - p1), hit->Normal, hit->Fraction)
                       : FP::NegativeOne;
        },
        {p1, p2, 1});
}

void World::DrawDebugData() const
{
    if (!Drawer)
        return;
    for (const Body& body : mBodies)
    {
        for (const Fixture& fixture : body.Fixtures())
        {
            if (Drawer->Flags & IDrawer::DrawShape)
                DrawShape(*Drawer, fixture.GetShape(), body.GetTransform(), GetColor(body));
            if (Drawer->Flags & IDrawer::DrawAABB && body.IsActive())
                for (const FixtureProxy& proxy : fixture.Proxies())
                    DrawBox(*Drawer, GetBroadPhase().GetFatAABB(proxy.ProxyId), Violet);
        }
        // The frame is drawn at the centre of mass, which need not be the body's origin.
        if (Drawer->Flags & IDrawer::DrawCenterOfMass)
            Drawer->DrawTransform({body.GetWorldCenter(), body.GetTransform().Rotation});
    }

    if (Drawer->Flags & IDrawer::DrawJoint)
        for (const Joint& joint : mJoints)
        {
            // From one body over both anchors to the other.
            const FPVector2 places[] = {joint.BodyA().GetPosition(), joint.GetAnchorA(), joint.GetAnchorB(),
                                        joint.BodyB().GetPosition()};
            // Four places make three segments. The middle one shrinks to a point when the anchors
            // coincide.
            for (int i = 0; i < 3; ++i)
                Drawer->DrawSegment(places[i], places[i + 1], Cyan);
        }
}

} // namespace brigade::physics
