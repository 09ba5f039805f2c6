/*
 * Draws the quads of the user interface, for canvases over the whole window and for labels that
 * stand in the world. Both fill mList and call Submit with a projection and the plane in which the
 * quads lie. Submit brings the glyph atlas up to date, uploads the quads together and draws them
 * in runs that share a texture and a shader variant. The quads are never sorted, since later ones
 * must cover earlier ones.
 */
#include "screen/UiPass.h"

#include "platform/device/Device.h"
#include "platform/text/Font.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/WorldLabel.h"

#include <fmt/format.h>

#include <cstddef>
#include <utility>

namespace brigade
{
namespace
{

constexpr int PictureUnit = 0, AtlasUnit = 2; // the shadow map keeps unit 1

// The corners come from the vertex number alone: 0 to 3 give (0, 0), (1, 0), (0, 1) and (1, 1),
// the order of a triangle strip. The attributes belong to the whole quad. Clip limits are held to
// a finite range, since infinite ones could not be interpolated. The colour runs from aBottomColor
// at the lower edge to aColor at the upper, and a quad without height does not divide by zero.
constexpr std::string_view UiVertexCode = R"(
uniform mat4 uViewProjection;
uniform vec3 uPlane[3]; // right, up, origin

layout(location = 0) in vec4 aOriginAndRight;
layout(location = 1) in vec4 aUpAndHalfSize;
layout(location = 2) in vec4 aArea;
layout(location = 3) in vec4 aUv;
layout(location = 4) in vec4 aClip;
layout(location = 5) in vec4 aShape;
layout(location = 6) in vec4 aColor;
layout(location = 7) in vec4 aBottomColor;
layout(location = 8) in vec4 aEdgeColor;
layout(location = 9) in vec4 aFlags;

out vec2 vLocal, vUv;
out vec4 vInsideClip, vColor;
flat out vec4 vShape, vEdgeColor, vSizeAndFlags;

vec4 Premultiplied(vec4 color) { return vec4(color.rgb * color.a, color.a); }

void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1), halfSize = aUpAndHalfSize.zw;
    vLocal = mix(aArea.xy, aArea.zw, corner);
    vUv = mix(aUv.xy, aUv.zw, corner);
    vec2 position = aOriginAndRight.xy + aOriginAndRight.zw * vLocal.x + aUpAndHalfSize.xy * vLocal.y;
    gl_Position = uViewProjection * vec4(uPlane[0] * position.x + uPlane[1] * position.y + uPlane[2], 1.0);

    vec4 clip = clamp(aClip, -1e5, 1e5);
    vInsideClip = vec4(position - clip.xy, clip.zw - position);
    float height = clamp(0.5 + 0.5 * vLocal.y / max(halfSize.y, 1e-3), 0.0, 1.0);
    vColor = Premultiplied(mix(aBottomColor, aColor, height));
    vShape = aShape;
    vEdgeColor = Premultiplied(aEdgeColor);
    vSizeAndFlags = vec4(halfSize, round(aFlags.xy * 255.0));
}
)";

// A fixed KIND turns kind, sweep and gray into constants, so their branches can be dropped. The
// depth is the distance to the nearest edge, positive inside: with a half size of (10, 5) and a
// radius of 2, the centre has beyond = (-8, -3) and so a depth of 5. Dividing by the size of a
// pixel gives a soft rim that is half covered on the edge itself. A sweep of 0.25 keeps the
// quarter from straight up towards the right, and -0.25 the one towards the left.
constexpr std::string_view UiFragmentCode = R"(
uniform sampler2D uPicture, uAtlas;

in vec2 vLocal, vUv;
in vec4 vInsideClip, vColor;
flat in vec4 vShape, vEdgeColor, vSizeAndFlags;
out vec4 oColor;

const float Picture = 1.0, Glyph = 2.0, Turn = 6.2831853;

