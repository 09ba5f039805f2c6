#pragma once

#include "platform/ui/Graphic.h"

namespace brigade
{

/// A whole texture in the rectangle of a UI element, such as what a camera draws. Without one it shows nothing.
class RawImage : public Graphic
{
public:
    std::shared_ptr<Texture> texture;
    float radius = 0; ///< of the corners

    void Draw(UiDrawList& list, const Placement& placement) override;

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
