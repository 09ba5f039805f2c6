#pragma once

#include "screen/Gl.h"

namespace brigade
{

/// The framebuffers through which a texture is drawn into. Each is made when it is first needed.
class RenderTarget
{
public:
    RenderTarget(GLuint texture, int width, int height);

    /// Makes the texture itself the framebuffer, for reading and drawing, and sets the viewport.
    void Bind();

    /// Binds a framebuffer with depth and stencil. With samples it is a multisampled one, which does not hold what the
    /// texture holds.
    void BeginScene(int samples);

    /// Brings what was drawn since BeginScene into the texture.
    void EndScene();

private:
    void Attach(GlRenderbuffer& buffer, GLenum attachment, GLenum format, int samples) const;

    int mWidth;
    int mHeight;
    int mSamples = 0; ///< of the scene that was begun last
    GlFramebuffer mPlain;
    GlRenderbuffer mPlainDepth;
    GlFramebuffer mMultisampled;
    GlRenderbuffer mSampleColors;
    GlRenderbuffer mSampleDepths;
};

} // namespace brigade
