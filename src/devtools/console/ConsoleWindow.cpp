/*
 * Shows recent log lines in an ImGui window. Between Initialize and Shutdown it sits in front of
 * the console's previous sink: it keeps a bounded copy of what passes and hands the message on
 * unchanged. The sink and the drawing share mLines, guarded by mMutex.
 */
#include "devtools/console/ConsoleWindow.h"

#include "core/Debugger.h"

#include <algorithm>
#include <imgui.h>

namespace brigade
{

namespace
{

/// The game's labels understand colour tags, this window does not.
std::string WithoutColorTags(std::string_view text)
{
    std::string plain(text);
    // npos is the largest size_t, so the minimum is the nearer tag, or npos when neither is left.
    const auto nextTag = [&] { return std::min(plain.find("<color="), plain.find("</color>")); };
    for (size_t open = nextTag(); open != plain.npos; open = nextTag())
    {
        const size_t close = plain.find('>', open);
        // "<color=red>Hi</color>" becomes "Hi". A tag without its '>' takes the rest of the text
        // with it, which also clears a tag that Keep cut in half.
        plain.erase(open, close == plain.npos ? plain.npos : close - open + 1);
    }
    return plain;
}

} // namespace

void ConsoleWindow::Initialize(std::span<Component* const>)
{
    // The old sink is stored before the new one goes in, because the lambda reads mSinkBefore on
    // its first message.
    mSinkBefore = Console::SetSink({});
    Console::SetSink(
        [this](LogLevel level, std::string_view text)
        {
            if (level == LogLevel::Error || Debugger::isDebugLog)
                Keep(level, text);
            if (mSinkBefore)
                mSinkBefore(level, text);
        });
}

void ConsoleWindow::Shutdown()
{
    Console::SetSink(mSinkBefore);
}

void ConsoleWindow::Keep(LogLevel level, std::string_view text)
{
    constexpr size_t MostLines = 300;
    constexpr size_t LongestLine = 4000;
    const std::lock_guard lock(mMutex);
    mLines.push_back({level, WithoutColorTags(text.substr(0, LongestLine))});
    // One line is added per call, so dropping one is enough to hold the bound.
    if (mLines.size() > MostLines)
        mLines.pop_front();
}

void ConsoleWindow::OnDrawScrollableWindow()
{
    // A line's level is the index into these names, the colours and mShowsLevel, so their order
    // must follow LogLevel.
    static constexpr std::array Levels{"Info", "Warning", "Error"};
    static const std::array Colors{ImVec4(1, 1, 1, 1), ImVec4(1, 0.85f, 0.3f, 1), ImVec4(1, 0.45f, 0.4f, 1)};

    const std::lock_guard lock(mMutex);
    if (ImGui::Button("Clear"))
        mLines.clear();
    for (size_t level = 0; level < Levels.size(); ++level)
    {
        ImGui::SameLine();
        ImGui::Checkbox(Levels[level], &mShowsLevel[level]);
    }

    ImGui::BeginChild("Lines", {}, true, ImGuiWindowFlags_HorizontalScrollbar);
    for (const Line& line : mLines)
        if (const auto level = static_cast<size_t>(line.level); mShowsLevel[level])
            ImGui::TextColored(Colors[level], "%s", line.text.c_str());
    // It follows the newest line until the reader scrolls away.
    if (ImGui::GetScrollY() >= ImGui::GetScrollMaxY())
        ImGui::SetScrollHereY(1);
    ImGui::EndChild();
}

} // namespace brigade
