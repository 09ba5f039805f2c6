#pragma once

#include "platform/script/ScriptConversion.h"
#include "platform/script/ScriptError.h"
#include "platform/script/ScriptReference.h"

#include <functional>

namespace brigade
{

/// One protected call into a script: push the function and its arguments, run it, read the results. Restores the stack.
class ScriptCall
{
public:
    /// Throws a ScriptError when there is no machine.
    explicit ScriptCall(lua_State* lua);

    ~ScriptCall() { lua_settop(mLua, mTop); }
    ScriptCall(const ScriptCall&) = delete;
    ScriptCall& operator=(const ScriptCall&) = delete;

    /// Calls the function that was pushed first; throws what goes wrong in it as a ScriptError.
    void Run(int results);

    /// The single result, which must suit a T.
    template <class T>
    T Result() const
    {
        static_assert(!std::same_as<T, std::string_view>, "the text ends with the call");
        if (!ScriptValueFits<ScriptConversion<T>>(mLua, -1))
            Refuse(ScriptConversion<T>::Name());
        return ScriptConversion<T>::Get(mLua, -1);
    }

private:
    [[noreturn]] void Refuse(const char* expected) const;

    lua_State* mLua;
    int mTop;
};

/// A script's function. See ScriptSlot for calls whose errors nobody waits for.
class ScriptFunction : public ScriptReference
{
public:
    using ScriptReference::ScriptReference;

    /// Calls the function; throws a ScriptError when it fails, or when there is none.
    template <class Result = void, class... Arguments>
    Result Call(const Arguments&... arguments) const
    {
        lua_State* const lua = Lua();
        ScriptCall call(lua);
        Push(lua);
        (ScriptConversion<std::decay_t<Arguments>>::Push(lua, arguments), ...);
        call.Run(std::is_void_v<Result> ? 0 : 1);
        if constexpr (!std::is_void_v<Result>)
            return call.Result<Result>();
    }
};

/// Pushes a Lua function that calls the callback, which is like a lua_CFunction.
void PushScriptCallback(lua_State* lua, std::function<int(lua_State*)> callback);

template <class T>
struct ScriptReferenceConversion
{
    static void Push(lua_State* lua, const T& reference) { reference.Push(lua); }
    static T Get(lua_State* lua, int index) { return T(lua, index); }
};

/// Nil is no function.
template <>
struct ScriptConversion<ScriptFunction> : ScriptReferenceConversion<ScriptFunction>
{
    static const char* Name() { return "function"; }
    static bool Is(lua_State* lua, int index) { return lua_isfunction(lua, index) || lua_isnoneornil(lua, index); }
};

} // namespace brigade
