/*
 * Decodes and encodes single code points, and keeps going through malformed text by reading each
 * bad byte as a replacement character.
 */
#include "platform/text/Utf8.h"

#include <bit>

namespace brigade
{

char32_t Utf8::Next(std::string_view text, std::size_t& offset)
{
    // The offset must lie within the text. It moves by one byte even on failure, so callers' loops
    // always end.
    const auto first = static_cast<unsigned char>(text[offset++]);
    const int length = std::countl_one(first);
    if (length == 0)
        return first;
    if (length == 1 || length > 4 || offset + length - 1 > text.size())
        return Replacement;

    // For C3 A9 the length is 2: the lead byte gives 3, and 3 << 6 | 0x29 is 0xE9.
    char32_t character = first & (0x7F >> length);
    for (const char next : text.substr(offset, length - 1))
    {
        if ((next & 0xC0) != 0x80)
            return Replacement;
        character = character << 6 | (next & 0x3F);
    }
    // Refuses code points written with more bytes than they need.
    constexpr char32_t Smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (character < Smallest[length] || character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF))
        return Replacement;
    offset += length - 1;
    return character;
}

void Utf8::Append(std::string& text, char32_t character)
{
    const int following = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
    constexpr char32_t Lead[] = {0, 0xC0, 0xE0, 0xF0};
    // 0xE9 has one following byte, so the lead is 0xC0 | 3.
    text += static_cast<char>(Lead[following] | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i)
        text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
}

int Utf8::Length(std::string_view text)
{
    int length = 0;
    for (std::size_t offset = 0; offset < text.size(); ++length)
        Next(text, offset);
    return length;
}

} // namespace brigade
