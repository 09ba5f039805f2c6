#pragma once

#include "platform/scene/Color.h"
#include "screen/Gl.h"

#include <string_view>

namespace brigade
{

/// A linked pair of shaders in GLSL ES 3.0; the version and the precisions are put in front of both.
class GlProgram
{
public:
    /// A fault in the code is logged, and the program is not valid.
    GlProgram(std::string_view vertexCode, std::string_view fragmentCode);
    ~GlProgram() { glDeleteProgram(mName); }
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    bool IsValid() const { return mName != 0; }
    GLuint Name() const { return mName; }
    void Use() const { glUseProgram(mName); }
    GLint Uniform(const char* name) const { return glGetUniformLocation(mName, name); }

    /// Sets a vec4 of the program in use.
    void Set(const char* name, Color value) const { glUniform4f(Uniform(name), value.r, value.g, value.b, value.a); }

private:
    GLuint mName;
};

} // namespace brigade
