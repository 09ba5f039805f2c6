#include "platform/io/Json.h"

namespace brigade
{

std::optional<JsonDocument> Json::Parse(std::string_view text)
{
    JsonDocument document;
    // Iterative, so that a text of a million brackets is no more than a long one.
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    if (document.HasParseError())
        return std::nullopt;
    return document;
}

std::string Json::Write(const JsonValue& value)
{
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    value.Accept(writer);
    return {buffer.GetString(), buffer.GetSize()};
}

const JsonValue* Json::Find(const JsonValue& object, std::string_view key)
{
    if (!object.IsObject())
        return nullptr;
    const auto member = object.FindMember(JsonValue(rapidjson::StringRef(key.data(), key.size())));
    return member == object.MemberEnd() ? nullptr : &member->value;
}

} // namespace brigade
