/*
 * Aims a model's gaze through the animator's inverse kinematics. Start finds the animator and
 * falls back to the main camera as target; OnAnimatorIK then passes on weights and position.
 */
#include "view/characters/IKLookAt.h"

#include "platform/render/Camera.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void IKLookAt::Describe(Fields& fields)
{
    fields("lookAtObj", lookAtObj);
    fields("weight", weight);
    fields("bodyWeight", bodyWeight);
    fields("headWeight", headWeight);
    fields("eyesWeight", eyesWeight);
    fields("clampWeight", clampWeight);
}

void IKLookAt::Start()
{
    mAnimator = GetComponent<Animator>();
    if (const Camera* const camera = Camera::Main(); camera && !lookAtObj)
        lookAtObj = camera->GetTransform();
}

void IKLookAt::OnAnimatorIK()
{
    if (!mAnimator || !lookAtObj)
        return;
    mAnimator->SetLookAtWeight(weight, bodyWeight, headWeight, eyesWeight, clampWeight);
    // Read anew in each pass, so a moving target is followed.
    mAnimator->SetLookAtPosition(lookAtObj->Position());
}

} // namespace brigade
