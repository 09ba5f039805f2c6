/*
 * Translates property operations from text into typed values and decimal texts into script
 * expressions, and spells property names. An operation is cut at the colon, then its key at the
 * underscore; the property is resolved by number or name before the accumulator's name and the
 * value are combined. No state is kept between calls, and a missing separator or an unknown
 * property name ends in an exception.
 */
#include "battle/properties/PropUtils.h"

#include <algorithm>
#include <charconv>
#include <fmt/core.h>
#include <stdexcept>
#include <utility>

#include "keywords.pb.h"

namespace brigade
{

namespace
{

// The number must fill the whole text: "12" gives 12, while "12a", an empty text or a value beyond
// the range of int gives nothing.
std::optional<int> WholeNumber(std::string_view text)
{
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

[[noreturn]] void RejectPropertyText(std::string_view text)
{
    throw std::invalid_argument(fmt::format("Malformed property text: {}", text));
}

/// The first two pieces of a text that is cut at each separator.
std::pair<std::string_view, std::string_view> FirstTwoPieces(std::string_view text, char separator)
{
    const size_t cut = text.find(separator);
    if (cut == std::string_view::npos)
        RejectPropertyText(text);
    // Without a second separator the find returns npos and the whole rest is kept; with one, later
    // pieces are dropped, so "a:b:c" gives "a" and "b".
    const std::string_view rest = text.substr(cut + 1);
    return {text.substr(0, cut), rest.substr(0, rest.find(separator))};
}

CPropType PropertyNamed(std::string_view name)
{
    // A number is taken as the id directly, which matches NameOf writing ids without a name as
    // numbers.
    if (const std::optional<int> number = WholeNumber(name))
        return static_cast<CPropType>(*number);
    for (int number = RES::CPropType_MIN; number <= RES::CPropType_MAX; ++number)
    {
        // The enum range may have gaps, which are skipped. The spelling must match NameOf exactly,
        // including case.
        if (RES::CPropType_IsValid(number) && PropUtils::NameOf(static_cast<CPropType>(number)) == name)
            return static_cast<CPropType>(number);
    }
    RejectPropertyText(name);
}

} // namespace

std::optional<COMPropOpValue> PropUtils::StringToPropOpValue(std::string_view text)
{
    if (text.empty())
        return std::nullopt;
    const auto [key, number] = FirstTwoPieces(text, ':');
    const auto [name, accumulator] = FirstTwoPieces(key, '_');
    return GenerateComPropOpValue(PropertyNamed(name), accumulator, FP::StringToFix(number));
}

COMPropOpValue PropUtils::GenerateComPropOpValue(CPropType type, std::string_view accumulator, FP value)
{
    static constexpr std::string_view Names[] = {"B", "BP", "BD", "P", "D"}; // by PropOPType
    const auto* const found = std::ranges::find(Names, accumulator);
    // The position in the list becomes the enum value, so both must keep the same order. The
    // fallback adds zero to B, which leaves the property as it was.
    if (found == std::end(Names))
        return {type, PropOPType::B, 0};
    return {type, static_cast<PropOPType>(found - Names), value};
}

std::string PropUtils::FloatStrToFixStr(std::string_view text)
{
    if (text.empty() || (text[0] != '-' && (text[0] < '0' || text[0] > '9')))
        return std::string(text);
    if (text.find('.') == std::string_view::npos)
        return fmt::format("FP.FromInt({})", text);

    const auto [integerText, fractionText] = FirstTwoPieces(text, '.');
    const std::optional<int> integer = WholeNumber(integerText);
    const std::optional<int> fraction = WholeNumber(fractionText);
    if (!integer || !fraction)
        RejectPropertyText(text);

    // The integer part carries the sign on its own, so the fraction needs it too: "-1.25" gives
    // FP.Mix(-1,-25,100). For "-0.5" the integer is 0 and only the numerator can hold the sign:
    // FP.Ratio(-5,10).
    const int numerator = text[0] == '-' ? -*fraction : *fraction;
    // One zero per fraction digit keeps leading zeros meaningful: "1.05" has the fraction 5 over
    // 100.
    const std::string denominator = std::string(1, '1').append(fractionText.size(), '0');
    if (*integer == 0)
        return fmt::format("FP.Ratio({},{})", numerator, denominator);
    return fmt::format("FP.Mix({},{},{})", *integer, numerator, denominator);
}

std::string PropUtils::NameOf(CPropType type)
{
    const int number = static_cast<int>(type);
    if (!RES::CPropType_IsValid(number))
        return std::to_string(number);

    // The schema spells PlayerMoveSpeed as CPROP_TYPE_PLAYER_MOVE_SPEED.
    constexpr std::string_view Prefix = "CPROP_TYPE_";
    std::string name;
    bool wordStart = true;
    for (const char letter : std::string_view(RES::CPropType_Name(number)).substr(Prefix.size()))
    {
        // The first letter of each word stays upper case and the others are lowered; characters
        // below 'A', such as digits, are kept.
        if (letter != '_')
            name += wordStart || letter < 'A' ? letter : static_cast<char>(letter - 'A' + 'a');
        wordStart = letter == '_';
    }
    return name;
}

} // namespace brigade
