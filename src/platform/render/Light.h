#pragma once

#include "platform/scene/Color.h"
#include "platform/scene/Instances.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{

enum class LightShadows
{
    None,
    Hard,
    Soft
};

/// The colours of daylight. A scene without a Light has these, and no shadows.
struct Daylight
{
    /// Of the sun, where there is no Light to be turned.
    static constexpr Vector3 DefaultDirection{0.414f, -0.789f, 0.454f};

    Color color{0.68f, 0.58f, 0.38f};
    Color skyColor{0.48f, 0.51f, 0.66f};    ///< the ambient light from above
    Color groundColor{0.56f, 0.42f, 0.36f}; ///< and from below
};

/// The sun, which shines along its +Z. Shadows fall within a box around its position.
class Light : public Component, public Daylight, public Instances<Light>
{
public:
    LightShadows shadows = LightShadows::Soft;
    float floorShade = 0.45f;       ///< by how much the ambient light fails towards the floor, which is at height 0
    Vector3 shadowSize{30, 22, 40}; ///< of the box, along the light's own axes

    Light() : Instances(this) {}

    /// The one that lights the scene, the newest that is active; null when there is none.
    static const Light* Sun();

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
