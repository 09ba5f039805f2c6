#pragma once

#include "core/Console.h"

#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Keeps what is logged while it lives, instead of printing it.
class CapturedLog
{
public:
    struct Line
    {
        LogLevel level;
        std::string text;

        bool operator==(const Line&) const = default;
    };

    CapturedLog()
        : mPrevious(Console::SetSink(
              [this](LogLevel level, std::string_view text) {
                  lines.push_back({level, std::string(text)});
              }))
    {
    }

    ~CapturedLog() { Console::SetSink(mPrevious); }
    CapturedLog(const CapturedLog&) = delete;
    CapturedLog& operator=(const CapturedLog&) = delete;

    /// Whether a line of that level holds the text.
    bool Has(LogLevel level, std::string_view text) const
    {
        for (const auto& line : lines)
            if (line.level == level && line.text.find(text) != std::string::npos)
                return true;
        return false;
    }

    std::vector<Line> lines;

private:
    Console::Sink mPrevious;
};

} // namespace brigade
