/*
 * Parses configuration texts by consuming them from the front. A ValueScanner holds the unread
 * rest; each step removes what it recognises, and text left over at the end makes a number or time
 * invalid. ScanDecimal reduces a number to its sign, digits and power of ten, from which Int64,
 * UInt64 and Double build a plain text for std::from_chars. DateTime runs the date, the time and
 * the offset over one scanner. DecodeFile stands apart and converts whole file contents.
 */
#include "client/config/IniValues.h"

#include "core/TrimSpace.h"

#include <charconv>
#include <ctime>
#include <tuple>

namespace brigade
{

namespace
{

/// Consumes a text from its front.
struct ValueScanner
{
    // A view, so the scanned text must outlive the scanner.
    std::string_view rest;

    // A token that is not there leaves the text as it is, so callers can chain alternatives with
    // ||.
    bool Take(std::string_view token)
    {
        const bool isThere = rest.starts_with(token);
        rest.remove_prefix(isThere ? token.size() : 0);
        return isThere;
    }

    /// The same behind white space.
    bool TakeWord(std::string_view token)
    {
        // The white space goes even when the token is missing. ScanDecimal needs that, since Take
        // and TakeDigits skip none themselves.
        rest = TrimSpace(rest);
        return Take(token);
    }

    std::string_view TakeDigits()
    {
        // When only digits are left, the search gives npos and substr takes the whole rest.
        const std::string_view digits = rest.substr(0, rest.find_first_not_of("0123456789"));
        rest.remove_prefix(digits.size());
        return digits;
    }

