/*
 * Runs the sample's Lua modules in a machine of their own and hooks them into the battle's
 * singletons. The constructor installs loader and bindings before the first require, and the
 * destructor unhooks the skills again. SetUpRoom then works on the room that exists when it is
 * called.
 */
#include "support/battle/SampleScripts.h"

#include "battle/engine/room/GameRoom.h"
#include "bindings/Bindings.h"
#include "config/DataManager.h"
#include "frontend/lua/LuaManager.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "battleinfo.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{

namespace
{

std::optional<std::string> ReadModule(std::string& module)
{
    // Changes the caller's string too: @Lua.skills.manager becomes @Lua/skills/manager, and the
    // file is looked up with .lua.txt appended.
    std::ranges::replace(module, '.', '/');
    std::ifstream file(BRIGADE_SAMPLE_ASSETS "/" + module + ".lua.txt");
    return file ? std::optional(std::string(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()))
                : std::nullopt;
}

} // namespace

SampleScripts::SampleScripts()
{
    mScripts.SetLoader(&ReadModule);
    BindAll(mScripts);
    LuaManager::Instance()->LuaSkillManager =
        mScripts.Run<ScriptTable>("return require '@Lua.skills.manager'", "skills");
}

SampleScripts::~SampleScripts()
{
    // The singleton must let go of the table before the members, and with them the script machine,
    // are destroyed.
    LuaManager::Instance()->LuaSkillManager = {};
}

void SampleScripts::UseTestLines()
{
    mScripts.Run("require('@Lua.lobby.stages').All = { { id = 1001, rivals = 8 }, { id = 1004 } }", "lines");
}

void SampleScripts::SetUpRoom()
{
    GameRoom& room = *GameRoom::Instance();
    const auto robots = DataManager::Instance()->GetIntALL<RES::PB_Robot>();
    size_t next = room.Seed;
    // Only robots advance the index. With seed 7 and 3 rows, they get rows 1, 2, 0 and so on.
    for (const auto& member : room.GetPlayer())
        if (member->IsRobot)
            member->InitByRobotData(robots[next++ % robots.size()], member->playerId, member->GetTeam());
    mScripts.Run("require('@Lua.lobby.stages').SetRules(GameRoom.Instance)", "room");
}

} // namespace brigade
