/*
 * Calls the script bindings with arguments chosen from a seed, in the middle of a battle, and
 * expects script errors at worst. A Lua file builds the groups of calls, and IsolatedCalls runs
 * each group in a forked child, so each starts from the same battle. Through note, the Lua side
 * records what the failure message will show.
 */
#include "IsolatedCalls.h"
#include "frontend/lua/LuaManager.h"
#include "platform/io/Files.h"
#include "view/base/MonoMoveable.h"
#include "view/flow/MonoMoveableManager.h"

#include <cstdlib>

namespace brigade
{
namespace
{

int NoteCall(lua_State* lua)
{
    std::string text;
    for (int i = 1; i <= lua_gettop(lua) && !lua_isthread(lua, i); ++i)
    {
        const ScriptBox* const box = ScriptBox::At(lua, i);
        text.append(box ? box->Class().Name() : luaL_tolstring(lua, i, nullptr)).append(" ");
        // luaL_tolstring pushes its text, which must be popped only after it was appended. A box
        // pushed nothing.
        lua_pop(lua, box ? 0 : 1);
    }
    IsolatedCalls::Note(text);
    return 0;
}

/// Whether the object is, or was before its end, one of the class.
int IsOfClass(lua_State* lua)
{
    const ScriptBox& box = *ScriptBox::At(lua, 1);
    const auto& wanted = *static_cast<const ScriptClass*>(lua_touserdata(lua, 2));
    lua_pushboolean(lua, &box.Class() == &wanted || box.As(wanted));
    return 1;
}

// HOSTILE_SEED=N tries other calls, in another of the seven stages.
TEST(HostileCalls, AreErrorsOfTheScriptAtMost)
{
    const char* const chosen = std::getenv("HOSTILE_SEED");
    const int seed = chosen ? std::atoi(chosen) : 0;
    RunningApp app({.onError = [](const std::string&) {}});
    // Seeds 0 to 6 give stages 1001 to 1007, and 7 starts over at 1001.
    app.EnterBattle(1001 + seed % 7);
    app.Run(12);

    ScriptMachine& scripts = *LuaManager::Instance()->luaEnv();
    lua_register(scripts.Lua(), "note", &NoteCall);
    lua_register(scripts.Lua(), "isA", &IsOfClass);
    std::vector<int> guids;
    for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
        guids.push_back(guid);

    // These reach files and hosts by their arguments.
    const std::string skipped = "GFUtils HttpHelper NoticeDownload NetManager";
    const auto prepare =
        scripts.Run<ScriptFunction>(*Files::Read(BRIGADE_TEST_SCRIPTS "hostile_calls.lua"), "hostile_calls");
    const auto classes = prepare.Call<std::vector<ScriptFunction>>(seed, guids, skipped);
    // Guards against a script that returns few or no groups, with which the loop would pass
    // without testing much.
    EXPECT_GT(classes.size(), 100u);
    for (const ScriptFunction& calls : classes)
        IsolatedCalls::Run(app, calls);
}

} // namespace
} // namespace brigade
