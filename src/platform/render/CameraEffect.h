#pragma once

#include "platform/render/RenderTexture.h"
#include "platform/scene/Instances.h"
#include "platform/scene/SceneObject.h"

namespace brigade
{

/// Base of a component that works on the picture of the camera on its object. They run in the order of their creation.
class CameraEffect : public Component, public Instances<CameraEffect>
{
public:
    /// Draws the camera's picture into the destination, changed, and returns true; or leaves it and returns false.
    virtual bool OnRenderImage(RenderTexture& /*source*/, RenderTexture& /*destination*/) { return false; }

    /// When the frame is complete, with its user interface.
    virtual void OnPostRender() {}

protected:
    CameraEffect() : Instances(this) {}
};

} // namespace brigade
