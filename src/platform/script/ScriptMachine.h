#pragma once

#include "platform/script/ScriptTable.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace brigade
{

/// A Lua state, for the main thread. ScriptType binds what scripts can call. Their values are held in a ScriptSlot,
/// ScriptFunction or ScriptTable, which may outlive the machine.
class ScriptMachine
{
public:
    ScriptMachine();
    ~ScriptMachine();
    ScriptMachine(const ScriptMachine&) = delete;
    ScriptMachine& operator=(const ScriptMachine&) = delete;

    /// Finds the text of a module, or nothing. It may change the module's name to the one that error messages show.
    using Loader = std::function<std::optional<std::string>(std::string& module)>;

    /// Adds a built-in module, which opens when a script first requires it.
    void AddModule(const char* name, lua_CFunction open);

    /// Has `require` ask the loader for what is not built in. It looks nowhere else.
    void SetLoader(Loader loader) { mLoader = std::move(loader); }

    /// Runs a script's text and returns its result; throws a ScriptError when it fails. The name is for error messages.
    template <class Result = void>
    Result Run(std::string_view text, const std::string& name)
    {
        return Load(text, name).Call<Result>();
    }

    /// A global value of the scripts. One that they do not define is nothing, or an error where a T cannot be nothing.
    template <class T>
    T Global(std::string_view name) const
    {
        try
        {
            return Globals().Get<T>(name);
        }
        catch (const ScriptError& error)
        {
            throw ScriptError(std::string(name) + ": " + error.what());
        }
    }

    template <class T>
    void SetGlobal(const char* name, const T& value)
    {
        lua_pushglobaltable(mLua);
        lua_pushstring(mLua, name);
        ScriptConversion<std::decay_t<T>>::Push(mLua, value);
        lua_rawset(mLua, -3);
        lua_pop(mLua, 1);
    }

    /// Gives scripts a global table of named numbers.
    void SetConstants(const char* name, const std::map<std::string, int>& constants) { SetGlobal(name, constants); }

    /// The main Lua thread.
    lua_State* Lua() const { return mLua; }

    /// A weak handle to the main thread of the machine that a script runs on; it turns null when the machine closes.
    static std::shared_ptr<lua_State* const> LifeOf(lua_State* lua);

private:
    static ScriptMachine& Of(lua_State* lua);

    ScriptFunction Load(std::string_view text, const std::string& name) const;
    ScriptTable Globals() const;

    /// The last entry of package.searchers.
    static int Search(lua_State* lua);

    lua_State* const mLua;
    const std::shared_ptr<lua_State*> mLife;
    Loader mLoader;
};

} // namespace brigade
