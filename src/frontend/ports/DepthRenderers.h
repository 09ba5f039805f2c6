#pragma once

#include "core/Port.h"

#include <memory>

namespace brigade
{

class RenderTexture;
class SceneObject;

/// The view's components that draw what a camera sees into a texture.
class DepthRenderers : public Port<DepthRenderers>
{
public:
    /// Gives the one on a preview stage its texture, or takes it away.
    virtual void SetDepthTexture(SceneObject& /*stage*/, const std::shared_ptr<RenderTexture>& /*texture*/) {}
};

} // namespace brigade
