#pragma once

#include "platform/ui/UiComponent.h"
#include "platform/ui/UiDrawList.h"

#include <memory>

namespace brigade
{

class Material;

/// Where and how a graphic appears in this frame.
struct Placement
{
    UiFrame frame;
    UiRect rect;                        ///< in the frame's space
    UiRect clip = UiRect::Everywhere(); ///< in pixels
    float alpha = 1;                    ///< of the canvas groups above
};

/// What a UI element shows, and what catches presses on it. By itself it is an invisible touch area.
class Graphic : public UiComponent
{
public:
    Color color;
    Color tint;                         ///< multiplies every colour; a control shows its state with it
    bool raycastTarget = true;          ///< whether presses stop here
    std::shared_ptr<Material> material; ///< with the keyword "GRAY" the graphic loses its colours

    virtual void Draw(UiDrawList& /*list*/, const Placement& /*placement*/) {}

protected:
    void Describe(Fields& fields) override;

    /// A quad of one colour over the whole rectangle, with its origin in the middle.
    UiQuad MakeQuad(const Placement& placement, Color fill) const;

    /// A colour as it is drawn.
    Color32 Shade(Color fill, const Placement& placement) const;
};

} // namespace brigade
