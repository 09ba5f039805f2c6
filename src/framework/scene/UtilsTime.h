#pragma once

#include <cstdint>
#include <ctime>
#include <map>
#include <string>
#include <string_view>

namespace brigade
{

/// The clock of the game server, and stopwatches by name.
class UtilsTime
{
public:
    /// Sets the game server's clock by that of the device, until the server tells its own.
    static void Init();

    /// Sets the game server's clock, in seconds since 1970.
    static void SetGameServerTime(int64_t seconds);

    /// What the game server's clock shows now.
    static int64_t GetGameServerTime();

    /// Whether the clock has ever been set.
    static bool HaveGameServerTime() { return sHaveGameServerTime; }

    /// The game server's time as a date and time of the device's time zone.
    static std::tm ToLocalDateTime();

    /// The seconds since a local date and time, such as "2023-05-01 18:30:00", "5/1/2023 6:30:00 PM" or "05/01/2023".
    /// Throws for any other text.
    static double GetTime(std::string_view text);

    /// Starts a stopwatch, or starts it anew.
    static void Start(const std::string& name);

    /// Writes to the log how many seconds the stopwatch has run, and returns them. It goes on running. Throws when it
    /// was never started.
    static float Stop(const std::string& name);

private:
    static inline int64_t sServerTime = 0;
    static inline double sServerTimeSetAt = 0;
    static inline bool sHaveGameServerTime = false;
    static inline std::map<std::string, double> sStopwatches;
};

} // namespace brigade
