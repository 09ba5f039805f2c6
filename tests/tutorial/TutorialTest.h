#pragma once

#include "battle/kitchen/Station.h"
#include "bindings/Bindings.h"
#include "events/EventBus.h"
#include "platform/script/ScriptMachine.h"
#include "support/CapturedLog.h"
#include "support/Existing.h"
#include "support/battle/ShownBattle.h"
#include "tutorial/ChartText.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialPorts.h"
#include "tutorial/chart/GraphContent.h"
#include "tutorial/chart/GraphmlParser.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace brigade
{

/// A tutorial battle with views, and scripts that note each call of a tutorial function as "name(a,b)" and each event
/// that is meant for the interface as "80006(a)".
///
/// Places of the first kitchen: tomatoes 10,60; stove 70,60; board 0,50; table 0,30; sink 10,0; plates 20,0; guest
/// 40,0.
class TutorialTest : public testing::Test
{
protected:
    using Lines = std::vector<std::string>;

    TutorialTest()
    {
        game.Tables().Set("battle_info", "id: 1001 enable_weak_guide: false");
        BindAll(scripts);
        scripts.Run(R"lua(
            calls = {}
            local function TextOf(value)
                if type(value) == "table" then
                    return "{" .. table.concat(value, ";") .. "}"
                end
                local isVector, xy = pcall(function() return ("<%g %g"):format(value.x, value.y) end)
                if isVector then
                    local hasZ, z = pcall(function() return (" %g"):format(value.z) end)
                    return xy .. (hasZ and z or "") .. ">"
                end
                return type(value) == "userdata" and "object" or tostring(value)
            end
            local function Recorder(name)
                return function(...)
                    local texts = {}
                    for i = 1, select("#", ...) do
                        texts[i] = TextOf((select(i, ...)))
                    end
                    table.insert(calls, name .. "(" .. table.concat(texts, ",") .. ")")
                    return (hooks[name] or function() end)(...)
                end
            end

            hooks = {}
            for name in ([[show_guide_dialogue hide_guide_dialogue close_NpcTalk show_order_guide TutorialHighlightUi
                add_ui_hole_order add_ui_hole_ui add_ui_hole_go NpcTalk Close_ImageGuide ImageGuide show_skip_button
                hide_skip_button close_image_guide start_mission show_plot set_change_scene show_dialog_corner
                close_dialog_corner show_order_bubble close_order_bubble show_big_dialogue close_big_dialogue
                show_order_generate is_playing_plot is_101_first_game]]):gmatch("%S+") do
                _G["tutorial_" .. name] = Recorder(name)
            end
            listeners = {}
            for _, event in ipairs { 60102, 60121, 60132, 80002, 80004, 80006, 80007, 80008, 80016, 80017, 80024, 80033,
                                     80038, 80039, 80040, 80046 } do
                listeners[event] = Recorder(event)
                EventManager.AddEventListener(event, listeners[event])
            end)lua",
                    "recorder");
        TutorialCallLua::Init(scripts);
    }

    ~TutorialTest() override
    {
        battle.reset();
        scripts.Run("for event, f in pairs(listeners) do EventManager.RemoveListener(event, f) end", "recorder");
        GraphContent::SetContent("", "");
    }

    /// Starts a battle, and plays until the chefs may move.
    void Start(RoomSetup setup = {}, const std::string& chartText = chart::Chart(""), int steps = Seconds(3.2))
    {
        GraphContent::SetContent("test", chartText);
        setup.mode = LockStepMode::License;
        battle.reset();
        battle.emplace(game, setup);
        battle->Play(steps, 4);
        Calls();
    }

    /// Runs an action as a label names it, "PauseGame()", and answers what the scripts got meanwhile.
    Lines Do(const std::string& action)
    {
        Calls();
        GraphmlParser::ParseFunction("Action", action).value().Call("step");
        return Calls();
    }

    static bool Holds(const std::string& condition, FP dt = 0)
    {
        return GraphmlParser::ParseFunction("Condition", condition).value().Try("step", dt);
    }

    /// What the scripts got since the last time.
    Lines Calls() { return scripts.Run<Lines>("local taken = calls; calls = {}; return taken", "calls"); }

    /// The error lines since the last time.
    Lines Errors()
    {
        Lines errors;
        for (const CapturedLog::Line& line : std::exchange(log.lines, {}))
            if (line.level == LogLevel::Error)
                errors.push_back(line.text.substr(line.text.find(": ") + 2));
        return errors;
    }

    static Station& At(int x, int z)
    {
        return Existing(TutorialHelper::GetStation({FP::Ratio(x, 10), FP::Ratio(z, 10)}),
                        fmt::format("a station at {},{}", x, z));
    }

    /// What lies on a station as a T, such as a pot.
    template <class T>
    static T& TopAt(int x, int z)
    {
        return Existing(As<T>(At(x, z).GetTopContent()), fmt::format("the content at {},{}", x, z));
    }

    CapturedLog log;
    SampleGame game;
    TutorialPorts ports;
    ScriptMachine scripts;
    std::optional<ShownBattle> battle;
};

} // namespace brigade
