#pragma once

#include "battle/engine/SimulationScope.h"
#include "bindings/Bindings.h"
#include "bindings/battle/ScriptedBattle.h"
#include "frontend/lua/LuaManager.h"
#include "support/CapturedLog.h"
#include "support/battle/ShownBattle.h"

#include <gmock/gmock.h>

#include <PB_MapStationData.pb.h>

namespace brigade
{

/// The sample game with its skill scripts, but without its interface. An error in the log fails the test.
class ScriptedGame : public testing::Test
{
protected:
    ScriptedGame()
    {
        scripts.SetLoader(&LuaManager::_LoadLua);
        BindAll(scripts);
        LuaManager::Instance()->LuaSkillManager = Lua<ScriptTable>(R"(
            Arena = require "@Lua.skills.arena"
            function Chef(seat) return MoveableManager.Instance:GetPlayerByIndex(seat) end
            Skill_Manager = require "@Lua.skills.manager"
            return Skill_Manager)");
    }

    ~ScriptedGame() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }

    /// Runs a chunk as the interface would.
    template <class Result = void>
    Result Lua(std::string_view chunk)
    {
        return scripts.Run<Result>(chunk, "test");
    }

    /// Runs a chunk as a skill would.
    template <class Result = void>
    Result LuaInStep(std::string_view chunk)
    {
        const SimulationScope simulation;
        return Lua<Result>(chunk);
    }

    /// The message with which a chunk fails; empty when it does not.
    std::string ErrorOf(std::string_view chunk)
    {
        try
        {
            Lua(chunk);
            return {};
        }
        catch (const ScriptError& error)
        {
            return error.what();
        }
    }

    std::vector<std::string> TakeErrors()
    {
        std::vector<std::string> errors;
        for (const auto& line : std::exchange(log.lines, {}))
        {
            if (line.level == LogLevel::Error)
                errors.push_back(line.text);
        }
        return errors;
    }

    LocalBattle Battle(const RoomSetup& setup = {}) { return {game.Tables().MapOf(setup.stage), setup}; }

    CapturedLog log;
    SampleGame game;
    ScriptMachine scripts;

private:
    ScriptedBattle mSkills;
};

} // namespace brigade
