#pragma once

#include "platform/script/ScriptConversion.h"

#include <functional>
#include <tuple>

namespace brigade
{

/// The parameters of a bound function; for a method, the object is the first.
template <class Function>
struct ScriptSignature;

template <class R, class... P>
struct ScriptSignature<R (*)(P...)>
{
    using Parameters = std::tuple<P...>;
};

template <class R, class Object, class... P>
struct ScriptSignature<R (Object::*)(P...)> : ScriptSignature<R (*)(Object&, P...)>
{
};

template <class R, class Object, class... P>
struct ScriptSignature<R (Object::*)(P...) const> : ScriptSignature<R (*)(const Object&, P...)>
{
};

template <class Value, class Object>
struct ScriptSignature<Value Object::*>
{
    using Parameters = std::tuple<Object&>;
};

/// Decays a lambda to its function pointer.
template <auto Function>
constexpr auto ScriptCallable()
{
    if constexpr (std::is_class_v<decltype(Function)>)
        return +Function;
    else
        return Function;
}

/// A tag for a function's parameters: a null pointer to their tuple.
template <auto Function>
inline constexpr typename ScriptSignature<decltype(ScriptCallable<Function>())>::Parameters* ScriptParametersOf =
    nullptr;

/// How an argument reaches a parameter of type T.
template <class T>
using ScriptParameter = ScriptConversion<std::conditional_t<std::is_same_v<T, FP&>, FP&, std::remove_cvref_t<T>>>;

/// Ends the script's call with an error about one of its arguments.
[[noreturn]] void RefuseScriptArgument(lua_State* lua, int index, const char* expected);

/// Runs a bound function and translates its exceptions into Lua errors.
int RunForScript(lua_State* lua, lua_CFunction function);

template <class T>
decltype(auto) ScriptArgument(lua_State* lua, int index)
{
    if (!ScriptParameter<T>::Is(lua, index))
        RefuseScriptArgument(lua, index, ScriptParameter<T>::Name());
    return ScriptParameter<T>::Get(lua, index);
}

/// Pushes what a function returned: nothing, one value, or each value of a tuple.
template <class T>
int PushScriptResult(lua_State* lua, T&& result)
{
    ScriptConversion<std::remove_cvref_t<T>>::Push(lua, result);
    return 1;
}

template <class... T>
int PushScriptResult(lua_State* lua, std::tuple<T...>&& results)
{
    std::apply([&](const T&... each) { (ScriptConversion<T>::Push(lua, each), ...); }, results);
    return sizeof...(T);
}

template <auto Function, class... Parameters>
int CallForScript(lua_State* lua, std::tuple<Parameters...>*)
{
    return [&]<int... I>(std::integer_sequence<int, I...>)
    {
        const auto call = [&]() -> decltype(auto)
        { return std::invoke(ScriptCallable<Function>(), ScriptArgument<Parameters>(lua, I + 1)...); };
        if constexpr (std::is_void_v<decltype(call())>)
        {
            call();
            return 0;
        }
        else
            return PushScriptResult(lua, call());
    }
    (std::make_integer_sequence<int, sizeof...(Parameters)>());
}

template <class... Parameters>
bool SuitsScriptCall(lua_State* lua, std::tuple<Parameters...>*)
{
    int index = 0;
    return lua_gettop(lua) <= static_cast<int>(sizeof...(Parameters)) &&
           (ScriptParameter<Parameters>::Is(lua, ++index) && ...);
}

/// The lua_CFunction of bound functions. Of several overloads, the first that takes the arguments runs.
template <auto... Functions>
int ScriptEntry(lua_State* lua)
{
    return RunForScript(
        lua,
        [](lua_State* state)
        {
            if constexpr (sizeof...(Functions) == 1)
                return (CallForScript<Functions>(state, ScriptParametersOf<Functions>), ...);
            int results = 0;
            const bool found = ((SuitsScriptCall(state, ScriptParametersOf<Functions>) &&
                                 (results = CallForScript<Functions>(state, ScriptParametersOf<Functions>), true)) ||
                                ...);
            return found ? results : luaL_error(state, "no form of this function takes these arguments");
        });
}

} // namespace brigade
