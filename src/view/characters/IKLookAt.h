#pragma once

#include "platform/animation/Animator.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Turns a model's head towards a target.
class IKLookAt : public Component, public AnimatorIKHandler
{
public:
    Handle<Transform> lookAtObj; ///< the main camera, when it is unset at the start
    float weight = 1;
    float bodyWeight = 0.4f;
    float headWeight = 0.7f;
    float eyesWeight = 0.5f;
    float clampWeight = 0.5f;

    void OnAnimatorIK() override;

protected:
    void Describe(Fields& fields) override;
    void Start() override;

private:
    Handle<Animator> mAnimator;
};

} // namespace brigade
