#pragma once

#include "framework/Debugger.h"

#include <string>
#include <string_view>
#include <utility>

namespace brigade
{

/// A log channel with a colour, a tag and a switch of its own. It is silent until switched on, and then writes whatever
/// the Debugger's switch says.
class DebugModel
{
public:
    DebugModel() = default;
    DebugModel(std::string_view colorName, std::string_view tag) : color(colorName), model(tag) {}

    void SetDebug(bool on) { debug = on; }
    void SetColor(std::string_view name) { color = name; }
    void SetModel(std::string_view tag) { model = tag; }

    void Log(std::string_view text) const
    {
        if (debug)
            Debugger::Write(LogLevel::Info, fmt::format("<color={}>[{}]{}</color>", color, model, text));
    }

    template <class First, class... More>
    void Log(fmt::format_string<First, More...> format, First&& first, More&&... more) const
    {
        if (debug)
            Log(std::string_view(Debugger::Format(format, fmt::make_format_args(first, more...))));
    }

private:
    bool debug = false;
    std::string color = "white";
    std::string model = "model";
};

/// The framework's own channel.
class GFDebug
{
public:
    static inline DebugModel model{"magenta", "GameFramework"};

    static void SetDebug(bool on) { model.SetDebug(on); }
};

} // namespace brigade
