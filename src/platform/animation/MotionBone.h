#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/VectorMath.h"

#include <optional>
#include <vector>

namespace brigade
{

/// A sphere that swinging parts do not pass through.
class MotionBoneCollider : public Component
{
public:
    Vector3 center;
    float radius = 0.5f;

    /// The nearest point of the world that is not inside.
    Vector3 PushOut(Vector3 point) const;

protected:
    void Describe(Fields& fields) override;
};

/// Lets a part of a character, such as hair or a tail, swing after its movements: its tip is a mass on a damped spring.
/// A chain is one below the other.
class MotionBone : public Component
{
public:
    Vector3 tip{0, 0.3f, 0}; ///< in the object's own space
    float frequency = 3;     ///< swings a second
    float damping = 0.3f;    ///< 1 comes to rest without swinging through
    float maxAngle = 30;     ///< in degrees
    std::vector<Handle<MotionBoneCollider>> colliders;

protected:
    void Describe(Fields& fields) override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    /// Takes back the swing of the last frame, unless an animation has posed the object since.
    void Straighten();

    std::optional<Vector3> mTipPosition; ///< in the world; none before the first frame
    Vector3 mVelocity;
    Quaternion mStraight; ///< the local rotation without the swing
    Quaternion mSwung;    ///< and with it
};

} // namespace brigade
