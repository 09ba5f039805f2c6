/*
 * Reads single JSON values into the plain fields of records: numbers, flags, texts and
 * enumerations. The templates of the header take records, lists and optionals apart and come here
 * for what is left. Numbers and flags fall back to 0 or false, while an object in place of a text
 * throws.
 */
#include "sdk/records/XQKVObject.h"

#include "core/TrimSpace.h"

#include <cctype>
#include <cmath>
#include <limits>

namespace brigade
{

namespace
{

/// Fractions are rounded, halves to even; what is no number or does not fit is 0.
template <class Integer>
Integer IntegerOf(const SdkValue& value)
{
    int64_t number = value.ToInt64().value_or(0);
    if (const bool* flag = value.As<bool>())
        number = *flag;
    else if (const double* real = value.As<double>(); real && std::abs(*real) < 0x1p63)
        number = std::llrint(*real);
    // A number outside the target's range becomes 0 instead of wrapping: 3000000000 reads as 0
    // into an int.
    return std::in_range<Integer>(number) ? static_cast<Integer>(number) : 0;
}

} // namespace

bool XQKVObject::IsKeyOf(std::string_view given, std::string_view key)
{
    if (given.empty())
        throw std::invalid_argument("an empty key");
    // Lowers only the first letter of the given key, so table keys must start in lower case:
    // "ProductId" finds "productId", "PRODUCTID" does not.
    return std::tolower(static_cast<unsigned char>(given[0])) == key[0] && given.substr(1) == key.substr(1);
}

std::optional<int> XQKVObject::ReadEnum(const SdkValue& value, const EnumMembers& members)
{
    // An integer is taken without a look at the members, so unknown numbers survive the
    // conversion.
    if (const auto number = value.ToInt())
        return number;
    const std::string text = value.ToText();
    for (const auto& [name, number] : members)
        if (name == TrimSpace(text))
            return number;
    return std::nullopt;
}

void XQKVObject::ReadPlain(const SdkValue& value, bool& target)
{
    // A text that ToBool cannot read is false and is not tried as a number.
    target = value.ToBool().value_or(!value.As<std::string>() && value.ToDouble().value_or(0) != 0);
}

void XQKVObject::ReadPlain(const SdkValue& value, int& target)
{
    target = IntegerOf<int>(value);
}

void XQKVObject::ReadPlain(const SdkValue& value, int64_t& target)
{
    target = IntegerOf<int64_t>(value);
}

void XQKVObject::ReadPlain(const SdkValue& value, float& target)
{
    const double number = value.As<bool>() ? *value.As<bool>() : value.ToDouble().value_or(0);
    // Casting a double beyond float's range is undefined, so 1e39 becomes 0, as do NaN and the
    // infinities.
    target = std::abs(number) <= std::numeric_limits<float>::max() ? static_cast<float>(number) : 0;
}

void XQKVObject::ReadPlain(const SdkValue& value, std::string& target)
{
    if (value.As<SdkMap>())
        throw std::invalid_argument("an object where a text belongs");
    target = value.ToText();
}

} // namespace brigade
