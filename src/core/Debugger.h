#pragma once

#include "core/Clock.h"
#include "core/Console.h"
#include "core/StringBuilderCache.h"

#include <atomic>
#include <concepts>
#include <fmt/core.h>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>

namespace brigade
{

/// The client's log: each line carries its thread and frame. Thread-safe. Format strings use the placeholders {0}, {1}
/// ...; a string without arguments is written as it is.
class Debugger
{
public:
    /// Whether info and warning lines are written; errors always are.
    static inline std::atomic<bool> isDebugLog = true;

    /// When not empty, wraps every line of this thread in a tag of that colour.
    static inline thread_local std::string color;

    static void Log(std::string_view text)
    {
        if (isDebugLog)
            Write(LogLevel::Info, text);
    }

    static void LogWarning(std::string_view text)
    {
        if (isDebugLog)
            Write(LogLevel::Warning, text);
    }

    static void LogError(std::string_view text) { Write(LogLevel::Error, text); }

    /// Writes the text form of any other value.
    template <class T>
    requires(!std::convertible_to<T, std::string_view>) static void Log(const T& value)
    {
        if (isDebugLog)
            Write(LogLevel::Info, TextOf(value));
    }

    template <class T>
    requires(!std::convertible_to<T, std::string_view>) static void LogError(const T& value)
    {
        Write(LogLevel::Error, TextOf(value));
    }

    template <class First, class... More>
    static void Log(fmt::format_string<First, More...> format, First&& first, More&&... more)
    {
        if (isDebugLog)
            Write(LogLevel::Info, Format(format, fmt::make_format_args(first, more...)));
    }

    template <class First, class... More>
    static void LogWarning(fmt::format_string<First, More...> format, First&& first, More&&... more)
    {
        if (isDebugLog)
            Write(LogLevel::Warning, Format(format, fmt::make_format_args(first, more...)));
    }

    template <class First, class... More>
    static void LogError(fmt::format_string<First, More...> format, First&& first, More&&... more)
    {
        Write(LogLevel::Error, Format(format, fmt::make_format_args(first, more...)));
    }

    /// Writes one line whatever the switch says.
    static void Write(LogLevel level, std::string_view text)
    {
        std::string line = StringBuilderCache::Acquire(256);
        if (!color.empty())
            line.append("<color=").append(color).append(">");
        fmt::format_to(std::back_inserter(line), "{}-{}-: {}", ThreadId(), Clock::FrameCount(), text);
        if (!color.empty())
            line.append("</color>");
        Console::Write(level, line);
        StringBuilderCache::Release(std::move(line));
    }

    /// The text with its placeholders filled; the bare text when they do not fit, since logging never fails its caller.
    static std::string Format(fmt::string_view format, fmt::format_args arguments)
    {
        try
        {
            return fmt::vformat(format, arguments);
        }
        catch (const std::runtime_error&)
        {
            return std::string(format.data(), format.size());
        }
    }

private:
    template <class T>
    static std::string TextOf(const T& value)
    {
        if constexpr (requires { value.ToString(); })
            return value.ToString();
        else
            return fmt::format("{}", value);
    }

    /// Small numbers in the order in which threads first log; the main thread is 1.
    static int ThreadId()
    {
        thread_local const int id = ++sThreads;
        return id;
    }

    static inline std::atomic<int> sThreads = 0;
    static inline const int sMainThread = ThreadId();
};

} // namespace brigade
