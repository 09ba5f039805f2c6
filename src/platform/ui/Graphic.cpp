/*
 * Gives graphics their common fields and the base quad and colour from which they draw.
 */
#include "platform/ui/Graphic.h"

#include "platform/render/Material.h"

namespace brigade
{

void Graphic::Describe(Fields& fields)
{
    fields("color", color);
    fields("raycastTarget", raycastTarget);
    fields("material", material);
}

UiQuad Graphic::MakeQuad(const Placement& placement, Color fill) const
{
    UiQuad quad;
    // The quad is centred on its own origin: a 200 by 100 rectangle gets an area from (-100, -50)
    // to (100, 50).
    quad.frame = placement.frame.At(placement.rect.Center());
    quad.halfSize = placement.rect.Size() * 0.5f;
    quad.area = {quad.halfSize * -1, quad.halfSize};
    quad.clip = placement.clip;
    quad.color = quad.bottomColor = Shade(fill, placement);
    quad.isGray = material && material->IsKeywordEnabled("GRAY");
    return quad;
}

Color32 Graphic::Shade(Color fill, const Placement& placement) const
{
    // Opacities multiply: a tint alpha of 0.5 under a group at 0.5 leaves a quarter.
    return Color32::Of({fill.r * tint.r, fill.g * tint.g, fill.b * tint.b, fill.a * tint.a * placement.alpha});
}

} // namespace brigade
