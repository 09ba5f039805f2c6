#include "view/stations/MonoSlime.h"

#include "platform/animation/Animator.h"

#include <utility>

namespace brigade
{

void MonoSlime::MonoClear()
{
    // Not by Death: its rebind would have the food show its icons again, after they were cleared for good.
    MonoStation::MonoClear();
    mBody.Reset();
}

void MonoSlime::NewSlime(int res)
{
    Wear(PooledObject(res, transform.Get()));
}

void MonoSlime::Run(bool run)
{
    if (mAnimator)
        mAnimator->SetBool("Run", run);
}

void MonoSlime::Wear(PooledObject body)
{
    const Handle<SceneObject> node = sceneObject;
    if (!node || (!body && !mBody))
        return;

    // Rebinding finds the bind points, materials and animator, and moves the contents. The old body is out of the way
    // by then, and without a transform the rebind takes nothing for a model that it must return.
    if (mBody)
        mBody->GetTransform().SetParent(nullptr);
    transform = nullptr;
    AttachPoint = nullptr;
    Rebinded = true;
    MonoRebind(body ? *body : *node);
    sceneObject = node;
    transform = &node->GetTransform();
    mBody = std::move(body);
}

} // namespace brigade
