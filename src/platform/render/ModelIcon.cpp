/*
 * Reads an icon as a square sprite, the mesh to be shown on it and the angle of view.
 */
#include "platform/render/ModelIcon.h"

#include "platform/render/ShapeReader.h"
#include "platform/scene/Fields.h"

#include <algorithm>

namespace brigade
{

std::shared_ptr<ModelIcon> ModelIcon::Read(const JsonValue& json)
{
    constexpr int LargestIcon = 1024;
    // A size of 4096 is cut to 1024.
    auto icon = std::make_shared<ModelIcon>(std::min(Json::Get(json, "size", 128), LargestIcon));
    icon->hasMipmaps = true;
    icon->mesh = ShapeReader::ReadModel(json);
    Fields{json}("pitch", icon->pitch);
    return icon;
}

} // namespace brigade
