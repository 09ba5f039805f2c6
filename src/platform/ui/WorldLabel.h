#pragma once

#include "platform/scene/Instances.h"
#include "platform/ui/Label.h"

namespace brigade
{

/// A rich label in the 3D scene, around the origin of its object and readable along its +Z. A hundred units of its font
/// size and of its own size are one of the object.
class WorldLabel : public RichLabel, public Instances<WorldLabel>
{
public:
    static constexpr float UnitsPerPixel = 0.01f;

    Vector2 size{1000, 100};

    WorldLabel() : Instances(this) {}

    /// Adds its quads in the plane of its object, in hundredths.
    void DrawInPlane(UiDrawList& list) { Draw(list, {{}, UiRect::Around({0.5f, 0.5f}, size)}); }

protected:
    void Describe(Fields& fields) override
    {
        RichLabel::Describe(fields);
        fields("size", size);
    }

    /// It keeps the transform that it finds.
    void Awake() override {}
};

} // namespace brigade
