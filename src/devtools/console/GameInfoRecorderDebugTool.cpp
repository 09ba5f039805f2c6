/*
 * Polls one key to log the state of the battle, and draws a field whose number is handed to the
 * recorder when the button is pressed. The two halves share no state.
 */
#include "devtools/console/GameInfoRecorderDebugTool.h"

#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/types/FightModeNames.h"
#include "client/config/IniValues.h"
#include "core/Debugger.h"
#include "platform/input/Input.h"

#include <imgui.h>
#include <imgui_stdlib.h>

namespace brigade
{

void GameInfoRecorderDebugTool::Update()
{
    // True only in the frame in which the key goes down, so holding it does not flood the log.
    if (!Input::GetKeyDown(Key::W))
        return;
    const LogicStageManager& stage = *LogicStageManager::Instance();
    // The mode's numeric value is the index into the table of names.
    Debugger::LogError(FightModeNames.at(static_cast<size_t>(stage.BattleMode())));
    Debugger::LogError(stage.ElapsedTime() / 1000);
}

void GameInfoRecorderDebugTool::OnGUI()
{
    if (!IsActiveAndEnabled())
        return;
    ImGui::Begin("GameInfoRecorder", nullptr, ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_AlwaysAutoResize);
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted("测试目标PA值:");
    ImGui::SameLine();
    ImGui::SetNextItemWidth(200);
    ImGui::InputText("##paText", &paText);
    ImGui::SameLine();
    if (ImGui::Button("设置"))
    {
        // Text that does not parse leaves the recorder untouched and only logs an error.
        if (const std::optional<int> pa = IniValues::PlainInt(paText))
            GameInfoRecorder::SetTestPA(*pa);
        else
            Debugger::LogError("数据格式不对！");
    }
    ImGui::End();
}

} // namespace brigade
