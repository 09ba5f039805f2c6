/*
 * Cuts and converts a text without copying it: the results are views of the same characters, so
 * the string behind the first one must outlive them all. Splitting is the base of both the
 * filtered list and the access by index, and number reading starts from the trimmed text. A failed
 * check throws, so callers can chain calls without testing results.
 */
#include "battle/tables/CellText.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace brigade
{

std::vector<CellText> CellText::Split(char separator) const
{
    std::vector<CellText> pieces;
    if (mText.empty())
        return pieces;

    size_t begin = 0;
    // Adds what stands before each separator; the rest follows after the loop, so "1;;2;" gives
    // "1", "", "2" and "".
    for (size_t end; (end = mText.find(separator, begin)) != std::string_view::npos; begin = end + 1)
        pieces.emplace_back(mText.substr(begin, end - begin));
    pieces.emplace_back(mText.substr(begin));
    return pieces;
}

std::vector<CellText> CellText::SplitNonEmpty(char separator) const
{
    std::vector<CellText> pieces = Split(separator);
    std::erase_if(pieces, [](CellText piece) { return piece.mText.empty(); });
    return pieces;
}

CellText CellText::Field(char separator, size_t index) const
{
    const std::vector<CellText> pieces = Split(separator);
    // An empty text has no pieces, so even index 0 fails.
    if (index >= pieces.size())
        Fail();
    return pieces[index];
}

CellText CellText::Inside() const
{
    if (mText.size() < 2)
        Fail();
    return CellText(mText.substr(1, mText.size() - 2));
}

CellText CellText::Trimmed() const
{
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t first = mText.find_first_not_of(blanks);
    if (first == std::string_view::npos)
        return CellText({});
    return CellText(mText.substr(first, mText.find_last_not_of(blanks) - first + 1));
}

int CellText::Int() const
{
    std::string_view digits = Trimmed().mText;
    // from_chars accepts a minus sign but not a plus.
    if (digits.starts_with('+'))
        digits.remove_prefix(1);

    int value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // Stopping early, as in "12a", is refused just like an overflow or a lack of digits.
    if (error != std::errc() || end != digits.data() + digits.size())
        Fail();
    return value;
}

void CellText::Fail() const
{
    throw std::invalid_argument("cannot read \"" + std::string(mText) + "\"");
}

} // namespace brigade
