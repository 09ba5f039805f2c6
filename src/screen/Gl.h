#pragma once

#include <GLES3/gl3.h>

#include <utility>

namespace brigade
{

/// Owns an OpenGL object, which is made on first use. The context must outlive it.
template <void (*Generate)(GLsizei, GLuint*), void (*Delete)(GLsizei, const GLuint*)>
class GlObject
{
public:
    GlObject() = default;
    GlObject(GlObject&& other) noexcept : mName(std::exchange(other.mName, 0)) {}

    GlObject& operator=(GlObject other) noexcept
    {
        std::swap(mName, other.mName);
        return *this;
    }

    ~GlObject()
    {
        if (mName)
            Delete(1, &mName);
    }

    bool Exists() const { return mName != 0; }

    GLuint Name()
    {
        if (!mName)
            Generate(1, &mName);
        return mName;
    }

private:
    GLuint mName = 0;
};

using GlBuffer = GlObject<glGenBuffers, glDeleteBuffers>;
using GlFramebuffer = GlObject<glGenFramebuffers, glDeleteFramebuffers>;
using GlRenderbuffer = GlObject<glGenRenderbuffers, glDeleteRenderbuffers>;
using GlTexture = GlObject<glGenTextures, glDeleteTextures>;
using GlVertexArray = GlObject<glGenVertexArrays, glDeleteVertexArrays>;

/// The draw calls of the frame so far. Whoever draws counts.
inline int gDrawCalls = 0;

inline void GlSwitch(GLenum capability, bool isOn)
{
    (isOn ? glEnable : glDisable)(capability);
}

/// Feeds an attribute from the bound buffer: floats, or bytes that stand for 0 to 1. A divisor of 1 steps by instance.
inline void GlAttribute(GLuint location, int count, GLenum type, std::size_t stride, std::size_t offset,
                        GLuint divisor = 0)
{
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, count, type, type != GL_FLOAT, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(location, divisor);
}

/// Sets the state for flat drawing: no depth, no culling, and premultiplied blending or none.
inline void GlDrawFlat(bool blends)
{
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    GlSwitch(GL_BLEND, blends);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

} // namespace brigade
