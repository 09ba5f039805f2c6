/*
 * Keeps the server's clock as a pair, the last time set and the reading of the local real-time
 * clock at that moment, and answers queries by adding what has elapsed since. GetTime does not use
 * that pair: it measures against the device's own clock. The stopwatches share only the real-time
 * clock with the rest.
 */
#include "framework/scene/UtilsTime.h"

#include "core/Clock.h"
#include "core/Console.h"

#include <chrono>
#include <fmt/format.h>
#include <iomanip>
#include <sstream>
#include <stdexcept>

namespace brigade
{

void UtilsTime::Init()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    SetGameServerTime(std::chrono::duration_cast<std::chrono::seconds>(now).count());
}

void UtilsTime::SetGameServerTime(int64_t seconds)
{
    sServerTime = seconds;
    sServerTimeSetAt = Clock::RealTime();
    sHaveGameServerTime = true;
}

int64_t UtilsTime::GetGameServerTime()
{
    // If 1000 was set at a reading of 5.0, a reading of 7.9 gives 1002, as the cast drops the
    // fraction.
    return sServerTime + static_cast<int64_t>(Clock::RealTime() - sServerTimeSetAt);
}

std::tm UtilsTime::ToLocalDateTime()
{
    const std::time_t time = GetGameServerTime();
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

double UtilsTime::GetTime(std::string_view text)
{
    const auto exact = std::chrono::system_clock::now();
    const auto whole = std::chrono::floor<std::chrono::seconds>(exact);
    // The calendar fields hold whole seconds only, so the fraction is split off here and added to
    // the result.
    const double fraction = std::chrono::duration<double>(exact - whole).count();
    const std::time_t now = std::chrono::system_clock::to_time_t(whole);
    std::tm local{};
    localtime_r(&now, &local);

    // Month first: a format that begins with the year would take "05/01/2023" for the year 5.
    for (const char* const format :
         {"%m/%d/%Y %H:%M:%S", "%m/%d/%Y %H:%M", "%m/%d/%Y", "%m/%d/%Y %I:%M:%S %p", "%Y-%m-%d %H:%M:%S",
          "%Y-%m-%dT%H:%M:%S", "%Y/%m/%d %H:%M:%S", "%Y-%m-%d %H:%M", "%Y/%m/%d %H:%M", "%Y-%m-%d", "%Y/%m/%d"})
    {
        // Fresh for each attempt, so that fields filled by a format that failed do not leak into
        // the next.
        std::tm moment{};
        std::istringstream input{std::string(text)};
        // A format counts only if it uses up the whole text, trailing spaces aside. "5/1/2023
        // 6:30:00 PM" fits the first one up to " PM", is refused for that rest, and is taken by
        // the fourth. A moment still to come gives a negative result.
        if (input >> std::get_time(&moment, format) && (input >> std::ws).eof())
            return std::difftime(timegm(&local), timegm(&moment)) + fraction; // both as the wall clock shows them
    }
    throw std::invalid_argument("not a date and time: " + std::string(text));
}

void UtilsTime::Start(const std::string& name)
{
    sStopwatches[name] = Clock::RealTime();
}

float UtilsTime::Stop(const std::string& name)
{
    const auto started = sStopwatches.find(name);
    if (started == sStopwatches.end())
        throw std::out_of_range("no stopwatch " + name);
    const auto seconds = static_cast<float>(Clock::RealTime() - started->second);
    Console::Write(LogLevel::Info, fmt::format("DT {0} time {1}", name, seconds));
    return seconds;
}

} // namespace brigade
