#pragma once

#include "platform/script/ScriptConversion.h"

#include <functional>
#include <initializer_list>
#include <tuple>

namespace brigade
{

/// How an argument reaches a parameter of type T.
template <class T>
using ScriptParameter = ScriptConversion<std::conditional_t<std::is_same_v<T, FP&>, FP&, std::remove_cvref_t<T>>>;

/// Ends the script's call with an error about one of its arguments.
[[noreturn]] void RefuseScriptArgument(lua_State* lua, int index, const char* expected);

/// Runs a bound function and translates its exceptions into Lua errors.
int RunForScript(lua_State* lua, lua_CFunction function);

/// A bound function with its type erased.
struct ScriptOverload
{
    const void* function;
    int (*call)(lua_State* lua, const void* function);

    /// Whether the arguments suit it; null for one that is alone. Loosely, a number may have a fraction too many, and
    /// the last ones may be missing; but it is never a text, since overloads differ in that.
    bool (*takes)(lua_State* lua, bool loosely) = nullptr;
};

/// The same for the first overload that takes the arguments, or else for the first that takes them loosely.
int RunForScript(lua_State* lua, std::initializer_list<ScriptOverload> overloads);

template <class T>
decltype(auto) ScriptArgument(lua_State* lua, int index)
{
    if (!ScriptValueFits<ScriptParameter<T>>(lua, index))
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

/// Marshals the calls of all functions of one type, so that it is not compiled again for each of them.
template <class Function, class... Parameters>
struct ScriptMarshaller
{
    using ParameterList = std::tuple<Parameters...>;
    static constexpr int Arity = sizeof...(Parameters);

    static bool Takes(lua_State* lua, [[maybe_unused]] bool loosely)
    {
        [[maybe_unused]] int index = 0;
        return lua_gettop(lua) <= Arity && (TakesOne<Parameters>(lua, ++index, loosely) && ...);
    }

    template <class Parameter>
    static bool TakesOne(lua_State* lua, int index, bool loosely)
    {
        using Value = std::remove_cvref_t<Parameter>;
        constexpr bool isNumber = std::is_enum_v<Value> || (std::is_arithmetic_v<Value> && !std::same_as<Value, bool>);
        const int given = lua_type(lua, index);
        if (isNumber && loosely && (given == LUA_TNUMBER || given == LUA_TNONE))
            return ScriptValueFits<ScriptParameter<Parameter>>(lua, index);
        return ScriptParameter<Parameter>::Is(lua, index);
    }

    static int Call(lua_State* lua, const void* function)
    {
        return Invoke(lua, *static_cast<const Function*>(function), std::make_integer_sequence<int, Arity>());
    }

    template <int... I>
    static int Invoke([[maybe_unused]] lua_State* lua, const Function& function, std::integer_sequence<int, I...>)
    {
        if constexpr (std::is_void_v<std::invoke_result_t<Function, Parameters...>>)
        {
            std::invoke(function, ScriptArgument<Parameters>(lua, I + 1)...);
            return 0;
        }
        else
            return PushScriptResult(lua, std::invoke(function, ScriptArgument<Parameters>(lua, I + 1)...));
    }
};

// The marshaller of a function; for a method or a field, the object is the first parameter.
template <class R, class... P>
ScriptMarshaller<R (*)(P...), P...> ScriptMarshallerFor(R (*)(P...));
template <class R, class Object, class... P>
ScriptMarshaller<R (Object::*)(P...), Object&, P...> ScriptMarshallerFor(R (Object::*)(P...));
template <class R, class Object, class... P>
ScriptMarshaller<R (Object::*)(P...) const, const Object&, P...> ScriptMarshallerFor(R (Object::*)(P...) const);
template <class Value, class Object>
requires std::is_object_v<Value> ScriptMarshaller<Value Object::*, Object&> ScriptMarshallerFor(Value Object::*);

/// Decays a lambda to its function pointer.
template <class Function>
constexpr auto ScriptCallable(Function function)
{
    if constexpr (std::is_class_v<Function>)
        return +function;
    else
        return function;
}

template <class Function>
using ScriptMarshallerOf = decltype(ScriptMarshallerFor(ScriptCallable(std::declval<Function>())));

template <class... Functions>
int CallForScript(lua_State* lua, Functions... functions)
{
    if constexpr (sizeof...(Functions) == 1)
        return RunForScript(lua, {ScriptOverload{&functions, &ScriptMarshallerOf<Functions>::Call}...});
    else
        return RunForScript(lua, {ScriptOverload{&functions, &ScriptMarshallerOf<Functions>::Call,
                                                 &ScriptMarshallerOf<Functions>::Takes}...});
}

/// The lua_CFunction of bound functions. Of several overloads, the first that takes the arguments runs.
template <auto... Functions>
int ScriptEntry(lua_State* lua)
{
    return CallForScript(lua, ScriptCallable(Functions)...);
}

} // namespace brigade
