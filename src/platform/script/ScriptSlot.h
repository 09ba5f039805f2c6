#pragma once

#include "core/Console.h"
#include "platform/script/ScriptEntry.h"
#include "platform/script/ScriptFunction.h"

#include <exception>
#include <functional>
#include <utility>

namespace brigade
{

template <class Signature>
class ScriptSlot;

/// A typed callback into a script: `ScriptSlot<void(int)> ShowPanel`. Calling it never throws: an empty slot does
/// nothing, an error is logged, and both return a default value.
template <class Result, class... Arguments>
class ScriptSlot<Result(Arguments...)>
{
public:
    ScriptSlot() = default;
    ScriptSlot(ScriptFunction function) : mFunction(std::move(function)) {}

    Result operator()(Arguments... arguments) const
    {
        try
        {
            if (mFunction)
                return mFunction.Call<Result>(arguments...);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, error.what());
        }
        return Result();
    }

    bool operator==(const ScriptSlot& other) const { return mFunction == other.mFunction; }

    explicit operator bool() const { return static_cast<bool>(mFunction); }
    const ScriptFunction& Function() const { return mFunction; }

private:
    ScriptFunction mFunction;
};

template <class Result, class... Arguments>
struct ScriptConversion<ScriptSlot<Result(Arguments...)>>
{
    using Slot = ScriptSlot<Result(Arguments...)>;

    static const char* Name() { return "function"; }
    static void Push(lua_State* lua, const Slot& slot) { slot.Function().Push(lua); }
    static bool Is(lua_State* lua, int index) { return ScriptConversion<ScriptFunction>::Is(lua, index); }
    static Slot Get(lua_State* lua, int index) { return ScriptFunction(lua, index); }
};

/// A script's function given to C++ code that knows nothing of scripts.
template <class Result, class... Arguments>
struct ScriptConversion<std::function<Result(Arguments...)>>
{
    static const char* Name() { return "function"; }
    static bool Is(lua_State* lua, int index) { return ScriptConversion<ScriptFunction>::Is(lua, index); }

    static std::function<Result(Arguments...)> Get(lua_State* lua, int index)
    {
        if (lua_isnoneornil(lua, index))
            return {};
        return ScriptSlot<Result(Arguments...)>(ScriptFunction(lua, index));
    }

    /// The other way. An empty callback is nil, and a script's function is itself again.
    static void Push(lua_State* lua, const std::function<Result(Arguments...)>& callback)
    {
        using Marshaller = ScriptMarshaller<std::function<Result(Arguments...)>, Arguments...>;
        if (const auto* const slot = callback.template target<ScriptSlot<Result(Arguments...)>>())
            slot->Function().Push(lua);
        else if (callback)
            PushScriptCallback(lua, [callback](lua_State* state) { return Marshaller::Call(state, &callback); });
        else
            lua_pushnil(lua);
    }
};

} // namespace brigade
