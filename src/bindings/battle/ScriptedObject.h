#pragma once

#include "battle/engine/SimulationScope.h"
#include "core/Console.h"
#include "platform/script/ScriptTable.h"

#include <exception>

namespace brigade
{

/// A script's table that stands behind an interface of the battle. Nothing here throws: a script's error is logged and
/// answers a default value, and so does, silently, a field that is nil.
class ScriptedObject
{
public:
    explicit ScriptedObject(ScriptTable table) : mTable(std::move(table)) {}

    const ScriptTable& Table() const { return mTable; }

    /// Calls `table:method(arguments...)`, as part of the simulation wherever the battle may change.
    template <class Result = void, class... Arguments>
    Result Call(std::string_view method, const Arguments&... arguments) const
    {
        const SimulationScope simulation = SimulationScope::WhereAllowed();
        return Ask<Result>(method, arguments...);
    }

    /// The same for a method that onlookers call too, on one client only: it stays in its caller's scope.
    template <class Result = void, class... Arguments>
    Result Ask(std::string_view method, const Arguments&... arguments) const
    {
        return Guarded<Result>(method,
                               [&] { return mTable.Get<ScriptFunction>(method).Call<Result>(mTable, arguments...); });
    }

    template <class T>
    T Read(std::string_view field) const
    {
        return Guarded<T>(field, [&] { return mTable.Get<std::optional<T>>(field).value_or(T()); });
    }

    void Write(std::string_view field, FP value) const
    {
        Guarded<void>(field,
                      [&]
                      {
                          lua_State* const lua = mTable.Lua();
                          ScriptCall call(lua);
                          lua_pushcfunction(lua, &SetField);
                          mTable.Push(lua);
                          ScriptConversion<std::string_view>::Push(lua, field);
                          ScriptConversion<FP>::Push(lua, value);
                          call.Run(0);
                      });
    }

private:
    static int SetField(lua_State* lua)
    {
        lua_settable(lua, 1);
        return 0;
    }

    template <class Result, class Action>
    Result Guarded(std::string_view member, const Action& action) const
    {
        try
        {
            if (mTable)
                return action();
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, std::string(member) + ": " + error.what());
        }
        return Result();
    }

    ScriptTable mTable;
};

} // namespace brigade
