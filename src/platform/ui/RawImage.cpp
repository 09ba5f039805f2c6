/*
 * Draws one whole texture as a single quad, tinted by the element's colour.
 */
#include "platform/ui/RawImage.h"

#include "platform/render/PictureField.h"
#include "platform/render/Sprite.h"

#include <algorithm>

namespace brigade
{

void RawImage::Describe(Fields& fields)
{
    Graphic::Describe(fields);
    DescribePicture(fields, "texture", texture);
    fields("radius", radius);
}

void RawImage::Draw(UiDrawList& list, const Placement& placement)
{
    if (!texture)
        return;
    UiQuad quad = MakeQuad(placement, color);
    quad.kind = UiQuad::Kind::Picture;
    quad.uv = {{0, 0}, {1, 1}};
    // With half sizes of 30 and 20, a radius of 50 becomes 20, so corners never overlap.
    quad.radius = std::min({radius, quad.halfSize.x, quad.halfSize.y});
    list.Add(quad, texture.get());
}

} // namespace brigade
