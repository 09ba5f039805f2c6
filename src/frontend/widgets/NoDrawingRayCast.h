#pragma once

#include "platform/scene/Fields.h"
#include "platform/ui/Graphic.h"

namespace brigade
{

/// An invisible touch area. Scripts and panels know its raycastTarget as "CastRay".
class NoDrawingRayCast : public Graphic
{
protected:
    void Describe(Fields& fields) override { fields("CastRay", raycastTarget); }
};

} // namespace brigade
