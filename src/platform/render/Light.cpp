/*
 * Picks the sun from the registered lights and binds a light's settings to named fields.
 */
#include "platform/render/Light.h"

#include "platform/scene/Fields.h"

namespace brigade
{

const Light* Light::Sun()
{
    const Light* sun = nullptr;
    // The highest instance id wins, so the order of All() does not matter.
    for (const Light* const light : All())
        if (light->IsAlive() && light->IsActiveAndEnabled() && (!sun || light->InstanceId() > sun->InstanceId()))
            sun = light;
    return sun;
}

void Light::Describe(Fields& fields)
{
    fields("color", color);
    fields("skyColor", skyColor);
    fields("groundColor", groundColor);
    fields("shadows", shadows, {"none", "hard", "soft"});
    fields("floorShade", floorShade);
    fields("shadowSize", shadowSize);
}

} // namespace brigade
