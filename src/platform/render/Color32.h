#pragma once

#include "platform/scene/Color.h"

#include <cstdint>

namespace brigade
{

/// A colour as textures and meshes store it, a byte for each channel.
struct Color32
{
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    static constexpr std::uint8_t ToByte(float part)
    {
        return part >= 1 ? 255 : part > 0 ? static_cast<std::uint8_t>(part * 255 + 0.5f) : 0;
    }

    static constexpr Color32 Of(Color color)
    {
        return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
    }

    constexpr Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    bool operator==(const Color32&) const = default;
};

} // namespace brigade
