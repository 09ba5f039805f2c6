#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// Code points in and out of UTF-8.
struct Utf8
{
    static constexpr char32_t Replacement = 0xFFFD;

    /// The code point that begins at `offset`, which moves behind it. A byte that begins none reads as Replacement.
    static char32_t Next(std::string_view text, std::size_t& offset);

    static void Append(std::string& text, char32_t character);

    /// How many code points the text has.
    static int Length(std::string_view text);
};

} // namespace brigade
