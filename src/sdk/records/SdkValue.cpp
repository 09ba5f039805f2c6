#include "sdk/records/SdkValue.h"

#include "core/TrimSpace.h"
#include "platform/io/Json.h"

#include <fmt/core.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace brigade
{

namespace
{

/// Keys are searched linearly, so a huge object would stall the frame.
constexpr size_t MaxMembers = 2048;

SdkValue ValueOf(const JsonValue& json)
{
    if (json.IsBool())
        return json.GetBool();
    // Integers are tried before IsNumber, which holds for them too: as doubles they would lose
    // exactness above 2^53. The unsigned case is left with values over INT64_MAX.
    if (json.IsInt64())
        return json.GetInt64();
    if (json.IsUint64())
        return json.GetUint64();
    if (json.IsNumber())
        return json.GetDouble();
    // The explicit length keeps texts that contain a NUL character whole.
    if (json.IsString())
        return std::string(json.GetString(), json.GetStringLength());
    if (json.IsArray())
    {
        SdkList list;
        for (const JsonValue& element : json.GetArray())
            list.push_back(ValueOf(element));
        return list;
    }
    if (!json.IsObject())
        return {};

    // Counted for each object at any depth: 2048 members pass, 2049 throw. The exception unwinds
    // to Parse, so the whole document becomes null, not just this object.
    if (json.MemberCount() > MaxMembers)
        throw std::length_error("too many members");
    SdkMap map;
    // When a key is repeated, the last value wins.
    for (const auto& member : json.GetObject())
        map[{member.name.GetString(), member.name.GetStringLength()}] = ValueOf(member.value);
    return map;
}

template <class Number>
std::optional<Number> ParseNumber(std::string_view text)
{
    text = TrimSpace(text);
    // from_chars accepts a minus but no plus, so "+5" is stripped to "5". "+-5" keeps its plus and
    // is therefore refused instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must use up the whole text: "12px" gives nothing, as does "4.5" for an integer or
    // a value out of range.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

} // namespace

SdkValue SdkValue::Parse(std::string_view json)
{
    try
    {
        const auto document = Json::Parse(json);
        return document ? ValueOf(*document) : SdkValue();
    }
    catch (const std::length_error&)
    {
        return {};
    }
}

std::optional<SdkMap> SdkValue::ParseMap(std::string_view json)
{
    // Invalid JSON and valid JSON of another kind, such as "[1]", both end up as nothing here.
    SdkValue value = Parse(json);
    SdkMap* const map = std::get_if<SdkMap>(&value.mValue);
    return map ? std::optional(std::move(*map)) : std::nullopt;
}

template <class Writer>
void SdkValue::Write(Writer& writer) const
{
    if (const auto* text = As<std::string>())
        writer.String(*text);
    else if (const auto* flag = As<bool>())
        writer.Bool(*flag);
    else if (const auto* list = As<SdkList>())
    {
        writer.StartArray();
        for (const SdkValue& element : *list)
            element.Write(writer);
        writer.EndArray();
    }
    else if (const auto* bytes = As<std::vector<uint8_t>>())
    {
        // Bytes 1 and 255 are written as [1,255]. Parsed again, they come back as an SdkList of
        // integers.
        writer.StartArray();
        for (const uint8_t byte : *bytes)
            writer.Uint(byte);
        writer.EndArray();
    }
    else if (const auto* map = As<SdkMap>())
    {
        writer.StartObject();
        for (const auto& [key, value] : *map)
        {
            writer.String(key);
            value.Write(writer);
        }
        writer.EndObject();
    }
    else if (IsNull() || (As<float>() && !std::isfinite(*As<float>())) ||
             (As<double>() && !std::isfinite(*As<double>())))
        writer.Null();
    else
    {
        // The shortest digits of the number's own type: the writer would widen 4.99f to 4.989999771118164.
        const std::string digits = ToText();
        // Infinities and NaN must have been handled above, as their text is no JSON number and
        // RawValue writes what it is given.
        writer.RawValue(digits.data(), digits.size(), rapidjson::kNumberType);
    }
}

std::string SdkValue::ToJson() const
{
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    Write(writer);
    return {buffer.GetString(), buffer.GetSize()};
}

std::string SdkValue::ToText() const
{
    return std::visit(
        [this]<class T>(const T& value) -> std::string
        {
            if constexpr (std::is_same_v<T, std::monostate>)
                return {};
            else if constexpr (std::is_same_v<T, bool>)
                return value ? "True" : "False";
            else if constexpr (std::is_same_v<T, SdkList> || std::is_same_v<T, SdkMap> ||
                               std::is_same_v<T, std::vector<uint8_t>>)
                return ToJson();
            else
                return fmt::format("{}", value);
        },
        mValue);
}

std::optional<int> SdkValue::ToInt() const
{
    // The fraction is not cut off: 4.5 gives nothing rather than 4, and so does a bool, whose text
    // is "True" or "False".
    return ParseNumber<int>(ToText());
}

std::optional<int64_t> SdkValue::ToInt64() const
{
    return ParseNumber<int64_t>(ToText());
}

std::optional<double> SdkValue::ToDouble() const
{
    return ParseNumber<double>(ToText());
}

std::optional<bool> SdkValue::ToBool() const
{
    // Lower-casing lets a bool's own "True" match. The number 1 gives nothing. The lambda takes
    // unsigned char because tolower is undefined for negative values other than EOF.
    std::string word(TrimSpace(ToText()));
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
}

SdkMap MakeSdkMap(std::initializer_list<SdkMap::Entry> entries)
{
    SdkMap map;
    // A repeated key keeps the value of its last entry.
    for (const auto& [key, value] : entries)
        map[key] = value;
    return map;
}

} // namespace brigade
