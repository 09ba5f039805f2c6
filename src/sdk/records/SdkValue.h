#pragma once

#include "core/OrderedMap.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace brigade
{

class SdkValue;

using SdkList = std::vector<SdkValue>;
using SdkMap = OrderedMap<std::string, SdkValue>;

/// A text that may be absent, which is not the same as empty.
using SdkText = std::optional<std::string>;

/// A JSON value that owns its content. Objects keep the order of their keys, and 64-bit integers stay exact. Bytes are
/// an array of numbers that takes no more memory than they do.
class SdkValue
{
public:
    /// Null.
    SdkValue() = default;

    SdkValue(bool value) : mValue(value) {}
    SdkValue(float value) : mValue(value) {}
    SdkValue(double value) : mValue(value) {}
    SdkValue(const char* text) : mValue(std::string(text)) {}
    SdkValue(std::string_view text) : mValue(std::string(text)) {}
    SdkValue(std::string text) : mValue(std::move(text)) {}
    SdkValue(std::vector<uint8_t> bytes) : mValue(std::move(bytes)) {}
    SdkValue(SdkList list) : mValue(std::move(list)) {}
    SdkValue(SdkMap map) : mValue(std::move(map)) {}

    template <std::integral T>
    SdkValue(T value) : mValue(static_cast<int64_t>(value))
    {
        if (std::cmp_greater(value, INT64_MAX))
            mValue = static_cast<uint64_t>(value);
    }

    /// An absent text is null.
    SdkValue(const SdkText& text)
    {
        if (text)
            mValue = *text;
    }

    /// Reads JSON; null when the text is none.
    static SdkValue Parse(std::string_view json);

    /// Reads a JSON object; nothing for any other text.
    static std::optional<SdkMap> ParseMap(std::string_view json);

    /// The content when it is a T: bool, int64_t, uint64_t (only above the range of int64_t), float, double,
    /// std::string, SdkList, SdkMap or std::vector<uint8_t>. Otherwise null.
    template <class T>
    const T* As() const
    {
        return std::get_if<T>(&mValue);
    }

    bool IsNull() const { return mValue.index() == 0; }

    /// Compact JSON. An infinity or a NaN is written as null.
    std::string ToJson() const;

    /// The text form: a text as it is, a number in decimal, "True" or "False", empty for null, else the JSON.
    std::string ToText() const;

    /// The text form read as a decimal integer; nothing when it is none or does not fit.
    std::optional<int> ToInt() const;
    std::optional<int64_t> ToInt64() const;

    /// The text form read as a decimal number.
    std::optional<double> ToDouble() const;

    /// The text form read as "true" or "false", in any letter case.
    std::optional<bool> ToBool() const;

private:
    template <class Writer>
    void Write(Writer& writer) const;

    std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, SdkList, SdkMap,
                 std::vector<uint8_t>>
        mValue;
};

/// A map of these entries, in this order.
SdkMap MakeSdkMap(std::initializer_list<SdkMap::Entry> entries);

} // namespace brigade
