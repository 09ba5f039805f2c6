#pragma once

namespace brigade
{

/// What shaping and line breaking must know of a character.
struct WritingSystem
{
    static constexpr bool IsThai(char32_t c) { return c >= 0x0E01 && c <= 0x0E5B; }

    /// Chinese, Japanese and Korean with their punctuation: a line may break between any two.
    static constexpr bool IsIdeographic(char32_t c)
    {
        return (c >= 0x2E80 && c <= 0xD7AF) || (c >= 0xF900 && c <= 0xFFEF) || c >= 0x1F000;
    }

    /// Whether it is shaped together with the character before: accents, Thai vowels and tone marks.
    static constexpr bool IsCombining(char32_t c)
    {
        return (c >= 0x0300 && c <= 0x036F) || c == 0x0E31 || (c >= 0x0E33 && c <= 0x0E3A) ||
               (c >= 0x0E47 && c <= 0x0E4E) || (c >= 0xFE00 && c <= 0xFE0F);
    }
};

} // namespace brigade
