#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// A value that is not what the reader takes it for is a fault in the data, not in the program.
#define RAPIDJSON_ASSERT(condition)                                                                                    \
    do                                                                                                                 \
    {                                                                                                                  \
        if (!(condition))                                                                                              \
            throw std::runtime_error("JSON: expected " #condition);                                                    \
    } while (false)
#define RAPIDJSON_HAS_STDSTRING 1

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace brigade
{

using JsonValue = rapidjson::Value;
using JsonDocument = rapidjson::Document;
using JsonWriter = rapidjson::Writer<rapidjson::StringBuffer>;

/// The few things that the JSON library leaves to its users.
class Json
{
public:
    /// Parses a text; nothing when it is not JSON, or is nested more than 512 levels deep.
    static std::optional<JsonDocument> Parse(std::string_view text);

    /// The value as compact text.
    static std::string Write(const JsonValue& value);

    /// A text as a value, copied into the document that the allocator belongs to.
    static JsonValue Text(std::string_view text, JsonDocument::AllocatorType& allocator)
    {
        return JsonValue(text.data(), static_cast<rapidjson::SizeType>(text.size()), allocator);
    }

    /// The member of an object; null when it is missing or `object` is no object.
    static const JsonValue* Find(const JsonValue& object, std::string_view key);

    /// The member of an object as a bool, int, int64_t, float, double or std::string; the fallback when it is missing
    /// or of another kind.
    template <typename T>
    static T Get(const JsonValue& object, std::string_view key, T fallback)
    {
        const JsonValue* value = Find(object, key);
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, double>)
            return value && value->IsNumber() ? static_cast<T>(value->GetDouble()) : fallback;
        else
            return value && value->Is<T>() ? value->Get<T>() : fallback;
    }
};

} // namespace brigade