void main()
{
    float radius = vShape.x, edge = vShape.y, softness = vShape.z;
#if KIND == ANY
    float kind = vSizeAndFlags.z, sweep = vShape.w, gray = vSizeAndFlags.w;
#else
    float kind = float(KIND), sweep = 1.0, gray = 0.0;
#endif

    // Derivatives are taken outside of the branches, where they are defined.
    vec2 localX = dFdx(vLocal), localY = dFdy(vLocal), uvX = dFdx(vUv), uvY = dFdy(vUv);
    vec4 color = vColor;
    if (kind == Glyph)
    {
        float fieldPerUv = float(textureSize(uAtlas, 0).x) * FIELD_PER_TEXEL;
        float pixel = sqrt(0.5 * (dot(uvX, uvX) + dot(uvY, uvY))) * fieldPerUv;
        color *= clamp((textureLod(uAtlas, vUv, 0.0).r - 0.5 + edge) / min(pixel, 1.0 - 2.0 * edge) + 0.5, 0.0, 1.0);
    }
    else
    {
        if (kind == Picture)
            color *= textureGrad(uPicture, vUv, uvX, uvY);

        // The signed distance into a rounded rectangle.
        float pixel = sqrt(0.5 * (dot(localX, localX) + dot(localY, localY)));
        vec2 beyond = abs(vLocal) - vSizeAndFlags.xy + radius;
        float depth = radius - length(max(beyond, 0.0)) - min(max(beyond.x, beyond.y), 0.0);
        if (edge > 0.0)
            color = mix(vEdgeColor, color, clamp((depth - edge) / pixel + 0.5, 0.0, 1.0));
        color *= softness > 0.0 ? smoothstep(-softness, softness, depth) : clamp(depth / pixel + 0.5, 0.0, 1.0);

        if (sweep != 1.0)
        {
            float turned = fract(atan(vLocal.x * sign(sweep), vLocal.y + 1e-6) / Turn);
            color *= clamp((abs(sweep) - turned) * Turn * length(vLocal) / pixel + 0.5, 0.0, 1.0);
        }
    }

    if (gray > 0.0)
        color.rgb = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)));
    vec2 inside = min(vInsideClip.xy, vInsideClip.zw);
    oColor = color * clamp(min(inside.x, inside.y) + 0.5, 0.0, 1.0);
}
)";

/// By how much the distance field changes from one texel of the atlas to the next.
constexpr float FieldPerTexel = 1 / (2 * GlyphAtlas::Spread * Font::PixelsPerEm);

/// The shader variant that draws every quad.
constexpr int AnyKind = -1;

/// A software rasteriser computes both sides of every branch, so there most quads get a variant without any.
int VariantOf(const UiQuad& quad)
{
    // The variants of a single kind have no code for sweep or gray, so such quads need the general
    // one. On a real graphics card all quads share it, which keeps the runs long.
    const bool isSpecial = quad.sweep != 1 || quad.isGray || !Device::Current().hasSoftwareGraphics;
    return isSpecial ? AnyKind : static_cast<int>(quad.kind);
}

/// ES 3.0 has no base instance, so the attributes start at the first quad of each batch.
void PointAtQuad(std::size_t first)
{
    // The loop below relies on this layout: six groups of four floats, then four groups of four
    // bytes, 112 bytes in all. The fourth quad of the list thus starts at byte 336.
    static_assert(offsetof(UiQuad, color) == 6 * 4 * sizeof(float) && offsetof(UiQuad, kind) + 4 == sizeof(UiQuad));
    std::size_t offset = first * sizeof(UiQuad);
    for (GLuint location = 0; location < 10; ++location)
    {
        const bool isFloat = location < 6;
        GlAttribute(location, 4, isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE, sizeof(UiQuad), offset, 1);
        offset += isFloat ? 4 * sizeof(float) : 4;
    }
}

} // namespace

UiPass::UiPass(TextureCache& textures) : mTextures(textures)
{
}

void UiPass::DrawCanvases(int width, int height)
{
    Canvas::DrawAll(mList);
    GlDrawFlat(true);
    Matrix4x4 identity;
    for (int i = 0; i < 4; ++i)
        identity.m[i][i] = 1;
    // The plane turns pixels into clip space: at a width of 800, x = 0 goes to -1, 400 to 0 and
    // 800 to 1. The projection therefore has nothing left to do.
    Submit(identity,
           Affine::Of({-1, -1, 0}, {}, {2.0f / static_cast<float>(width), 2.0f / static_cast<float>(height), 1}));
}