    /// A number of one to four digits behind white space; -1 when there is none.
    int TakeField()
    {
        rest = TrimSpace(rest);
        const std::string_view digits = TakeDigits();
        // The limit keeps std::stoi in range. A longer run such as "12345" is consumed too, but
        // gives -1.
        return digits.empty() || digits.size() > 4 ? -1 : std::stoi(std::string(digits));
    }
};

// std::from_chars stops at the first character it cannot use, so the end is compared as well:
// "12a" gives nothing. So do an empty text and a number that is out of range.
template <class Number, class... Base>
std::optional<Number> WholeTextAs(std::string_view text, Base... base)
{
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// The number `digits` times ten to the `exponent`.
struct DecimalNumber
{
    bool isNegative = false;
    // The digits from both sides of the point: "12.50" is "1250" with the exponent -2.
    std::string digits;
    int64_t exponent = 0;
};

// The steps follow the order in which the parts may stand. "(1,234.50)" ends as negative, with the
// digits "123450" and the exponent -2.
std::optional<DecimalNumber> ScanDecimal(std::string_view text)
{
    constexpr std::string_view Currency = "¤";
    ValueScanner in{text};
    DecimalNumber number;
    // Sets the sign as a side effect; a plus, or no sign, leaves the number positive.
    const auto takeSign = [&] { return (number.isNegative = in.TakeWord("-")) || in.TakeWord("+"); };

    bool hasCurrency = in.TakeWord(Currency);
    const bool inParentheses = in.TakeWord("(");
    const bool hasSign = inParentheses || takeSign();
    hasCurrency = hasCurrency || in.Take(Currency);

    number.digits = in.TakeDigits();
    // The length of a group does not matter, so "1,23" reads as 123. A comma needs a digit before
    // it.
    while (!number.digits.empty() && in.Take(","))
        number.digits += in.TakeDigits();
    if (in.Take("."))
    {
        const std::string_view fraction = in.TakeDigits();
        number.digits += fraction;
        number.exponent = -std::ssize(fraction);
    }
    // The written power is added to the one from the fraction: "1.5e3" has the digits "15" and -1
    // + 3 = 2, thus 1500. An "e" without digits makes the text invalid.
    if (in.Take("e") || in.Take("E"))
    {
        const bool isSmall = !in.Take("+") && in.Take("-");
        const std::optional<int> power = WholeTextAs<int>(in.TakeDigits());
        if (!power)
            return std::nullopt;
        number.exponent += isSmall ? -*power : *power;
    }

    hasCurrency = hasCurrency || in.TakeWord(Currency);
    // A trailing sign counts only without a leading one: "5-" is -5, but "-5-" leaves a rest and
    // fails.
    if (!hasSign)
        takeSign();
    if (inParentheses && !(number.isNegative = in.TakeWord(")")))
        return std::nullopt;
    if (!hasCurrency)
        in.TakeWord(Currency);
    return number.digits.empty() || !TrimSpace(in.rest).empty() ? std::nullopt : std::optional(number);
}

template <class Integer>
std::optional<Integer> ScanInteger(std::string_view text)
{
    constexpr int MaxDigits = 20;
    std::optional<DecimalNumber> number = ScanDecimal(text);
    if (!number)
        return std::nullopt;
    // Zero is settled first, because the loop below would strip all its digits. It also makes "-0"
    // valid for an unsigned type.
    if (number->digits.find_first_not_of('0') == std::string::npos)
        return 0;
    // Moving zeros into the exponent shows whether the value is whole: "12.50" becomes "125" with
    // -1 and is refused, "12.00" becomes "12" with 0.
    for (; number->digits.ends_with('0'); ++number->exponent)
        number->digits.pop_back();
    // The largest 64-bit number has 20 digits, so a higher power cannot fit. The limit also bounds
    // the string of zeros built below.
    if (number->exponent < 0 || number->exponent > MaxDigits)
        return std::nullopt;
    // For an unsigned type std::from_chars takes no minus, so negative numbers give nothing.
    return WholeTextAs<Integer>((number->isNegative ? "-" : "") + number->digits + std::string(number->exponent, '0'));
}

/// A date at the scanner; the first day of the year 1 when none stands there.
std::optional<std::chrono::local_days> ScanDate(ValueScanner& in)
{
    using namespace std::chrono;
    // Works on a copy until a separator proves that a date stands here. With "12:30" the 12 is
    // thus still unread when the time is scanned.
    ValueScanner ahead = in;
    const auto takeSeparator = [&] { return ahead.TakeWord("/") || ahead.TakeWord("-"); };
    const int first = ahead.TakeField();
    if (!takeSeparator())
        return local_days(year(1) / 1 / 1);
    const int second = ahead.TakeField();
    const int third = takeSeparator() ? ahead.TakeField() : -1;
    in = ahead;

    // A first field above 12 cannot be a month, so it is the year: "2024-03-05" and "03/05/2024"
    // are the same day. A missing field is -1 and fails the check below.
    const auto [y, m, d] = first > 12 ? std::tuple(first, second, third) : std::tuple(third, first, second);
    // The ranges come first because the chrono types hold only small numbers; ok() then refuses
    // days such as 30 February.
    if (y < 1 || m < 1 || m > 12 || d < 1 || d > 31 || !(year(y) / m / d).ok())
        return std::nullopt;
    return local_days(year(y) / m / d);
}

// Also reads the offset from UTC, so "02:00" gives 7200 seconds. Minutes are required, seconds are
// not.
std::optional<std::chrono::seconds> ScanTimeOfDay(ValueScanner& in)
{
    const int hour = in.TakeField();
    const int minute = in.TakeWord(":") ? in.TakeField() : -1;
    const int second = in.TakeWord(":") ? in.TakeField() : 0;
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        return std::nullopt;
    return std::chrono::seconds(hour * 3600 + minute * 60 + second);
}

// The zone's offset is taken at that very moment, so daylight saving time counts as it applies on
// that date.
std::chrono::local_seconds LocalTimeOf(std::chrono::seconds sinceEpochInUtc)
{
    const std::time_t time = sinceEpochInUtc.count();
    std::tm local{};
    localtime_r(&time, &local);
    return std::chrono::local_seconds(sinceEpochInUtc + std::chrono::seconds(local.tm_gmtoff));
}

void AppendCodePoint(std::string& text, char32_t point)
{
    // Half of a surrogate pair or a value beyond Unicode becomes the replacement character.
    if (point > 0x10FFFF || (point >= 0xD800 && point <= 0xDFFF))
        point = 0xFFFD;
    constexpr unsigned char Leads[] = {0x00, 0xC0, 0xE0, 0xF0};
    // Counts the bytes after the lead. U+20AC has two: the lead is 0xE0 | 2 = 0xE2, then six bits
    // each give 0x82 and 0xAC.
    int following = (point >= 0x80) + (point >= 0x800) + (point >= 0x10000);
    text += static_cast<char>(Leads[following] | point >> 6 * following);
    while (following-- > 0)
        text += static_cast<char>(0x80 | (point >> 6 * following & 0x3F));
}

/// UTF-16 or UTF-32, by the width of a code unit in bytes.
std::string DecodeWideText(std::string_view bytes, size_t width, bool isBigEndian)
{
    const auto unitAt = [&](size_t at)
    {
        // Stays 0 when the unit would reach past the end, so looking ahead from the last unit
        // finds no second surrogate.
        char32_t unit = 0;
        for (size_t i = 0; i < width && at + width <= bytes.size(); ++i)
            unit = unit << 8 | static_cast<unsigned char>(bytes[at + (isBigEndian ? i : width - 1 - i)]);
        return unit;
    };
    std::string text;
    // Starts behind the mark, which is exactly one unit long. An incomplete unit at the end is
    // dropped.
    for (size_t at = width; at + width <= bytes.size(); at += width)
    {
        char32_t point = unitAt(at);
        // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. The assignment to `at` steps
        // over the second half.
        if (width == 2 && (point & 0xFC00) == 0xD800 && (unitAt(at + 2) & 0xFC00) == 0xDC00)
            point = 0x10000 + ((point & 0x3FF) << 10) + (unitAt(at += 2) & 0x3FF);
        AppendCodePoint(text, point);
    }
    return text;
}

} // namespace

std::optional<int32_t> IniValues::PlainInt(std::string_view text)
{
    text = TrimSpace(text);
    // std::from_chars knows no plus. "+-5" keeps its plus and therefore fails.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    return WholeTextAs<int32_t>(text);
}

std::optional<int64_t> IniValues::Int64(std::string_view text)
{
    return ScanInteger<int64_t>(text);
}

std::optional<uint64_t> IniValues::UInt64(std::string_view text)
{
    return ScanInteger<uint64_t>(text);
}

std::optional<double> IniValues::Double(std::string_view text)
{
    const std::optional<DecimalNumber> number = ScanDecimal(text);
    if (!number)
        return std::nullopt;
    // "12.50" is passed on as "1250e-2", so the value is rounded to a double just once.
    return WholeTextAs<double>((number->isNegative ? "-" : "") + number->digits + "e" +
                               std::to_string(number->exponent));
}

std::optional<std::chrono::local_seconds> IniValues::DateTime(std::string_view text)
{
    ValueScanner in{TrimSpace(text)};
    // An empty text is refused here, since ScanDate would take it for a time without a date.
    const auto date = in.rest.empty() ? std::nullopt : ScanDate(in);
    if (!date || in.rest.empty())
        return date;

    in.TakeWord("T");
    const auto time = ScanTimeOfDay(in);
    if (!time)
        return std::nullopt;
    if (TrimSpace(in.rest).empty())
        return *date + *time;

    std::optional<std::chrono::seconds> offset;
    const bool isWest = in.TakeWord("-");
    if (isWest || in.TakeWord("+"))
        offset = ScanTimeOfDay(in);
    else if (in.TakeWord("Z"))
        offset.emplace(0);
    if (!offset || !in.rest.empty())
        return std::nullopt;
    // An eastern offset is subtracted to reach UTC: 12:00+02:00 is 10:00 UTC, which then becomes
    // local time. A text without an offset returned earlier, unchanged.
    return LocalTimeOf((*date + *time).time_since_epoch() + (isWest ? *offset : -*offset));
}

std::optional<std::vector<uint8_t>> IniValues::Bytes(std::string_view text)
{
    std::vector<uint8_t> bytes;
    for (; text.size() >= 2; text.remove_prefix(2))
    {
        // One bad pair voids the whole text.
        const std::optional<uint8_t> byte = WholeTextAs<uint8_t>(text.substr(0, 2), 16);
        if (!byte)
            return std::nullopt;
        bytes.push_back(*byte);
    }
    return bytes;
}

std::vector<std::string> IniValues::List(std::string_view text)
{
    // Begins with one entry, so "a||b" gives "a", an empty entry and "b".
    std::vector<std::string> entries(1);
    for (const char character : text)
        if (character == '|')
            entries.emplace_back();
        else
            entries.back() += character;
    return entries;
}

// A mark's length is also the width of a code unit, and one that ends in FF means big-endian.
std::string IniValues::DecodeFile(std::string_view bytes)
{
    using namespace std::string_view_literals;
    // The mark of little-endian UTF-32 begins with that of UTF-16, so it is tried first.
    for (const std::string_view mark : {"\xFF\xFE\0\0"sv, "\0\0\xFE\xFF"sv, "\xFF\xFE"sv, "\xFE\xFF"sv})
        if (bytes.starts_with(mark))
            return DecodeWideText(bytes, mark.size(), mark.ends_with('\xFF'));
    return std::string(bytes.substr(bytes.starts_with("\xEF\xBB\xBF") ? 3 : 0));
}

} // namespace brigade
