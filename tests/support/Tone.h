#pragma once

#include <cstdint>
#include <string>

namespace brigade
{

/// The bytes of a sound file that plays for so long: silence, mono, 8 bits.
inline std::string Tone(double seconds)
{
    constexpr uint32_t rate = 8000;
    const auto size = static_cast<uint32_t>(seconds * rate);
    const auto number = [](uint32_t value, int bytes)
    {
        std::string text;
        for (; bytes > 0; --bytes, value >>= 8)
            text += static_cast<char>(value);
        return text;
    };
    return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(rate, 4) +
           number(rate, 4) + number(1, 2) + number(8, 2) + "data" + number(size, 4) + std::string(size, '\x80');
}

} // namespace brigade
