#pragma once

#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Keeps the object at another's world position plus an offset, while that one exists.
class FollowPosition final : public Component
{
public:
    void SetFollowTarget(Transform* target, Vector3 offset)
    {
        mFollowTarget = target;
        mOffset = offset;
        Update();
    }

protected:
    void Update() override
    {
        if (mFollowTarget)
            GetTransform().SetPosition(mFollowTarget->Position() + mOffset);
    }

private:
    Vector3 mOffset;
    Handle<Transform> mFollowTarget;
};

} // namespace brigade
