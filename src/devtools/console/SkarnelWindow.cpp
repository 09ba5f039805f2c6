/*
 * Shows the debug switches as checkboxes and carries changes to storage and to the running client.
 * Drawing only edits m_curConfigType; OnUpdate later compares it with m_lastConfigType and acts on
 * the differences. The arrays are static, so SetState can apply the switches without a window.
 */
#include "devtools/console/SkarnelWindow.h"

#include "client/net/LocalNetwork.h"
#include "framework/scene/UtilsTime.h"

#include <fmt/chrono.h>
#include <imgui.h>
#include <utility>

namespace brigade
{

void SkarnelWindow::SetState()
{
    // Applies what Initialize has loaded; before that every entry is false.
    for (int type = 0; type < DebugConfigType::Max; ++type)
        DebugConfigType::UpdateState(type, m_curConfigType[type]);
}

void SkarnelWindow::Initialize(std::span<Component* const>)
{
    // Debug alone falls back to on when nothing is stored.
    for (int type = 0; type < DebugConfigType::Max; ++type)
        m_curConfigType[type] = DebugConfigType::GetState(type, type == DebugConfigType::Debug);
    // Equal arrays keep the first OnUpdate from storing and applying values that were merely
    // loaded.
    m_lastConfigType = m_curConfigType;
}

void SkarnelWindow::OnUpdate(float, float)
{
    for (int type = 0; type < DebugConfigType::Max; ++type)
    {
        const bool state = m_curConfigType[type];
        // Records the new state and compares the old in one step, so a change is handled once.
        if (std::exchange(m_lastConfigType[type], state) == state)
            continue;
        DebugConfigType::SetState(type, state);
        DebugConfigType::UpdateState(type, state);
    }
}

void SkarnelWindow::OnDrawScrollableWindow()
{
    constexpr float Column = 150;
    const auto toggle = [](int column, const char* label, int type)
    {
        // Column 0 starts a new line; column 2 continues the line at 300.
        if (column > 0)
            ImGui::SameLine(column * Column);
        ImGui::Checkbox(label, &m_curConfigType[type]);
    };

    Heading("Skarnel");
    ImGui::TextUnformatted(fmt::format("SERVER TIME:  {:%m/%d/%Y %H:%M:%S}", UtilsTime::ToLocalDateTime()).c_str());
    Space();
    toggle(0, "Skip Guide", DebugConfigType::SkipGuide);
    Space();
    toggle(0, "本地网络", DebugConfigType::LocalNetwork);
    ImGui::SameLine(Column);
    if (ImGui::Button("保存账号", {Column, 0}))
        LocalNetwork::Save();
    Space();
    toggle(0, "Debug Log", DebugConfigType::Debug);
    toggle(1, "Debug Net", DebugConfigType::DebugNet);
    toggle(2, "Debug CMD", DebugConfigType::DebugCMD);
    toggle(0, "翻牌子", DebugConfigType::QuickFlop);
    toggle(1, "跳过广告", DebugConfigType::SkipAds);
    toggle(2, "声音日志", DebugConfigType::AudioLog);
}

} // namespace brigade