void UiPass::DrawWorldLabels(const View& view)
{
    constexpr float Unit = WorldLabel::UnitsPerPixel;
    for (WorldLabel* const label : WorldLabel::All())
    {
        if (!label->IsAlive() || !label->IsActiveAndEnabled() || !view.SeesLayer(label->Object().Layer()))
            continue;
        // Each label lies in a plane of its own, which is a uniform, so it is submitted alone.
        // Without the clearing, the quads of the label before would be drawn again in this plane.
        mList.Clear();
        label->DrawInPlane(mList);
        GlDrawFlat(true);
        // Things in front of a label hide it, but its quads write no depth, so they cannot cut
        // into each other or into what is drawn later.
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_FALSE);
        Submit(view.ViewProjection(), label->GetTransform().LocalToWorld() * Affine::Of({}, {}, {Unit, Unit, Unit}));
        // Clearing the depth obeys this mask too, so it must not stay off.
        glDepthMask(GL_TRUE);
    }
}

void UiPass::Submit(const Matrix4x4& viewProjection, const Affine& plane)
{
    const std::span<const UiQuad> quads = mList.Quads();
    if (quads.empty())
        return;
    BindAtlas();

    glBindVertexArray(mLayout.Name());
    // The buffer has to stay bound for the whole loop, because PointAtQuad ties the attributes to
    // whichever buffer is bound.
    glBindBuffer(GL_ARRAY_BUFFER, mQuads.Name());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size_bytes()), quads.data(), GL_STREAM_DRAW);
    for (const UiDrawList::Batch& batch : mList.Batches())
    {
        mTextures.Bind(batch.texture, PictureUnit);
        // A batch of 5 quads from index 4 with the variants 1, 1, 2, 2, 2 becomes a draw of 2 from
        // index 4 and one of 3 from index 6.
        for (std::size_t first = batch.first, next = first; first < batch.first + batch.count; first = next)
        {
            const int kind = VariantOf(quads[first]);
            while (next < batch.first + batch.count && VariantOf(quads[next]) == kind)
                ++next;
            UseVariant(kind, viewProjection, plane);
            PointAtQuad(first);
            // Four vertices make the two triangles of a quad, and each quad is one instance.
            glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(next - first));
            ++gDrawCalls;
        }
    }
    glBindVertexArray(0);
}

void UiPass::UseVariant(int kind, const Matrix4x4& viewProjection, const Affine& plane)
{
    auto found = mVariants.find(kind);
    // The number is printed in fixed notation, so it keeps its decimal point and GLSL reads it as
    // a float.
    if (found == mVariants.end())
        found = mVariants
                    .try_emplace(kind, UiVertexCode,
                                 fmt::format("#define ANY {}\n#define KIND {}\n#define FIELD_PER_TEXEL {:f}\n{}",
                                             AnyKind, kind, FieldPerTexel, UiFragmentCode))
                    .first;

    const GlProgram& program = found->second;
    // Quads are flat, so the plane's z axis is not needed. The three vectors are passed on as nine
    // floats in a row.
    const Vector3 axes[] = {plane.x, plane.y, plane.origin};
    program.Use();
    // The matrix is stored by rows, so it is transposed on the way.
    glUniformMatrix4fv(program.Uniform("uViewProjection"), 1, GL_TRUE, viewProjection.m[0].data());
    glUniform3fv(program.Uniform("uPlane"), 3, &axes[0].x);
    glUniform1i(program.Uniform("uPicture"), PictureUnit);
    glUniform1i(program.Uniform("uAtlas"), AtlasUnit);
}

void UiPass::BindAtlas()
{
    glActiveTexture(GL_TEXTURE0 + AtlasUnit);
    glBindTexture(GL_TEXTURE_2D, mAtlas.Name());
    const GlyphAtlas& atlas = GlyphAtlas::Instance();
    // At an unchanged version the texture is already complete, and binding it was enough.
    if (std::exchange(mAtlasVersion, atlas.Version()) == atlas.Version())
        return;

    const int size = atlas.Size();
    // A new generation replaces the whole texture. Otherwise only the rows from mAtlasRowsDone to
    // the end of the current shelf are sent.
    if (std::exchange(mAtlasGeneration, atlas.Generation()) != atlas.Generation())
    {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, size, size, 0, GL_RED, GL_UNSIGNED_BYTE, atlas.Pixels().data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    }
    else
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, mAtlasRowsDone, size, atlas.ShelfEnd() - mAtlasRowsDone, GL_RED,
                        GL_UNSIGNED_BYTE, atlas.Pixels().data() + mAtlasRowsDone * size);
    // The current shelf may still receive glyphs, so it does not count as done. With a shelf from
    // row 96 to 128, the next update starts at 96 again.
    mAtlasRowsDone = atlas.ShelfBegin();
}

} // namespace brigade
