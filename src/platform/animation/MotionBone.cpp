/*
 * Swings an object by simulating its tip as a mass on a spring that pulls it to where the pose
 * puts the tip. Each frame takes back the last swing, moves the mass, pushes it out of the
 * colliders and turns the object towards it within the largest angle. The tip's place and velocity
 * carry over to the next frame, and disabling clears both.
 */
#include "platform/animation/MotionBone.h"

#include "core/Clock.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace brigade
{

Vector3 MotionBoneCollider::PushOut(Vector3 point) const
{
    const Vector3 middle = GetTransform().TransformPoint(center);
    // A mirrored object has a negative scale, which must not make the radius negative.
    const float worldRadius = radius * std::abs(GetTransform().LossyScale().x);
    return Length(point - middle) < worldRadius ? middle + Normalized(point - middle) * worldRadius : point;
}

void MotionBoneCollider::Describe(Fields& fields)
{
    fields("center", center);
    fields("radius", radius);
}

void MotionBone::Describe(Fields& fields)
{
    fields("tip", tip);
    fields("frequency", frequency);
    fields("damping", damping);
    fields("maxAngle", maxAngle);
    fields("colliders", colliders);
}

void MotionBone::Straighten()
{
    // A rotation that differs from the last swung one was set by something else, so it is kept as
    // the new pose.
    if (mTipPosition && GetTransform().LocalRotation() == mSwung)
        GetTransform().SetLocalRotation(mStraight);
}

void MotionBone::OnDisable()
{
    Straighten();
    mTipPosition.reset();
    mVelocity = {};
}

void MotionBone::LateUpdate()
{
    constexpr float Pi = std::numbers::pi_v<float>;
    Straighten();
    Transform& transform = GetTransform();
    const Vector3 joint = transform.Position();
    const Vector3 goal = transform.TransformPoint(tip);
    // Without an earlier frame the mass begins at its goal.
    Vector3 position = mTipPosition.value_or(goal);

    // Implicit Euler, which is stable at any frame time.
    const float seconds = Clock::DeltaTime();
    const float omega = 2 * Pi * frequency;
    const float pull = omega * omega * seconds;
    mVelocity = (mVelocity + (goal - position) * pull) * (1 / (1 + 2 * damping * omega * seconds + pull * seconds));
    position = position + mVelocity * seconds;
    for (const auto& collider : colliders)
        if (collider && collider->IsActiveAndEnabled())
            position = collider->PushOut(position);

    // The bone turns towards the mass as far as it may, and holds it at its own length.
    const Vector3 straight = Normalized(goal - joint);
    const Vector3 swung = Normalized(position - joint);
    const Vector3 across = Cross(straight, swung);
    const float angle = std::min(std::atan2(Length(across), Dot(straight, swung)), maxAngle * Pi / 180);
    const Vector3 half = Normalized(across) * std::sin(angle / 2);
    mStraight = transform.LocalRotation();
    transform.SetRotation(Quaternion{half.x, half.y, half.z, std::cos(angle / 2)} * transform.Rotation());
    // Read back after the world rotation is set, so that Straighten compares with what the object
    // holds.
    mSwung = transform.LocalRotation();
    // The mass is put where the bone really ends, so the next step starts within the angle and at
    // the bone's length.
    mTipPosition = transform.TransformPoint(tip);
}

} // namespace brigade
