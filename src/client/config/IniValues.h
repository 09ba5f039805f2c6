#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Reads the texts of configuration values, whatever the device's locale. A text that is no such value gives nothing.
class IniValues
{
public:
    /// Decimal digits with an optional leading sign, between white space.
    static std::optional<int32_t> PlainInt(std::string_view text);

    /// These also take a trailing sign, parentheses for a negative number, thousands separators, a decimal point, an
    /// exponent and the currency sign. An integer's fraction must be zero.
    static std::optional<int64_t> Int64(std::string_view text);
    static std::optional<uint64_t> UInt64(std::string_view text);
    static std::optional<double> Double(std::string_view text);

    /// "MM/dd/yyyy" or "yyyy-MM-dd", "HH:mm[:ss]", or both; then optionally "Z" or an offset. Gives local time.
    static std::optional<std::chrono::local_seconds> DateTime(std::string_view text);

    /// Pairs of hexadecimal digits; an odd last one is ignored.
    static std::optional<std::vector<uint8_t>> Bytes(std::string_view text);

    /// The entries between vertical bars; an empty text is one empty entry.
    static std::vector<std::string> List(std::string_view text);

    /// A file's content as UTF-8: a byte-order mark tells its encoding, and is dropped.
    static std::string DecodeFile(std::string_view bytes);
};

} // namespace brigade
