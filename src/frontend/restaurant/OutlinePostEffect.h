#pragma once

#include "platform/render/Camera.h"
#include "platform/render/CameraEffect.h"
#include "platform/render/Material.h"
#include "platform/scene/Handle.h"

#include <memory>

namespace brigade
{

/// Draws a line around the objects on the layer "BuildingOutline".
class OutlinePostEffect : public CameraEffect
{
public:
    std::shared_ptr<Shader> DrawSimple;     ///< draws them flat
    std::shared_ptr<Material> PostMaterial; ///< pass 0 blurs, pass 1 blends the line over the picture
    Color OutlineColor{0, 1, 0, 1};
    Handle<Camera> MainCamera, MaskCamera;

    /// The channels count from 0 to 1.
    void SetOutlineColor(int r, int g, int b, int a);

    bool OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
