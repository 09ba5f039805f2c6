/*
 * Splits a count of seconds by integer division, then formats the parts that the chosen style
 * shows.
 */
#include "framework/scene/TimeTools.h"

#include <fmt/format.h>

namespace brigade
{

std::optional<std::string> TimeTools::Time2TimeStr(int seconds, int type)
{
    // 93784 gives 1 day, 2 hours, 3 minutes and 4 seconds.
    const int days = seconds / 86400;
    const int hours = seconds / 3600 % 24;
    const int minutes = seconds / 60 % 60;
    // Reduced last, because the other parts need the full count.
    seconds %= 60;

    switch (static_cast<TimeStrType>(type))
    {
    case TimeStrType::HHMMSS:
        if (hours < 1)
            return fmt::format("{:02}:{:02}", minutes, seconds);
        return fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
    case TimeStrType::Day:
        if (days < 1)
            return fmt::format("{}h {}m", hours, minutes);
        return fmt::format("{}d {}h {}m", days, hours, minutes);
    case TimeStrType::Day_L:
        if (days < 1)
            return fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
        return fmt::format("{}d", days);
    }
    // Reached by a number that no enumerator has, since the cast does not check it.
    return std::nullopt;
}

} // namespace brigade
