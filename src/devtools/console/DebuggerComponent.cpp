/*
 * Owns the debug sub-windows, decides which one is selected, and draws either a small button or
 * the whole console. Awake registers the windows, and mSelected then indexes the list that the
 * update and drawing methods share. Slash-separated paths form the tree: DrawConsole turns them
 * into rows of tabs, and a click goes through SelectDebuggerWindow, which tells the old window and
 * the new one.
 */
#include "devtools/console/DebuggerComponent.h"

#include "core/Clock.h"
#include "devtools/console/ConsoleWindow.h"
#include "devtools/console/InformationWindow.h"
#include "devtools/console/SkarnelWindow.h"
#include "devtools/console/SkarnelWindowBattle.h"
#include "devtools/console/SkarnelWindowGM.h"

#include <algorithm>
#include <fmt/core.h>
#include <imgui.h>

namespace brigade
{

void DebuggerComponent::Awake()
{
    // Registration order is also tab order, and the first window is the one selected at the start.
    RegisterDebuggerWindow("Console", std::make_unique<ConsoleWindow>());
    RegisterDebuggerWindow("Information", std::make_unique<InformationWindow>());
    RegisterDebuggerWindow("Skarnel/GM命令", std::make_unique<SkarnelWindowGM>(), {this});
    RegisterDebuggerWindow("Skarnel/开关", std::make_unique<SkarnelWindow>());
    RegisterDebuggerWindow("Skarnel/Battle GM", std::make_unique<SkarnelWindowBattle>());
    // SelectDebuggerWindow calls OnEnter only when the selection changes, so the initial window
    // gets its call here.
    mWindows[mSelected].window->OnEnter();
}

void DebuggerComponent::OnDestroy()
{
    for (const Entry& entry : mWindows)
        entry.window->Shutdown();
}

void DebuggerComponent::RegisterDebuggerWindow(std::string path, std::unique_ptr<ScrollableDebuggerWindow> window,
                                               const std::vector<Component*>& args)
{
    // Initialising comes before adding, so a window whose Initialize throws never enters the list.
    window->Initialize(args);
    mWindows.push_back({std::move(path) + "/", std::move(window)});
}

ScrollableDebuggerWindow* DebuggerComponent::SelectDebuggerWindow(std::string_view path)
{
    // With the closing "/" a path matches whole names only: "Skarnel" becomes "Skarnel/" and finds
    // "Skarnel/GM命令/", the first entry below it.
    const std::string group = std::string(path) + "/";
    const auto found =
        std::ranges::find_if(mWindows, [&](const Entry& entry) { return entry.path.starts_with(group); });
    if (found == mWindows.end())
        return nullptr;
    if (const size_t index = found - mWindows.begin(); index != mSelected)
    {
        // The exchange stores the new index and yields the old one, so mSelected already points at
        // the new window while OnLeave runs.
        mWindows[std::exchange(mSelected, index)].window->OnLeave();
        found->window->OnEnter();
    }
    return found->window.get();
}

void DebuggerComponent::Update()
{
    if (isOpen)
        mWindows[mSelected].window->OnUpdate(Clock::DeltaTime(), Clock::UnscaledDeltaTime());
}

void DebuggerComponent::OnGUI()
{
    if (!IsActiveAndEnabled())
        return;
    if (isOpen)
        DrawConsole();
    else
        DrawIcon();
}

void DebuggerComponent::DrawIcon()
{
    const ImGuiIO& io = ImGui::GetIO();
    ImGui::SetNextWindowPos({0, io.DisplaySize.y * 0.3f}, ImGuiCond_FirstUseEver);
    ImGui::Begin("DebuggerIcon", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
    // ImGui takes the identity of the button from "###Open" alone, so the changing frame rate does
    // not make it a new button between press and release.
    isOpen = ImGui::Button(fmt::format("FPS: {:.0f}###Open", io.Framerate).c_str());
    ImGui::End();
}

void DebuggerComponent::DrawConsole()
{
    ImGui::SetNextWindowPos({20, 20}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({780, mWindowHeight}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowBgAlpha(1);
    // The close button clears isOpen, and the next OnGUI draws the icon again.
    ImGui::Begin("Debugger", &isOpen, ImGuiWindowFlags_NoCollapse);
    mWindowHeight = ImGui::GetWindowHeight();

    // One row of tabs for each name of the selected path.
    const std::string selected = mWindows[mSelected].path;
    // For "Skarnel/GM命令/" this draws the rows for "" and "Skarnel/", then stops as length reaches
    // the end. It walks a copy of the path, because a click in DrawTabs can change mSelected
    // midway.
    for (size_t length = 0; length < selected.size(); length = selected.find('/', length) + 1)
        DrawTabs(selected.substr(0, length));
    ImGui::Separator();
    mWindows[mSelected].window->OnDraw();
    ImGui::End();
}

void DebuggerComponent::DrawTabs(const std::string& group)
{
    std::vector<std::string> names;
    for (const Entry& entry : mWindows)
    {
        if (!entry.path.starts_with(group))
            continue;
        // Takes the one name that follows the group. For the group "" three entries yield
        // "Skarnel", hence the check for duplicates.
        const std::string name = entry.path.substr(group.size(), entry.path.find('/', group.size()) - group.size());
        if (std::ranges::count(names, name) == 0)
            names.push_back(name);
    }

    ImGui::PushStyleVar(ImGuiStyleVar_SelectableTextAlign, {0.5f, 0.5f});
    for (const std::string& name : names)
    {
        if (&name != &names.front())
            ImGui::SameLine();
        if (ImGui::Selectable(name.c_str(), mWindows[mSelected].path.starts_with(group + name + "/"), 0, {130, 26}))
            SelectDebuggerWindow(group + name);
    }
    ImGui::PopStyleVar();
}

} // namespace brigade
