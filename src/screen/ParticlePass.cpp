/*
 * Draws particles as quads that face the camera. The constructor records the layout of the
 * instances once; Draw sorts the visible systems and gathers their quads in mInstances, and Flush
 * sends and draws what has gathered whenever the texture changes, and once more at the end. Since
 * Flush empties the list, its contents belong to one texture at a time.
 */
#include "screen/ParticlePass.h"

#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <span>
#include <tuple>

namespace brigade
{

namespace
{

// The corners come from gl_VertexID alone: 0 to 3 give (-1, -1), (1, -1), (-1, 1) and (1, 1), the
// order of a triangle strip. Half the size scales them, so the size is the full width of the quad.
// The colour is multiplied by its alpha here, and an opacity of 0 leaves an alpha of 0, which
// makes the blending add light.
constexpr std::string_view ParticleVertexCode = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 sizeAndRotation;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 look;
uniform mat4 viewProjection;
uniform vec3 right;
uniform vec3 up;
out vec2 vCorner;
flat out vec4 vColor;
flat out int vShape;
void main()
{
    vCorner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    float angle = radians(sizeAndRotation.y);
    vec2 way = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * vCorner * sizeAndRotation.x * 0.5;
    gl_Position = viewProjection * vec4(position + right * way.x + up * way.y, 1.0);
    vColor = vec4(color.rgb, look.y) * color.a;
    vShape = int(look.x);
}
)";

// Shape 0 is a disc that fades from a quarter of its radius outwards, 1 a disc with a narrow soft
// rim, 2 a star with four points along the axes, and other numbers fill the quad. The cover scales
// colour and alpha together, as premultiplied blending needs.
constexpr std::string_view ParticleFragmentCode = R"(
uniform sampler2D picture;
in vec2 vCorner;
flat in vec4 vColor;
flat in int vShape;
out vec4 result;
void main()
{
    float radius = length(vCorner);
    float star = sqrt(abs(vCorner.x)) + sqrt(abs(vCorner.y));
    float cover = vShape == 0 ? 1.0 - smoothstep(0.25, 1.0, radius)
                : vShape == 1 ? 1.0 - smoothstep(0.88, 1.0, radius)
                : vShape == 2 ? 1.0 - smoothstep(0.95, 1.1, star) : 1.0;
    result = vColor * cover * texture(picture, vCorner * 0.5 + 0.5);
}
)";

} // namespace

ParticlePass::ParticlePass(TextureCache& textures)
    : mTextures(textures), mProgram(ParticleVertexCode, ParticleFragmentCode)
{
    glBindVertexArray(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mBuffer.Name());
    // The divisor of 1 moves on once for each quad, not for each corner. Attributes 1 and 3 read
    // two floats at once, so the rotation must directly follow the size, and the opacity the
    // shape.
    GlAttribute(0, 3, GL_FLOAT, sizeof(Instance), offsetof(Instance, quad.position), 1);
    GlAttribute(1, 2, GL_FLOAT, sizeof(Instance), offsetof(Instance, quad.size), 1);
    GlAttribute(2, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, quad.color), 1);
    GlAttribute(3, 2, GL_FLOAT, sizeof(Instance), offsetof(Instance, shape), 1);
}

void ParticlePass::Draw(const View& view)
{
    const auto distance = [&](const ParticleSystem* system)
    { return view.Seen(system->GetTransform().LocalToWorld().origin).z; };

    mSystems.clear();
    // A distance that is not a number would leave the sort below without a valid order.
    for (const ParticleSystem* const system : ParticleSystem::All())
        if (system->ParticleCount() > 0 && view.SeesLayer(system->Object().Layer()) && std::isfinite(distance(system)))
            mSystems.push_back(system);
    if (mSystems.empty())
        return;
    // Whole systems are sorted, the farthest first within a sorting order. The id keeps ties from
    // changing places between frames.
    std::ranges::sort(mSystems, {},
                      [&](const ParticleSystem* system)
                      { return std::tuple(system->sortingOrder, -distance(system), system->InstanceId()); });

    GlDrawFlat(true);
    glEnable(GL_DEPTH_TEST);
    // Particles are hidden by meshes but do not hide one another.
    glDepthMask(GL_FALSE);
    mProgram.Use();
    // GL_TRUE transposes the matrix, which is stored by rows.
    glUniformMatrix4fv(mProgram.Uniform("viewProjection"), 1, GL_TRUE, view.ViewProjection().m[0].data());
    glUniform3fv(mProgram.Uniform("right"), 1, &view.placement.x.x);
    glUniform3fv(mProgram.Uniform("up"), 1, &view.placement.y.x);

    const Texture* texture = nullptr;
    for (const ParticleSystem* const system : mSystems)
    {
        // What has gathered so far still needs the old texture, so the exchange hands that to
        // Flush and keeps the new one. Systems with textures A, A, B take two calls.
        if (system->texture.get() != texture)
            Flush(std::exchange(texture, system->texture.get()));
        mQuads.clear();
        system->AppendQuads(mQuads);
        // A picture brings its own outline, so it gets the whole square.
        const auto shape = static_cast<float>(texture ? ParticleShape::Square : system->shape);
        for (const ParticleQuad& quad : mQuads)
            mInstances.push_back({quad, shape, system->isAdditive ? 0.0f : 1.0f});
    }
    Flush(texture);
    glDepthMask(GL_TRUE);
}

void ParticlePass::Flush(const Texture* texture)
{
    // Also the case when the very first system has a texture and nothing has gathered yet.
    if (mInstances.empty())
        return;
    mTextures.Bind(texture);
    glBindVertexArray(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mBuffer.Name());
    glBufferData(GL_ARRAY_BUFFER, std::span(mInstances).size_bytes(), mInstances.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(mInstances.size()));
    ++gDrawCalls;
    mInstances.clear();
}

} // namespace brigade
