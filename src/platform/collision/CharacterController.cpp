/*
 * Moves an upright capsule through the other colliders and reports what it touches. Move gathers
 * the solid obstacles in reach once, lets Slide take short steps among them, and sets the position
 * at the end. FixedUpdate works apart from that: it finds the present touches, compares them with
 * mTouches from the last time, and has Report tell both sides what ended, began or goes on.
 * OnDisable ends the touches that are left.
 */
#include "platform/collision/CharacterController.h"

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <cmath>

namespace brigade
{
namespace
{

constexpr float TouchTolerance = 0.002f;
// Bounds the work of one Move; a motion that would need more gets longer steps.
constexpr float MostSubsteps = 256;
constexpr int SolverIterations = 12;

bool AreWithin(const ColliderShape& a, const ColliderShape& b, float distance)
{
    return Length(a.center - b.center) <= a.Reach() + b.Reach() + distance;
}

/// Takes one short step and is pushed back out of what it ran into. Stays where it was when there is no room.
void Slide(ColliderShape& capsule, Vector3 step, const std::vector<ColliderShape>& obstacles, float skinWidth)
{
    const ColliderShape start = capsule;
    capsule.center = capsule.center + step;
    for (int i = 0; i < SolverIterations; ++i)
    {
        // The deepest first: so the corner of the next box in a flat row does not catch it.
        float depth = 1e-5f;
        Vector3 normal;
        for (const ColliderShape& obstacle : obstacles)
        {
            const ColliderShape::Gap gap = obstacle.GapToCapsule(capsule);
            if (gap.distance >= skinWidth)
                continue;
            // Only coming closer than at the start counts. With a skin of 0.08 and a start gap of
            // 0.05, a gap of 0.03 gives an excess of 0.02 and a gap of 0.05 gives none, so a
            // capsule that begins too close can still move along or away.
            if (const float excess = std::min(skinWidth, obstacle.GapToCapsule(start).distance) - gap.distance;
                excess > depth)
            {
                depth = excess;
                normal = gap.normal;
            }
        }
        // Still zero when nothing is too close, so the step stands.
        if (normal == Vector3{})
            return;

        const Vector3 push = step.y == 0 ? Vector3{normal.x, 0, normal.z} : normal;
        const float share = Length(push);
        // Under a nearly vertical normal hardly any level push is left, so the step is given up.
        if (share < 0.1f)
            break;

        // A level push off a sloping normal falls short, and Newton's step would overshoot while it is still deep.
        const float distance = i < SolverIterations / 3 ? depth : depth / share;
        // Dividing by share gives the push unit length. Only that share of the way counts along
        // the normal: with a depth of 0.1 and a share of 0.5, going 0.1 gains 0.05, and the later
        // passes go 0.2 to gain it all.
        capsule.center = capsule.center + push * (distance / share);
    }
    capsule = start;
}

} // namespace

ColliderShape CharacterController::WorldShape() const
{
    // The object's rotation and scale are left out. The straight part is what the round ends
    // leave: height 2 and radius 0.5 give 0.5 up and down, and a height below twice the radius
    // gives a ball.
    return {GetTransform().Position() + center, {}, {0, std::max(0.0f, height / 2 - radius), 0}, radius};
}

void CharacterController::Move(Vector3 motion)
{
    const float distance = Length(motion);
    if (!IsActiveAndEnabled() || distance == 0 || !std::isfinite(distance))
        return;

    ColliderShape capsule = WorldShape();
    mObstacles.clear();
    for (const Collider* const other : All())
        if (other != this && other->IsPresent() && !other->isTrigger && !isTrigger)
            if (const ColliderShape shape = other->WorldShape(); AreWithin(capsule, shape, distance + skinWidth))
                mObstacles.push_back(shape);

    // Steps of half the radius cannot tunnel through anything.
    const float steps = std::clamp(std::ceil(2 * distance / radius), 1.0f, MostSubsteps);
    // A motion of 1.2 with a radius of 0.5 takes 5 steps of 0.24.
    for (float i = 0; i < steps; ++i)
        Slide(capsule, motion * (1 / steps), mObstacles, skinWidth);
    GetTransform().SetPosition(capsule.center - center);
}

void CharacterController::Describe(Fields& fields)
{
    Collider::Describe(fields);
    fields("radius", radius);
    fields("height", height);
    fields("skinWidth", skinWidth);
}

void CharacterController::FixedUpdate()
{
    const ColliderShape capsule = WorldShape();
    const bool isHeard = GetComponent<ContactHandler>() != nullptr;
    mFound.clear();
    for (Collider* const other : All())
    {
        // Of two capsules, the older one reports to both.
        if (!other->IsPresent() || (other->InstanceId() <= InstanceId() && dynamic_cast<CharacterController*>(other)))
            continue;
        const bool isSensed = isTrigger || other->isTrigger;
        // Slide keeps solid things skinWidth away, so they touch from there, with a little to
        // spare; a trigger has to be reached itself.
        const float margin = isSensed ? 0 : skinWidth + TouchTolerance;
        const ColliderShape shape = other->WorldShape();
        if (!AreWithin(capsule, shape, margin) || !(isHeard || other->GetComponent<ContactHandler>()))
            continue;
        if (const ColliderShape::Gap gap = shape.GapToCapsule(capsule); gap.distance <= margin)
            mFound.push_back({{other, gap.point, gap.normal}, isSensed});
    }

    // By index and by copy: a handler may switch this capsule off, which ends its touches.
    const auto isSameAs = [](const Touch& a) {
        // Points and normals may shift between two calls and are not compared. A collider that
        // turns into a trigger counts as another touch: the old one exits and the new one enters.
        return [&a](const Touch& b)
        { return a.collision.collider == b.collision.collider && a.isTrigger == b.isTrigger; };
    };
    for (std::size_t i = 0; i < mTouches.size();)
    {
        const Touch touch = mTouches[i];
        if (std::ranges::any_of(mFound, isSameAs(touch)))
            ++i;
        else
        {
            // Erased before the report, so that OnDisable cannot end it a second time.
            mTouches.erase(mTouches.begin() + static_cast<std::ptrdiff_t>(i));
            Report(touch, Phase::Exit);
        }
    }
    for (std::size_t i = 0; i < mFound.size() && IsPresent(); ++i)
    {
        const bool isNew = std::ranges::none_of(mTouches, isSameAs(mFound[i]));
        // Noted before the report, so that the exit follows if a handler switches this capsule
        // off.
        if (isNew)
            mTouches.push_back(mFound[i]);
        Report(mFound[i], isNew ? Phase::Enter : Phase::Stay);
    }
}

void CharacterController::OnDisable()
{
    // Emptied before the first report, so nothing is told twice if a handler leads back here.
    for (const Touch& touch : std::exchange(mTouches, {}))
        Report(touch, Phase::Exit);
}

void CharacterController::Report(const Touch& touch, Phase phase)
{
    const auto tell = [&](const Component& listener, const Collision& collision)
    {
        // The order of the entries has to match the values of Phase.
        constexpr void (ContactHandler::*TriggerCalls[])(Component&) = {
            &ContactHandler::OnTriggerEnter, &ContactHandler::OnTriggerStay, &ContactHandler::OnTriggerExit};
        constexpr void (ContactHandler::*CollisionCalls[])(const Collision&) = {
            &ContactHandler::OnCollisionEnter, &ContactHandler::OnCollisionStay, &ContactHandler::OnCollisionExit};
        for (ContactHandler* const handler : listener.Object().GetComponents<ContactHandler>())
        {
            // Checked before each handler, in case an earlier one did away with the collider.
            if (!collision.collider)
                return;
            if (touch.isTrigger)
                (handler->*TriggerCalls[static_cast<int>(phase)])(*collision.collider);
            else
                (handler->*CollisionCalls[static_cast<int>(phase)])(collision);
        }
    };

    const Collision& collision = touch.collision;
    tell(*this, collision);
    // The normal points towards the side that is told, so it is turned round for the other one.
    if (collision.collider)
        tell(*collision.collider, {this, collision.point, collision.normal * -1});
}

} // namespace brigade
