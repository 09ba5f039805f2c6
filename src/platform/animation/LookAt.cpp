/*
 * Shares a turn towards a target among up to three joints. Bind finds them and has the rig pose
 * them; Apply then turns each on from its pose. They are taken in order, and what one turns is
 * gone from the reach of the next.
 */
#include "platform/animation/LookAt.h"

#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace brigade
{

void LookAt::Bind(Transform& root, AnimationRig& rig)
{
    constexpr std::string_view Names[] = {"Body", "Head", "Eyes"};
    for (std::size_t i = 0; i < mJoints.size(); ++i)
    {
        mJoints[i] = AnimationRig::Locate(root, Names[i]);
        rig.Bind(root, Names[i], AnimatedProperty::RotationY);
    }
}

void LookAt::Apply() const
{
    const float shares[] = {weights.body, weights.head, weights.eyes};
    // With a clamp of 0.5 the reach is 90 degrees: a target 120 degrees aside takes a fully
    // weighted head through all of it, and the eyes get none.
    float reach = std::numbers::pi_v<float> * (1 - std::clamp(weights.clamp, 0.0f, 1.0f));
    for (std::size_t i = 0; i < mJoints.size(); ++i)
    {
        Transform* const joint = mJoints[i].Get();
        if (!joint)
            continue;
        const Vector3 forward = joint->Forward();
        const Vector3 wanted = Normalized(position - joint->Position());
        const Vector3 axis = Normalized(Cross(forward, wanted));
        if (axis == Vector3{})
            continue;

        // Rounding can push the product past 1, where acos gives NaN.
        const float angle = std::acos(std::clamp(Dot(forward, wanted), -1.0f, 1.0f));
        const float turn = std::min(angle, reach) * std::clamp(shares[i] * weights.overall, 0.0f, 1.0f);
        reach -= turn;
        const Vector3 half = axis * std::sin(turn / 2);
        joint->SetRotation(Quaternion{half.x, half.y, half.z, std::cos(turn / 2)} * joint->Rotation());
    }
}

} // namespace brigade
