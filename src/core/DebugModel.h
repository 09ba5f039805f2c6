#pragma once

#include "core/Debugger.h"

#include <string>
#include <string_view>
#include <utility>

namespace brigade
{

/// A log channel with a colour, a tag and a switch of its own. It is silent until switched on, and then ignores
/// Debugger::isDebugLog.
class DebugModel
{
public:
    DebugModel() = default;
    DebugModel(std::string_view colorName, std::string_view tag) : mColor(colorName), mTag(tag) {}

    void SetDebug(bool on) { mIsOn = on; }
    void SetColor(std::string_view name) { mColor = name; }
    void SetModel(std::string_view tag) { mTag = tag; }

    void Log(std::string_view text) const
    {
        if (mIsOn)
            Debugger::Write(LogLevel::Info, fmt::format("<color={}>[{}]{}</color>", mColor, mTag, text));
    }

    template <class First, class... More>
    void Log(fmt::format_string<First, More...> format, First&& first, More&&... more) const
    {
        if (mIsOn)
            Log(std::string_view(Debugger::Format(format, fmt::make_format_args(first, more...))));
    }

private:
    bool mIsOn = false;
    std::string mColor = "white";
    std::string mTag = "model";
};

/// The framework's own channel.
class GFDebug
{
public:
    static inline DebugModel model{"magenta", "GameFramework"};

    static void SetDebug(bool on) { model.SetDebug(on); }
};

} // namespace brigade
