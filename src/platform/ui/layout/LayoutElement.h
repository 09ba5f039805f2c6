#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Tells the layout group above how to treat this element.
class LayoutElement : public Component
{
public:
    bool ignoreLayout = false;
    float flexible = 0; ///< its share of the room that the others leave in a row or column, in place of its own size

protected:
    void Describe(Fields& fields) override
    {
        fields("ignoreLayout", ignoreLayout);
        fields("flexible", flexible);
    }
};

} // namespace brigade
