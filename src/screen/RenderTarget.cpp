/*
 * Lets a texture be drawn into, directly or through multisampled buffers that are resolved into it
 * afterwards. BeginScene chooses between the two, and EndScene must find the same framebuffer
 * still bound, because it reads the samples from there.
 */
#include "screen/RenderTarget.h"

namespace brigade
{

RenderTarget::RenderTarget(GLuint texture, int width, int height) : mWidth(width), mHeight(height)
{
    Bind();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
}

void RenderTarget::Bind()
{
    glBindFramebuffer(GL_FRAMEBUFFER, mPlain.Name());
    glViewport(0, 0, mWidth, mHeight);
}

// Attaches to whichever framebuffer is bound, so the caller binds first.
void RenderTarget::Attach(GlRenderbuffer& buffer, GLenum attachment, GLenum format, int samples) const
{
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, mWidth, mHeight);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Name());
}

void RenderTarget::BeginScene(int samples)
{
    // Needed with samples too, for the viewport.
    Bind();
    if (samples > 0)
        glBindFramebuffer(GL_FRAMEBUFFER, mMultisampled.Name());

    // The size never changes, so the storage can stay while the number of samples does.
    if (samples > 0 && samples != mSamples)
    {
        Attach(mSampleColors, GL_COLOR_ATTACHMENT0, GL_RGBA8, samples);
        Attach(mSampleDepths, GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, samples);
    }
    else if (samples == 0 && !mPlainDepth.Exists())
        Attach(mPlainDepth, GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, 0);
    mSamples = samples;
}

void RenderTarget::EndScene()
{
    if (mSamples == 0)
        return;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mPlain.Name());
    // This resolves the samples into the texture. Depth and stencil are not carried over.
    glBlitFramebuffer(0, 0, mWidth, mHeight, 0, 0, mWidth, mHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);

    // Spares a tiled GPU from writing the samples to memory.
    const GLenum attachments[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, attachments);
}

} // namespace brigade
