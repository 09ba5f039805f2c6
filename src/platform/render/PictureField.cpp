#include "platform/render/PictureField.h"

#include "platform/render/Sprite.h"

namespace brigade
{
namespace
{

/// Reads of a field only whether it names a file.
struct PathProbe
{
    bool isPath = false;

    static PathProbe FromJson(const JsonValue& json) { return {json.IsString() && json.GetStringLength() > 0}; }
    JsonValue ToJson(JsonDocument::AllocatorType&) const { return {}; }
};

} // namespace

std::shared_ptr<Sprite> StandInForPath(Fields& fields, std::string_view name)
{
    static const auto grey = Sprite::MakeStandIn();
    PathProbe probe;
    fields(name, probe);
    return probe.isPath ? grey : nullptr;
}

} // namespace brigade
