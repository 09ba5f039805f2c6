/*
 * Compiles and links a pair of shaders into a GL program, with a common head before each. Both
 * stages are compiled without a check of their own: a fault in either makes the link fail, and
 * only then are the collected messages logged.
 */
#include "screen/GlProgram.h"

#include "core/Console.h"

#include <string>

namespace brigade
{

namespace
{

/// Returns the compiler's messages.
std::string AttachShader(GLuint program, GLenum stage, std::string_view code)
{
    // GLSL ES wants the version before all else, so the code passed in must not bring its own.
    const std::string text = "#version 300 es\n"
                             "precision highp float;\n"
                             "precision highp int;\n"
                             "precision highp sampler3D;\n"
                             "precision highp sampler2DShadow;\n" +
                             std::string(code);
    const char* const source = text.c_str();
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    char messages[1024] = "";
    glGetShaderInfoLog(shader, sizeof messages, nullptr, messages);
    glAttachShader(program, shader);
    // GL only marks an attached shader for deletion; it goes together with the program.
    glDeleteShader(shader);
    return messages;
}

} // namespace

GlProgram::GlProgram(std::string_view vertexCode, std::string_view fragmentCode) : mName(glCreateProgram())
{
    std::string messages = AttachShader(mName, GL_VERTEX_SHADER, vertexCode);
    messages += AttachShader(mName, GL_FRAGMENT_SHADER, fragmentCode);
    glLinkProgram(mName);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(mName, GL_LINK_STATUS, &isLinked);
    if (isLinked)
        return;

    char linker[1024] = "";
    glGetProgramInfoLog(mName, sizeof linker, nullptr, linker);
    Console::Write(LogLevel::Error, "A shader does not compile: " + messages + linker);
    // With the name at 0 IsValid is false, and the destructor's delete does nothing.
    glDeleteProgram(std::exchange(mName, 0));
}

} // namespace brigade
