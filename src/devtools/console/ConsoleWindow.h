#pragma once

#include "core/Console.h"
#include "devtools/console/ScrollableDebuggerWindow.h"

#include <array>
#include <deque>
#include <mutex>
#include <string>

namespace brigade
{

/// The latest lines of the log, for a device without a terminal; only errors while debug logging is off.
class ConsoleWindow : public ScrollableDebuggerWindow
{
public:
    void Initialize(std::span<Component* const> args) override;
    void Shutdown() override;

protected:
    void OnDrawScrollableWindow() override;

private:
    struct Line
    {
        LogLevel level;
        std::string text;
    };

    void Keep(LogLevel level, std::string_view text);

    Console::Sink mSinkBefore;
    std::mutex mMutex; ///< any thread may log
    std::deque<Line> mLines;
    std::array<bool, 3> mShowsLevel{true, true, true};
};

} // namespace brigade
