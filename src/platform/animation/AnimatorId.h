#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>

namespace brigade
{

/// Names a parameter or a state of an animator: by its text, or by the hash of that.
struct AnimatorId
{
    constexpr AnimatorId(int nameHash = 0) : hash(nameHash) {}

    template <std::convertible_to<std::string_view> Text>
    constexpr AnimatorId(const Text& name)
    {
        // FNV-1a
        std::uint32_t value = 2166136261u;
        for (const char letter : std::string_view(name))
            value = (value ^ static_cast<unsigned char>(letter)) * 16777619u;
        hash = static_cast<int>(value);
    }

    bool operator==(const AnimatorId&) const = default;

    int hash = 0;
};

} // namespace brigade
