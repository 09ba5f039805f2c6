#include "platform/io/Json.h"

namespace brigade
{

namespace
{

/// Whether arrays and objects are nested deeper than the limit. A malformed text is left to the parser.
bool IsNestedTooDeeply(std::string_view text)
{
    constexpr int MaxDepth = 512;
    int depth = 0;
    bool isInString = false;
    for (size_t i = 0; i < text.size() && depth >= 0 && depth <= MaxDepth; ++i)
    {
        if (text[i] == '"')
            isInString = !isInString;
        else if (isInString)
            i += text[i] == '\\';
        else
            depth += (text[i] == '[' || text[i] == '{') - (text[i] == ']' || text[i] == '}');
    }
    return depth > MaxDepth;
}

} // namespace

std::optional<JsonDocument> Json::Parse(std::string_view text)
{
    // Writing, copying and walking a document all recurse.
    if (IsNestedTooDeeply(text))
        return std::nullopt;

    JsonDocument document;
    document.Parse(text.data(), text.size());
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
