/*
 * Draws one texture over the current viewport, either as a copy or through a pass of an effect's
 * shader. Apply finds or builds the program for the pass and the material's keywords, fills its
 * uniforms and draws; without a usable program it falls back to Copy. The caller chooses the
 * framebuffer and viewport beforehand. The constructor compiles both copy programs, so a GL
 * context must be current by then.
 */
#include "screen/Blitter.h"

#include <string_view>

namespace brigade
{

namespace
{

/// One triangle that covers the viewport.
constexpr std::string_view BlitVertexCode = R"(
out vec2 uv;
void main()
{
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

/// What every pass of an image effect may use without declaring it.
constexpr std::string_view BlitDeclarations = R"(
in vec2 uv;
out vec4 result;
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
)";

// The darkening grows with the fourth power of the distance from the centre: outer is 1 in a
// corner and 0.5 in the middle of a side, so a vignette of 0.4 takes 40% and 10% there. Blue loses
// 0.8 times as much.
constexpr std::string_view BlitCopyCode = R"(
uniform float vignette;

vec4 Near(vec2 pixels) { return texture(_MainTex, uv + pixels / vec2(textureSize(_MainTex, 0))); }
float Brightness(float x, float y) { return dot(Near(vec2(x, y)).rgb, vec3(0.3, 0.6, 0.1)); }

// Blurs the picture along its edges, not across them: their steps fade, and they stay sharp.
vec4 Smoothed()
{
    float a = Brightness(-0.5, -0.5), b = Brightness(0.5, -0.5), c = Brightness(-0.5, 0.5), d = Brightness(0.5, 0.5);
    vec2 along = vec2(a + b - c - d, b + d - a - c);
    vec2 size = abs(along) + 0.02;
    along *= min(0.5 / min(size.x, size.y), 2.0 / max(size.x, size.y));
    return 0.25 * (Near(along) + Near(-along) + Near(along * 0.33) + Near(along * -0.33));
}

void main()
{
    vec2 way = uv - 0.5;
    float outer = 2.0 * dot(way, way);
    result = SMOOTHS ? Smoothed() : texture(_MainTex, uv);
    result.rgb *= 1.0 - vignette * outer * outer * vec3(1.0, 1.0, 0.8);
}
)";

std::string CopyCode(bool smoothsEdges)
{
    // The define has no line break of its own; BlitDeclarations starts with one, which ends the
    // directive.
    return std::string(smoothsEdges ? "#define SMOOTHS true" : "#define SMOOTHS false")
        .append(BlitDeclarations)
        .append(BlitCopyCode);
}

} // namespace

Blitter::Blitter(TextureCache& textures)
    : mTextures(textures), mCopy(BlitVertexCode, CopyCode(false)), mSmoothCopy(BlitVertexCode, CopyCode(true))
{
}

void Blitter::Copy(const Texture& source, float vignette, bool smoothsEdges)
{
    const GlProgram& program = smoothsEdges ? mSmoothCopy : mCopy;
    program.Use();
    glUniform1f(program.Uniform("vignette"), vignette);
    // The sampler is not set here, so it keeps GL's initial value, texture unit 0.
    mTextures.Bind(&source);
    DrawTriangle(false);
}

void Blitter::Apply(const Texture& source, const Material& material, int pass)
{
    const auto& passes = material.GetShader().Passes();
    // The range is checked first, because ProgramOf indexes the passes with this number.
    const GlProgram* const program = pass >= 0 && pass < std::ssize(passes) ? &ProgramOf(material, pass) : nullptr;
    if (!program || !program->IsValid())
        return Copy(source);

    program->Use();
    SetUniforms(*program, source, material);
    DrawTriangle(passes[pass].blends);
}

const GlProgram& Blitter::ProgramOf(const Material& material, int pass)
{
    // The text is both the head of the code and the key of the variant: pass 1 with a keyword FOO
    // gives "#define PASS 1", then "#define FOO".
    mMacros.assign("#define PASS ").append(std::to_string(pass));
    for (const std::string& keyword : material.Keywords())
        mMacros.append("\n#define ").append(keyword);

    const Shader& shader = material.GetShader();
    auto& variants = mEffects[shader];
    if (const auto found = variants.find(mMacros); found != variants.end())
        return found->second;
    const std::string code = mMacros + std::string(BlitDeclarations) + shader.Passes()[pass].code;
    // A program that failed to compile is kept too, so it is not compiled and logged again at each
    // call. GlProgram can't be copied or moved, hence the construction in place.
    return variants.try_emplace(mMacros, BlitVertexCode, code).first->second;
}

void Blitter::SetUniforms(const GlProgram& program, const Texture& source, const Material& material)
{
    GLint count = 0;
    glGetProgramiv(program.Name(), GL_ACTIVE_UNIFORMS, &count);
    for (int index = 0, unit = 0; index < count; ++index)
    {
        char name[64] = "";
        GLint size = 0;
        GLenum type = GL_NONE;
        glGetActiveUniform(program.Name(), index, sizeof name, nullptr, &size, &type, name);
        const PropertyId id = name;
        // The material's own value wins over the global one.
        const auto& property = material.HasProperty(id) ? material.Get(id) : Shader::Globals().Get(id);
        const Color value = property.value;
        const GLint location = program.Uniform(name);

        if (type == GL_FLOAT)
            glUniform1f(location, value.r);
        else if (type == GL_FLOAT_VEC2)
            glUniform2f(location, value.r, value.g);
        else if (type == GL_FLOAT_VEC3)
            glUniform3f(location, value.r, value.g, value.b);
        else if (type == GL_FLOAT_VEC4)
            program.Set(name, value);
        else if (type == GL_SAMPLER_2D || type == GL_SAMPLER_3D)
        {
            // Each sampler takes the next unit, and _MainTex gets the source whatever the material
            // holds under that name.
            mTextures.Bind(std::string_view(name) == "_MainTex" ? &source : property.texture.get(), unit);
            glUniform1i(location, unit++);
        }
    }

    const auto width = static_cast<float>(source.Width());
    const auto height = static_cast<float>(source.Height());
    // Set after the loop, to replace what that wrote from the material. A source of 200 by 100
    // gives (0.005, 0.01, 200, 100). GL ignores the call if the program has no such uniform.
    program.Set("_MainTex_TexelSize", {1 / width, 1 / height, width, height});
}

void Blitter::DrawTriangle(bool blends)
{
    GlDrawFlat(blends);
    glBindVertexArray(mNoAttributes.Name());
    // The vertex shader needs only the vertex number: 0, 1 and 2 become (-1, -1), (3, -1) and (-1,
    // 3), which encloses the viewport.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++gDrawCalls;
}

} // namespace brigade
