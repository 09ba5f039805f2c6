/*
 * Draws the battle page: buttons that act once on the running battle or its settings, then
 * switches that mirror the engine's state. The text and slider values live in the window's fields
 * between frames and take effect only when their button is pressed.
 */
#include "devtools/console/SkarnelWindowBattle.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "client/config/IniValues.h"
#include "devtools/harness/Cheats.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"

#include <fmt/core.h>
#include <imgui.h>
#include <imgui_stdlib.h>

namespace brigade
{

void SkarnelWindowBattle::OnDrawScrollableWindow()
{
    ImGui::PushItemWidth(200);
    DrawCheats();
    ImGui::PopItemWidth();
    Space();
    Heading("战斗");
    DrawSwitches();
}

void SkarnelWindowBattle::DrawCheats()
{
    const ImVec2 buttonSize{150, 0};

    // Truncated once, so the label and the cheat use the same number: 37.9 gives 37 in both.
    const int percent = static_cast<int>(SpeedUpPercent);
    if (ImGui::Button(fmt::format("提升自己速度{0}%", percent).c_str(), buttonSize))
        Cheats::SpeedUp(percent);
    ImGui::SameLine();
    ImGui::SliderFloat("##SpeedUpPercent", &SpeedUpPercent, 0, 200, "", ImGuiSliderFlags_NoInput);

    // The button comes first in the condition, so it is drawn in every mode; the mode matters only
    // once it is pressed.
    if (ImGui::Button("延长2v2时间24H", buttonSize) && EngineBattle::Instance()->GetFightMode() == FightMode::ScoreRace)
        Cheats::StretchRace();

    // Text that is not a plain number sets the id to 0.
    if (ImGui::Button("修改本地地图id", buttonSize))
        GameRoom::Instance()->LocalStageId = IniValues::PlainInt(LocalStageIdTxt).value_or(0);
    ImGui::SameLine();
    ImGui::InputText("##LocalStageIdTxt", &LocalStageIdTxt);

    if (ImGui::Button("修改AudioDevice", buttonSize))
        PlayerprefsManager::SetString("AudioDeviceName", AudioDeviceName);
    ImGui::SameLine();
    ImGui::InputText("##AudioDeviceName", &AudioDeviceName);
}

void SkarnelWindowBattle::DrawSwitches()
{
    EngineBattle& engine = *EngineBattle::Instance();
    // The checkbox edits a local copy, and the engine is told only when that copy changes.
    if (bool predicts = engine.PredictionEnable(); ImGui::Checkbox("Prediction Enable", &predicts))
        engine.SetPredictionEnable(predicts);

    bool tracesAll = PlayerprefsManager::GetBool(PlayerprefsConst::T_KEY_OPEN_ALL_LOG, false);
    // The stored preference is applied in every frame this page is drawn, so a click below takes
    // effect from the next one.
    EvolutionManager::SetAllEvolution(tracesAll, false);
    if (ImGui::Checkbox("开启全日志记录", &tracesAll))
        PlayerprefsManager::SetBool(PlayerprefsConst::T_KEY_OPEN_ALL_LOG, tracesAll);
}

} // namespace brigade
