#pragma once

#include "frontend/widgets/VHScrollRect.h"

namespace brigade
{

/// Connects the VHScrollRect of its object with the nearest scroll list above it.
class VHScrollRectHelper : public Component
{
public:
    bool isVertical = false;

protected:
    void Describe(Fields& fields) override { fields("isVertical", isVertical); }

    void Start() override
    {
        VHScrollRect* const own = GetComponent<VHScrollRect>();
        for (const Transform* node = GetTransform().Parent(); own && node; node = node->Parent())
            if (ScrollRect* const outer = node->GetComponent<ScrollRect>())
            {
                own->parentScroll = outer;
                own->isVertical = isVertical;
                return;
            }
    }
};

} // namespace brigade
