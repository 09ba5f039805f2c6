/*
 * Draws a sprite as a single textured quad, which is built again only when its size or pivot has
 * changed.
 */
#include "platform/render/SpriteRenderer.h"

#include "platform/render/PictureField.h"
#include "platform/render/Shapes.h"
#include "platform/scene/Fields.h"

namespace brigade
{

SpriteRenderer::SpriteRenderer()
{
    // One material serves all sprite renderers, so the texture goes into the property block
    // instead.
    static const auto unlit = std::make_shared<Material>(Shader::Find("Unlit"));
    SetSharedMaterial(unlit);
}

const Mesh* SpriteRenderer::PrepareMesh()
{
    if (!sprite || sprite->pixelsPerUnit <= 0)
        return nullptr;
    static const PropertyId mainTexture = "_MainTex";
    PropertyBlock().SetTexture(mainTexture, sprite);

    const Vector3 size{sprite->Width() / sprite->pixelsPerUnit, sprite->Height() / sprite->pixelsPerUnit, 1};
    // For 200 by 100 pixels at 100 per unit, size is (2, 1); a pivot of (0, 0) then moves the quad
    // by (1, 0.5).
    const Affine placement = Affine::Of(Scale(size, {0.5f - sprite->pivot.x, 0.5f - sprite->pivot.y, 0}), {}, size);
    if (mQuad.Vertices().empty() || placement != mQuadPlacement)
    {
        mQuadPlacement = placement;
        mQuad.Clear();
        mQuad.Append(Shapes::Quad({1, 1}), placement, {});
    }
    return &mQuad;
}

void SpriteRenderer::Describe(Fields& fields)
{
    DescribePicture(fields, "sprite", sprite);
    Renderer::Describe(fields);
}

} // namespace brigade
