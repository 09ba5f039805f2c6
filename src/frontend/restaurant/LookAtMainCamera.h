#pragma once

#include "platform/render/Camera.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{

/// A billboard: it faces the same way as the main camera.
class LookAtMainCamera : public Component
{
protected:
    void Start() override { mCamera = Camera::Main(); }

    void LateUpdate() override
    {
        if (mCamera)
            GetTransform().SetRotation(LookRotation(mCamera->GetTransform().Forward()));
    }

private:
    Handle<Camera> mCamera;
};

} // namespace brigade
