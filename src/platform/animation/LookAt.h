#pragma once

#include "platform/animation/AnimationRig.h"

#include <array>

namespace brigade
{

/// Turns the objects "Body", "Head" and "Eyes" of a model, as far as it has them, so that their +Z points at something.
class LookAt
{
public:
    struct Weights
    {
        float overall = 0;
        float body = 0;
        float head = 1;
        float eyes = 0;
        float clamp = 0.5f; ///< how much of a half turn is out of reach
    };

    Weights weights;
    Vector3 position;

    /// Makes the rig pose these objects, so that each turn starts from the animation and not from the turn before.
    void Bind(Transform& root, AnimationRig& rig);

    /// Turns them on from the pose that they are in.
    void Apply() const;

private:
    std::array<Handle<Transform>, 3> mJoints;
};

/// What a component derives from to aim the animator of its scene object. An animator asks the first one that it finds.
class AnimatorIKHandler
{
public:
    virtual ~AnimatorIKHandler() = default;

    /// Called each frame after the pose is in place: the moment for SetLookAtWeight and SetLookAtPosition.
    virtual void OnAnimatorIK() = 0;
};

} // namespace brigade
