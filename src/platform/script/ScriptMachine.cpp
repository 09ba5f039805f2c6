/*
 * Sets up a Lua state, loads script text into it and answers `require`. The constructor stores the
 * machine's address in the state's extra space, which Lua copies into new coroutines, so Of finds
 * the machine from whichever thread a C function runs on. Search asks the loader for a text and
 * has Load compile it, which does not run it yet.
 */
#include "platform/script/ScriptMachine.h"

#include "core/Console.h"
#include "platform/script/ScriptEntry.h"

namespace brigade
{
namespace
{

/// What scripts print or warn of goes to the engine's log, since a phone shows no standard output.
template <LogLevel Level>
int Print(lua_State* lua)
{
    std::string line;
    for (int i = 1; i <= lua_gettop(lua); ++i)
    {
        line.append(i > 1 ? "\t" : "").append(luaL_tolstring(lua, i, nullptr));
        // Drops the text that luaL_tolstring pushed, so that lua_gettop in the loop's condition
        // still counts only the arguments.
        lua_pop(lua, 1);
    }
    Console::Write(Level, line);
    return 0;
}

} // namespace

ScriptMachine::ScriptMachine() : mLua(luaL_newstate()), mLife(std::make_shared<lua_State*>(mLua))
{
    *static_cast<ScriptMachine**>(lua_getextraspace(mLua)) = this;
    luaL_openlibs(mLua);
    lua_register(mLua, "print", [](lua_State* lua) { return RunForScript(lua, &Print<LogLevel::Info>); });
    lua_register(mLua, "warn", [](lua_State* lua) { return RunForScript(lua, &Print<LogLevel::Error>); });

    lua_getglobal(mLua, "package");
    lua_getfield(mLua, -1, "searchers");
    // Only the built-in modules stay: the other searchers would run files from the working directory.
    for (auto i = static_cast<lua_Integer>(lua_rawlen(mLua, -1)); i > 1; --i)
    {
        // Clears from the end down: of four searchers, 4, 3 and 2 go, and 1, which looks in the
        // preload table, stays. Search then lands at 2.
        lua_pushnil(mLua);
        lua_rawseti(mLua, -2, i);
    }
    lua_pushcfunction(mLua, [](lua_State* lua) { return RunForScript(lua, &Search); });
    lua_rawseti(mLua, -2, static_cast<lua_Integer>(lua_rawlen(mLua, -2)) + 1);
    lua_pop(mLua, 2);
}

ScriptMachine::~ScriptMachine()
{
    // Finalizers run in here and may drop references, which need the state from mLife to release
    // their registry slots; so it turns null only afterwards.
    lua_close(mLua);
    *mLife = nullptr;
}

void ScriptMachine::AddModule(const char* name, lua_CFunction open)
{
    luaL_getsubtable(mLua, LUA_REGISTRYINDEX, LUA_PRELOAD_TABLE);
    lua_pushcfunction(mLua, open);
    lua_setfield(mLua, -2, name);
    lua_pop(mLua, 1);
}

std::shared_ptr<lua_State* const> ScriptMachine::LifeOf(lua_State* lua)
{
    return Of(lua).mLife;
}

ScriptMachine& ScriptMachine::Of(lua_State* lua)
{
    return **static_cast<ScriptMachine**>(lua_getextraspace(lua));
}

ScriptFunction ScriptMachine::Load(std::string_view text, const std::string& name) const
{
    // Source only, since Lua does not verify bytecode. The "=" has messages show the chunk name as it is.
    const int status = luaL_loadbufferx(mLua, text.data(), text.size(), ("=" + name).c_str(), "t");
    ScriptFunction chunk(mLua, -1);
    const std::string error = status == LUA_OK ? "" : lua_tostring(mLua, -1);
    lua_pop(mLua, 1);
    if (status != LUA_OK)
        throw ScriptError(error);
    return chunk;
}

ScriptTable ScriptMachine::Globals() const
{
    lua_pushglobaltable(mLua);
    ScriptTable globals(mLua, -1);
    lua_pop(mLua, 1);
    return globals;
}

int ScriptMachine::Search(lua_State* lua)
{
    auto name = ScriptArgument<std::string>(lua, 1);
    const Loader& loader = Of(lua).mLoader;
    const std::optional<std::string> text = loader ? loader(name) : std::nullopt;
    if (!text)
    {
        lua_pushfstring(lua, "no script '%s'", name.c_str());
        return 1;
    }
    Of(lua).Load(*text, name).Push(lua);
    // The name as the loader left it; `require` passes this second value on to the chunk as an
    // extra argument.
    lua_pushlstring(lua, name.data(), name.size());
    return 2;
}

} // namespace brigade
