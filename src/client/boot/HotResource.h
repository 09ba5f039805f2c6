#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace brigade
{

/// The question before a download on carrier data, and how sizes are told to the player.
class HotResource
{
public:
    /// Calls back when a download of so many bytes may start; at once on any other network. A refusal quits.
    static void ShowPanel(int64_t total, std::function<void()> callback);

    /// "MB" or "KB", whichever suits a download of so many bytes.
    static std::string_view Unit(int64_t total);

    /// Some bytes of it in that unit, cut to two decimals.
    static float Amount(int64_t bytes, int64_t total);
};

} // namespace brigade
