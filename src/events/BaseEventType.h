#pragma once

#include <string_view>

namespace brigade
{

/// The names of the application-wide events of EventManager1.
struct BaseEventType
{
    /// A download failed for good and the whole hot update was aborted.
    static constexpr std::string_view ResourceErrorQuit = "ResourceErrorQuit";

    /// How far a player has loaded the battle: (uint64 player id or seat index, int percent).
    static constexpr std::string_view NotifyLoadingProgress = "NotifyLoadingProgress";

    /// The captured image is on display.
    static constexpr std::string_view CaptureScreenshotOver = "CaptureScreenshotOver";

    /// The language changed, and its words and fonts are loaded.
    static constexpr std::string_view LanguageChange = "LanguageChange";
};

} // namespace brigade
