/*
 * Draws a rectangle with optional round corners, gradient, border and shadow, or a sprite cut into
 * nine slices. Draw settles the shape, adds the shadow first so that it lies behind, then adds one
 * plain quad or leaves the sprite to DrawSlices. Filled serves both ways: it shrinks a plain shape
 * beforehand and limits what is shown of a sprite afterwards.
 */
#include "platform/ui/Image.h"

#include "platform/render/Sprite.h"

#include <algorithm>
#include <cmath>

namespace brigade
{

void Image::Describe(Fields& fields)
{
    Graphic::Describe(fields);
    fields("sprite", sprite);
    fields("slice", slice);
    fields("preserveAspect", preserveAspect);
    fields("fillAmount", fillAmount);
    fields("fillMethod", fillMethod, {"horizontal", "vertical", "radial"});
    fields("fillsBackwards", fillsBackwards);
    fields("radius", radius);
    fields("gradient", gradient);
    fields("border", border);
    fields("borderColor", borderColor);
    fields("shadow", shadow);
    fields("shadowOffset", shadowOffset);
    fields("shadowColor", shadowColor);
}

// Needs a sprite. At least 1 on each axis, since Draw and DrawSlices divide by it.
Vector2 Image::SpriteSize() const
{
    return {static_cast<float>(std::max(sprite->Width(), 1)), static_cast<float>(std::max(sprite->Height(), 1))};
}

std::optional<float> Image::PreferredSize(int axis)
{
    return sprite ? std::optional(Along(axis, SpriteSize())) : std::nullopt;
}

UiRect Image::Filled(UiRect rect) const
{
    if (fillMethod == FillMethod::Radial || fillAmount >= 1)
        return rect;
    const int axis = fillMethod == FillMethod::Vertical;
    // At a fillAmount of 0.25, a width of 200 hides 150: the right edge moves to 50, or the left
    // one to 150 when filling backwards. A radial fill keeps the rectangle, as Draw sets its sweep
    // instead.
    const float hidden = Along(axis, rect.Size()) * (1 - fillAmount);
    Along(axis, fillsBackwards ? rect.min : rect.max) += fillsBackwards ? hidden : -hidden;
    return rect;
}

void Image::Draw(UiDrawList& list, const Placement& placement)
{
    if (!(fillAmount > 0) || placement.rect.IsEmpty() || (color.a <= 0 && border <= 0))
        return;

    // A plain bar shrinks, and so keeps its round ends; a sprite is cut.
    Placement shape = placement;
    if (!sprite)
        shape.rect = Filled(shape.rect);
    else if (preserveAspect)
    {
        // The smaller ratio makes the whole sprite fit: 50 by 50 in a room of 200 by 100 gives
        // min(4, 2) = 2, so 100 by 100 in the middle.
        const Vector2 room = shape.rect.Size(), size = SpriteSize();
        shape.rect =
            UiRect::Around({0.5f, 0.5f}, size * std::min(room.x / size.x, room.y / size.y)).Moved(shape.rect.Center());
    }

    UiQuad quad = MakeQuad(shape, color);
    // Corners cannot be larger than half a side: a radius of 30 on 40 by 20 becomes 10.
    quad.radius = std::min({radius, quad.halfSize.x, quad.halfSize.y});
    if (fillMethod == FillMethod::Radial && fillAmount < 1)
        quad.sweep = fillsBackwards ? -fillAmount : fillAmount;
    if (shadow > 0)
        DrawShadow(list, shape, quad);

    // A gradient of 0.25 leaves the bottom 75% of the colour's brightness and all of its opacity.
    const float light = 1 - gradient;
    quad.bottomColor = Shade({color.r * light, color.g * light, color.b * light, color.a}, shape);
    quad.edge = border;
    quad.edgeColor = Shade(borderColor, shape);
    if (sprite)
        return DrawSlices(list, quad);

    // One more pixel for the anti-aliased edge.
    quad.area = quad.area.Grown(1 / std::sqrt(std::abs(quad.frame.Determinant())));
    list.Add(quad);
}

// Takes the quad by value, before Draw gives it a gradient or border, so the shadow has neither.
// Its opacity follows the fill colour's.
void Image::DrawShadow(UiDrawList& list, const Placement& placement, UiQuad quad) const
{
    quad.frame = quad.frame.At(shadowOffset);
    quad.area = quad.area.Grown(shadow);
    quad.softness = shadow;
    quad.color = quad.bottomColor =
        Shade({shadowColor.r, shadowColor.g, shadowColor.b, shadowColor.a * color.a}, placement);
    list.Add(quad);
}

void Image::DrawSlices(UiDrawList& list, UiQuad quad) const
{
    const UiRect whole = quad.area, shown = Filled(whole);

    // Four cuts along each axis, in the rectangle and in the sprite. Edges that do not fit shrink alike.
    std::array<Vector2, 4> cuts{whole.min, {}, {}, whole.max}, uvs{Vector2{0, 0}, {}, {}, {1, 1}};
    for (const int axis : {0, 1})
    {
        const float low = Along(axis, slice.min), high = Along(axis, slice.max), room = Along(axis, whole.Size());
        // Borders of 30 and 30 in a room of 40 shrink by 40 / 60 to 20 each and leave no middle.
        // The cuts in the sprite stay, so the borders are squeezed, not cropped.
        const float fit = low + high > room ? room / (low + high) : 1;
        Along(axis, cuts[1]) = Along(axis, whole.min) + low * fit;
        Along(axis, cuts[2]) = Along(axis, whole.max) - high * fit;
        Along(axis, uvs[1]) = low / Along(axis, SpriteSize());
        Along(axis, uvs[2]) = 1 - high / Along(axis, SpriteSize());
    }

    quad.kind = UiQuad::Kind::Picture;
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x)
        {
            const UiRect cell{{cuts[x].x, cuts[y].y}, {cuts[x + 1].x, cuts[y + 1].y}};
            const UiRect source{{uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y}};
            quad.area = cell.Intersection(shown);
            // Besides hidden cells, this skips those without width or height, by which the next
            // step would divide.
            if (quad.area.IsEmpty())
                continue;
            const Vector2 perUnit{1 / cell.Size().x, 1 / cell.Size().y};
            // A cell cut short takes the same share of its source: with 25 of 100 units shown, it
            // uses the first quarter instead of squeezing the picture.
            quad.uv = {source.At(Scale(quad.area.min - cell.min, perUnit)),
                       source.At(Scale(quad.area.max - cell.min, perUnit))};
            list.Add(quad, sprite.get());
        }
}

} // namespace brigade
