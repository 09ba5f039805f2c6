#pragma once

#include "core/Port.h"
#include "platform/scene/Color.h"

namespace brigade
{

class Camera;
class Material;
class RenderTexture;
class Shader;
class Texture;

/// Drawing on demand. The screen plugs itself in; without one nothing is drawn.
class Graphics : public Port<Graphics>
{
public:
    /// Draws the source over the whole destination: as it is, or as "_MainTex" of a pass of an image effect.
    virtual void Blit(const Texture& /*source*/, RenderTexture& /*destination*/, const Material* /*material*/ = nullptr,
                      int /*pass*/ = 0)
    {
    }

    /// Null stands for the screen.
    virtual void Clear(RenderTexture* /*target*/, Color /*color*/) {}

    /// Fills a texture from the lower left corner of a render texture, or of the screen when the source is null. The
    /// screen holds its picture during CameraEffect::OnPostRender.
    virtual void ReadPixels(const RenderTexture* /*source*/, Texture& /*into*/) {}

    /// See Camera::RenderWithShader.
    virtual void Render(const Camera& /*camera*/, const Shader& /*replacement*/) {}
};

} // namespace brigade
