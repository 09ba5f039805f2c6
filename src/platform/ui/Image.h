#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// A picture in the rectangle of a UI element.
class Image : public Component
{
public:
    Color color;

protected:
    void Describe(Fields& fields) override { fields("color", color); }
};

} // namespace brigade
