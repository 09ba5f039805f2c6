#include "platform/render/ModelIcon.h"

#include "platform/io/JsonMistakes.h"
#include "platform/render/ShapeReader.h"
#include "platform/scene/Fields.h"

#include <algorithm>

namespace brigade
{

std::shared_ptr<ModelIcon> ModelIcon::Parse(std::string_view text)
{
    const JsonDocument json = JsonMistakes::Parse(text);
    constexpr int LargestIcon = 1024;
    auto icon = std::make_shared<ModelIcon>(std::min(Json::Get(json, "size", 128), LargestIcon));
    icon->hasMipmaps = true;
    icon->mesh = ShapeReader::ReadModel(json);
    Fields{json}("pitch", icon->pitch);
    return icon;
}

} // namespace brigade
