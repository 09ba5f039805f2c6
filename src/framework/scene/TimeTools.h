#pragma once

#include <optional>
#include <string>

namespace brigade
{

/// Turns seconds into texts for the screen.
class TimeTools
{
public:
    enum class TimeStrType
    {
        HHMMSS = 1, ///< "01:00:00", or "59:59" below an hour; whole days do not show
        Day = 2,    ///< "1d 2h 3m", or "2h 3m" below a day
        Day_L = 3   ///< "1d", or "02:03:04" below a day
    };

    /// Nothing for any other type.
    static std::optional<std::string> Time2TimeStr(int seconds, int type);
};

} // namespace brigade
