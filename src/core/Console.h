#pragma once

#include <cstdio>
#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <utility>

namespace brigade
{

enum class LogLevel
{
    Info,
    Warning,
    Error
};

/// The engine's log. Thread-safe; lines never interleave.
class Console
{
public:
    using Sink = std::function<void(LogLevel, std::string_view)>;
    using ErrorListener = std::function<void(std::string_view)>;

    /// Hands one line to the sink: by default standard output, and standard error for warnings and errors.
    static void Write(LogLevel level, std::string_view line)
    {
        if (const auto listener = Print(level, line); listener && level == LogLevel::Error)
            (*listener)(line);
    }

    /// Sets who hears of every error line after the sink, on the thread that writes it; empty for nobody. It may take
    /// its time: other threads go on logging.
    static void SetErrorListener(ErrorListener listener)
    {
        std::lock_guard lock(sMutex);
        sErrorListener = listener ? std::make_shared<ErrorListener>(std::move(listener)) : nullptr;
    }

    /// Replaces the sink and returns the one before; an empty sink stands for the default.
    static Sink SetSink(Sink sink)
    {
        std::lock_guard lock(sMutex);
        auto next = sink ? std::make_shared<Sink>(std::move(sink)) : nullptr;
        const auto previous = std::exchange(sSink, std::move(next));
        return previous ? *previous : Sink();
    }

private:
    /// Answers the error listener of that moment.
    static std::shared_ptr<ErrorListener> Print(LogLevel level, std::string_view line)
    {
        std::lock_guard lock(sMutex);
        // Held here, since the sink may log, or replace itself, while it runs.
        if (const auto sink = sSink)
            (*sink)(level, line);
        else
            PrintToTerminal(level, line);
        return sErrorListener;
    }

    static void PrintToTerminal(LogLevel level, std::string_view line)
    {
        std::FILE* const file = level == LogLevel::Info ? stdout : stderr;
        std::fwrite(line.data(), 1, line.size(), file);
        std::fputc('\n', file);
    }

    static inline std::recursive_mutex sMutex;
    static inline std::shared_ptr<Sink> sSink;
    static inline std::shared_ptr<ErrorListener> sErrorListener;
};

} // namespace brigade
