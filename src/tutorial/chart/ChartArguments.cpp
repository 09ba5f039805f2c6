/*
 * Turns the comma-separated text of a chart node into argument strings, and converts one of them
 * only when a getter asks for it. The number getters share one parser that must use up the whole
 * text, so "12a" gives nothing instead of 12. A missing argument is noticed by the text lookup and
 * a malformed one is refused later; both messages count from 1, although the indexes count from 0.
 */
#include "tutorial/chart/ChartArguments.h"

#include "battle/tables/CellText.h"
#include "tutorial/chart/ChartError.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <fmt/core.h>

namespace brigade
{

namespace
{

template <class Number>
std::optional<Number> ParseNumber(std::string_view text)
{
    text = TrimSpace(text);
    // std::from_chars takes a minus but no plus, so one plus is dropped here. "+-5" keeps its plus
    // and fails, where it would otherwise be read as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);

    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // A number too large for its type sets the error, so it gives nothing rather than a clipped
    // value.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

} // namespace

ChartArguments ChartArguments::Split(std::string_view text)
{
    std::vector<std::string> texts;
    for (const CellText argument : CellText(text).Split(','))
        texts.emplace_back(argument.Text());
    return ChartArguments(std::move(texts));
}

std::optional<int> ChartArguments::ParseInt(std::string_view text)
{
    return ParseNumber<int>(text);
}

const std::string& ChartArguments::Text(int index) const
{
    if (!Has(index))
        throw ChartError(fmt::format("argument {0} is missing", int64_t{index} + 1));
    return mTexts[index];
}

std::optional<uint64_t> ChartArguments::TryUnsigned(int index) const
{
    return ParseNumber<uint64_t>(Text(index));
}

std::vector<int> ChartArguments::Ints(int first) const
{
    std::vector<int> values;
    for (int index = first; index < Count(); ++index)
        values.push_back(Int(index));
    return values;
}

std::optional<bool> ChartArguments::TryBool(int index) const
{
    const auto is = [text = Trimmed(index)](std::string_view word)
    { return std::ranges::equal(text, word, {}, [](unsigned char letter) { return std::tolower(letter); }); };
    return is("true") || is("false") ? std::optional(is("true")) : std::nullopt;
}

float ChartArguments::Float(int index) const
{
    const std::optional<float> value = ParseNumber<float>(Text(index));
    // std::from_chars also reads "inf" and "nan", which must not pass as numbers.
    if (!value || !std::isfinite(*value))
        Refuse(index, "a number");
    return *value;
}

ChartArguments ChartArguments::SubArray(int start, int length) const
{
    // Comparing the length with what remains avoids a sum that could overflow. Of 5 arguments,
    // start 3 allows a length up to 2, and start 5 gives an empty list.
    if (start < 0 || start > Count() || length > Count() - start)
        throw ChartError(fmt::format("there are only {0} arguments", Count()));
    const auto first = mTexts.begin() + start;
    return ChartArguments(std::vector(first, length < 0 ? mTexts.end() : first + length));
}

void ChartArguments::Refuse(int index, std::string_view form) const
{
    throw ChartError(fmt::format("argument {0} is \"{1}\", not {2}", index + 1, Text(index), form));
}

} // namespace brigade
