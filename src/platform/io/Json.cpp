#include "platform/io/Json.h"

#include "platform/io/JsonMistakes.h"

#include <charconv>
#include <cstdint>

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

/// Converts numbers exactly. RapidJSON's own conversion may miss the last bits of a fraction.
struct ExactDocument : JsonDocument
{
    bool RawNumber(const char* text, rapidjson::SizeType length, bool /*copy*/)
    {
        const auto read = [&](auto& number)
        {
            const auto [end, error] = std::from_chars(text, text + length, number);
            return error == std::errc() && end == text + length;
        };
        if (int64_t whole = 0; read(whole))
            return Int64(whole);
        if (uint64_t large = 0; read(large))
            return Uint64(large);
        double fraction = 0;
        // Out of range with a negative exponent is too small, and stays 0.
        const bool isRead = read(fraction) || std::string_view(text, length).find('-', 1) != std::string_view::npos;
        return isRead && Double(fraction);
    }
};

} // namespace

std::optional<JsonDocument> Json::Parse(std::string_view text)
{
    // Writing, copying and walking a document all recurse.
    if (IsNestedTooDeeply(text))
        return std::nullopt;

    rapidjson::MemoryStream bytes(text.data(), text.size());
    rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> input(bytes);
    rapidjson::Reader reader;
    ExactDocument document;
    auto parse = [&](JsonDocument&)
    { return !reader.Parse<rapidjson::kParseNumbersAsStringsFlag>(input, document).IsError(); };
    document.Populate(parse);
    if (reader.HasParseError())
        return std::nullopt;
    return JsonDocument(std::move(document));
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
    const JsonValue* const value = member == object.MemberEnd() ? nullptr : &member->value;
    JsonMistakes::Note(object, value);
    return value;
}

} // namespace brigade
