#pragma once

#include "platform/scene/Padding.h"
#include "platform/ui/Graphic.h"

namespace brigade
{

class Sprite;

/// A sprite or a plain colour in the rectangle of a UI element, which may be rounded, bordered and cast a shadow.
class Image : public Graphic
{
public:
    /// How the fill amount hides a part.
    enum class FillMethod
    {
        Horizontal, ///< fills from the left
        Vertical,   ///< from the bottom
        Radial      ///< clockwise from the top
    };

    std::shared_ptr<Sprite> sprite;
    Padding slice; ///< the sprite's edges, in its pixels, that are not stretched (nine-slice)
    bool preserveAspect = false;

    float fillAmount = 1;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool fillsBackwards = false;

    float radius = 0;   ///< of the corners; a great one makes a pill or a disc
    float gradient = 0; ///< how much darker the bottom is than the top, from 0 to 1
    float border = 0;   ///< the width of a line inside the edge
    Color borderColor;
    float shadow = 0; ///< the width over which the shadow fades; 0 for none
    Vector2 shadowOffset{0, -3};
    Color shadowColor{0.1f, 0.06f, 0.18f, 0.35f};

    void Draw(UiDrawList& list, const Placement& placement) override;
    std::optional<float> PreferredSize(int axis) override;

protected:
    void Describe(Fields& fields) override;

private:
    Vector2 SpriteSize() const;

    /// The part of a rectangle that a horizontal or vertical fill shows.
    UiRect Filled(UiRect rect) const;

    void DrawShadow(UiDrawList& list, const Placement& placement, UiQuad quad) const;
    void DrawSlices(UiDrawList& list, UiQuad quad) const;
};

} // namespace brigade
