#pragma once

#include "core/TrimSpace.h"
#include "fixedpoint/FP.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The argument texts of a chart node, counted from 0. A getter throws a ChartError when its argument is missing or not
/// in its form; a Try getter only when it is missing. Blanks around numbers, booleans and names do not count.
class ChartArguments
{
public:
    ChartArguments() = default;
    explicit ChartArguments(std::vector<std::string> texts) : mTexts(std::move(texts)) {}

    /// Splits at each comma, and neither trims nor drops a text; none for an empty text.
    static ChartArguments Split(std::string_view text);

    /// The decimal integer that a text is.
    static std::optional<int> ParseInt(std::string_view text);

    int Count() const { return static_cast<int>(mTexts.size()); }
    bool Has(int index) const { return index >= 0 && index < Count(); }
    const std::vector<std::string>& Texts() const { return mTexts; }

    /// As it is written.
    const std::string& Text(int index) const;
    /// The same, but empty when it is missing.
    std::string_view OptionalText(int index) const { return Has(index) ? std::string_view(mTexts[index]) : ""; }
    std::string_view Trimmed(int index) const { return TrimSpace(Text(index)); }

    int Int(int index) const { return Require(index, TryInt(index), "an integer"); }
    std::optional<int> TryInt(int index) const { return ParseInt(Text(index)); }
    std::optional<uint64_t> TryUnsigned(int index) const;
    /// All from one on.
    std::vector<int> Ints(int first) const;

    /// "true" or "false", in any letter case.
    bool Bool(int index) const { return Require(index, TryBool(index), "true or false"); }
    std::optional<bool> TryBool(int index) const;

    /// A finite decimal number.
    float Float(int index) const;

    /// An integer of tenths, in whole units.
    FP Tenths(int index) const { return FP(Int(index)) / FP(10); }
    float FloatTenths(int index) const { return static_cast<float>(Int(index)) / 10; }

    /// An integer of milliseconds, in seconds.
    float Seconds(int index) const { return static_cast<float>(Int(index)) / 1000; }

    /// So many arguments from one on; all the rest for a negative length.
    ChartArguments SubArray(int start, int length = -1) const;

    /// The value that was read from an argument; throws when there is none.
    template <class T>
    T Require(int index, const std::optional<T>& value, std::string_view form) const
    {
        if (!value)
            Refuse(index, form);
        return *value;
    }

private:
    [[noreturn]] void Refuse(int index, std::string_view form) const;

    std::vector<std::string> mTexts;
};

} // namespace brigade
