#pragma once

#include "fixedpoint/FP.h"
#include "platform/script/ScriptBox.h"

#include <cmath>
#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace brigade
{

/// Marshals a type between C++ and Lua. `Is` tells whether a Lua value is a T, and `IsLike`, where there is one, what
/// else stands for a T when nothing else can be meant; only then may `Get` be called. `Name` is for error messages.
///
/// This general form is for the classes that ScriptType describes. Those with a ScriptHolder stay where they are; all
/// others are copied.
template <class T>
struct ScriptConversion
{
    static const char* Name() { return ScriptClassOf<T>.Name(); }

    static void Push(lua_State* lua, const T& value) requires(!ScriptHeld<T>)
    {
        ScriptBox::Push<ScriptCopy<T>>(lua, ScriptClassOf<T>, value);
    }

    static void Push(lua_State* lua, T& object) requires ScriptHeld<T> { ScriptConversion<T*>::Push(lua, &object); }

    static bool Is(lua_State* lua, int index) { return Find(lua, index) != nullptr; }
    static T& Get(lua_State* lua, int index) { return *Find(lua, index); }

    /// Null when there is no living T.
    static T* Find(lua_State* lua, int index) { return ScriptBox::Find<T>(lua, index); }
};

/// Whether scripts must now give exact values, as in a simulation that has to be the same everywhere.
inline bool (*ScriptsMustBeExact)() = [] { return false; };

/// Whether a value will do for the type of a conversion, by `Is` or `IsLike`.
template <class Conversion>
bool ScriptValueFits(lua_State* lua, int index)
{
    if (Conversion::Is(lua, index))
        return true;
    if constexpr (requires { Conversion::IsLike(lua, index); })
        return !ScriptsMustBeExact() && Conversion::IsLike(lua, index);
    else
        return false;
}

/// Nil and objects that are gone are null.
template <class T>
struct ScriptConversion<T*>
{
    static const char* Name() { return ScriptConversion<T>::Name(); }

    static void Push(lua_State* lua, T* object)
    {
        if (object)
            ScriptLink<T, typename ScriptHolder<T>::Type>::Push(lua, object, object);
        else
            lua_pushnil(lua);
    }

    static bool Is(lua_State* lua, int index)
    {
        if (lua_isnoneornil(lua, index))
            return true;
        const ScriptBox* const box = ScriptBox::At(lua, index);
        return box && (!box->Object() || box->As(ScriptClassOf<T>));
    }

    static T* Get(lua_State* lua, int index) { return ScriptConversion<T>::Find(lua, index); }
};

template <class T>
struct ScriptConversion<const T*> : ScriptConversion<T*>
{
};

template <class T>
struct ScriptConversion<Handle<T>> : ScriptConversion<T*>
{
    static void Push(lua_State* lua, const Handle<T>& handle) { ScriptConversion<T*>::Push(lua, handle.Get()); }
};

template <class T>
struct ScriptConversion<std::shared_ptr<T>>
{
    static const char* Name() { return ScriptConversion<T>::Name(); }

    static void Push(lua_State* lua, const std::shared_ptr<T>& object)
    {
        static_assert(ScriptMustRelease<T>, "such values are given as copies");
        if (object)
            ScriptLink<T, std::shared_ptr<T>>::Push(lua, object.get(), object);
        else
            lua_pushnil(lua);
    }

    static bool Is(lua_State* lua, int index)
    {
        if (lua_isnoneornil(lua, index))
            return true;
        const ScriptBox* const box = ScriptBox::At(lua, index);
        return box && box->Share() && box->As(ScriptClassOf<T>);
    }

    static std::shared_ptr<T> Get(lua_State* lua, int index)
    {
        T* const object = ScriptConversion<T>::Find(lua, index);
        return object ? std::shared_ptr<T>(ScriptBox::At(lua, index)->Share(), object) : nullptr;
    }
};

/// Nil is false. Any other value is like true, as in a condition.
template <>
struct ScriptConversion<bool>
{
    static const char* Name() { return "boolean"; }
    static void Push(lua_State* lua, bool value) { lua_pushboolean(lua, value); }
    static bool Is(lua_State* lua, int index) { return lua_isboolean(lua, index) || lua_isnoneornil(lua, index); }
    static bool IsLike(lua_State* /*lua*/, int /*index*/) { return true; }
    static bool Get(lua_State* lua, int index) { return lua_toboolean(lua, index); }
};

/// Integers; one that does not fit is refused, never truncated. Unsigned 64-bit numbers keep their bits. A fraction is
/// like its whole part, a text like the number that it reads as, and a missing last argument like 0.
template <std::integral T>
struct ScriptConversion<T>
{
    static const char* Name() { return "whole number"; }
    static void Push(lua_State* lua, T value) { lua_pushinteger(lua, static_cast<lua_Integer>(value)); }

    static bool Is(lua_State* lua, int index)
    {
        int isWhole = 0;
        const lua_Integer value = lua_tointegerx(lua, index, &isWhole);
        return isWhole && lua_type(lua, index) == LUA_TNUMBER && Fits(value);
    }

    static bool IsLike(lua_State* lua, int index)
    {
        const auto value = WholePart(lua, index);
        return lua_isnone(lua, index) || (value && Fits(*value));
    }

    static T Get(lua_State* lua, int index) { return static_cast<T>(WholePart(lua, index).value_or(0)); }

private:
    static bool Fits(lua_Integer value) { return sizeof(T) == 8 || std::in_range<T>(value); }

    static std::optional<lua_Integer> WholePart(lua_State* lua, int index)
    {
        int isNumber = 0;
        lua_Integer value = lua_tointegerx(lua, index, &isNumber);
        if (isNumber)
            return value;
        const lua_Number whole = std::trunc(lua_tonumberx(lua, index, &isNumber));
        return isNumber && lua_numbertointeger(whole, &value) ? std::optional(value) : std::nullopt;
    }
};

/// Scripts see enumerations as integers.
template <class T>
requires std::is_enum_v<T>
struct ScriptConversion<T>
{
    using Number = ScriptConversion<std::underlying_type_t<T>>;

    static const char* Name() { return Number::Name(); }
    static void Push(lua_State* lua, T value) { Number::Push(lua, static_cast<std::underlying_type_t<T>>(value)); }
    static bool Is(lua_State* lua, int index) { return Number::Is(lua, index); }
    static bool IsLike(lua_State* lua, int index) { return Number::IsLike(lua, index); }
    static T Get(lua_State* lua, int index) { return static_cast<T>(Number::Get(lua, index)); }
};

template <std::floating_point T>
struct ScriptConversion<T>
{
    static const char* Name() { return "number"; }
    static void Push(lua_State* lua, T value) { lua_pushnumber(lua, value); }
    static bool Is(lua_State* lua, int index) { return lua_type(lua, index) == LUA_TNUMBER; }
    static bool IsLike(lua_State* lua, int index) { return lua_isnone(lua, index) || lua_isnumber(lua, index); }
    static T Get(lua_State* lua, int index) { return static_cast<T>(lua_tonumber(lua, index)); }
};

/// An exact value: scripts may give an integer instead, but never one with a fraction.
template <>
struct ScriptConversion<FP>
{
    static const char* Name() { return "FP"; }
    static void Push(lua_State* lua, FP value) { ScriptBox::Push<ScriptCopy<FP>>(lua, ScriptClassOf<FP>, value); }

    static bool Is(lua_State* lua, int index)
    {
        return lua_isinteger(lua, index) ? ScriptConversion<int>::Is(lua, index)
                                         : ScriptBox::Find<FP>(lua, index) != nullptr;
    }

    static FP Get(lua_State* lua, int index)
    {
        return lua_isinteger(lua, index) ? FP(static_cast<int>(lua_tointeger(lua, index)))
                                         : *ScriptBox::Find<FP>(lua, index);
    }
};

/// An FP in-out parameter, which changes the script's own variable.
template <>
struct ScriptConversion<FP&>
{
    static const char* Name() { return "FP"; }
    static bool Is(lua_State* lua, int index) { return ScriptBox::Find<FP>(lua, index) != nullptr; }
    static FP& Get(lua_State* lua, int index) { return *ScriptBox::Find<FP>(lua, index); }
};

/// Strings and bytes; nil is the empty string. A view lasts as long as the call it was passed to. A number is like its
/// text, and a bound class like its name.
template <class T>
requires std::same_as<T, std::string> || std::same_as<T, std::string_view>
struct ScriptConversion<T>
{
    static const char* Name() { return "string"; }
    static void Push(lua_State* lua, std::string_view value) { lua_pushlstring(lua, value.data(), value.size()); }

    static bool Is(lua_State* lua, int index)
    {
        return lua_type(lua, index) == LUA_TSTRING || lua_isnoneornil(lua, index);
    }

    static bool IsLike(lua_State* lua, int index)
    {
        return lua_type(lua, index) == LUA_TNUMBER || ScriptClass::NameOf(lua, index);
    }

    static T Get(lua_State* lua, int index)
    {
        if (const char* const name = ScriptClass::NameOf(lua, index))
            return name;
        size_t size = 0;
        const char* const text = lua_tolstring(lua, index, &size);
        return T(text, size);
    }
};

template <>
struct ScriptConversion<const char*>
{
    static void Push(lua_State* lua, const char* value) { lua_pushstring(lua, value); }
};

/// Vectors are tables, copied both ways; nil is the empty vector.
template <class T>
struct ScriptConversion<std::vector<T>>
{
    static const char* Name() { return "table with fitting elements"; }

    static void Push(lua_State* lua, const std::vector<T>& values)
    {
        lua_createtable(lua, static_cast<int>(values.size()), 0);
        for (size_t i = 0; i < values.size(); ++i)
        {
            ScriptConversion<T>::Push(lua, values[i]);
            lua_rawseti(lua, -2, static_cast<lua_Integer>(i) + 1);
        }
    }

    static bool Is(lua_State* lua, int index) { return IsListOf(lua, index, &ScriptConversion<T>::Is); }

    static bool IsLike(lua_State* lua, int index)
    {
        return IsListOf(lua, index, &ScriptValueFits<ScriptConversion<T>>);
    }

    static std::vector<T> Get(lua_State* lua, int index)
    {
        std::vector<T> values;
        if (lua_isnoneornil(lua, index))
            return values;
        for (lua_Unsigned i = 1; i <= lua_rawlen(lua, index); ++i)
        {
            lua_rawgeti(lua, index, static_cast<lua_Integer>(i));
            values.push_back(ScriptConversion<T>::Get(lua, -1));
            lua_pop(lua, 1);
        }
        return values;
    }

private:
    static bool IsListOf(lua_State* lua, int index, bool (*isElement)(lua_State*, int))
    {
        if (lua_isnoneornil(lua, index))
            return true;
        if (!lua_istable(lua, index))
            return false;
        for (lua_Unsigned i = 1; i <= lua_rawlen(lua, index); ++i)
        {
            lua_rawgeti(lua, index, static_cast<lua_Integer>(i));
            const bool isOne = isElement(lua, -1);
            lua_pop(lua, 1);
            if (!isOne)
                return false;
        }
        return true;
    }
};

/// Maps are tables too.
template <class Key, class T>
struct ScriptConversion<std::map<Key, T>>
{
    static const char* Name() { return "table with fitting elements"; }

    static void Push(lua_State* lua, const std::map<Key, T>& values)
    {
        lua_createtable(lua, 0, static_cast<int>(values.size()));
        for (const auto& [key, value] : values)
        {
            ScriptConversion<Key>::Push(lua, key);
            ScriptConversion<T>::Push(lua, value);
            lua_rawset(lua, -3);
        }
    }

    static bool Is(lua_State* lua, int index)
    {
        return lua_isnoneornil(lua, index) ||
               (lua_istable(lua, index) &&
                ForEach(lua, index,
                        [&] { return ScriptConversion<Key>::Is(lua, -2) && ScriptConversion<T>::Is(lua, -1); }));
    }

    static std::map<Key, T> Get(lua_State* lua, int index)
    {
        std::map<Key, T> values;
        if (!lua_isnoneornil(lua, index))
            ForEach(lua, index,
                    [&]
                    {
                        values.emplace(ScriptConversion<Key>::Get(lua, -2), ScriptConversion<T>::Get(lua, -1));
                        return true;
                    });
        return values;
    }

private:
    /// Calls a function with each key and value on top of the stack, as long as it returns true.
    template <class Function>
    static bool ForEach(lua_State* lua, int index, const Function& function)
    {
        lua_pushvalue(lua, index);
        for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1))
        {
            if (function())
                continue;
            lua_pop(lua, 3);
            return false;
        }
        lua_pop(lua, 1);
        return true;
    }
};

template <class T>
struct ScriptConversion<std::optional<T>>
{
    static const char* Name() { return ScriptConversion<T>::Name(); }

    static void Push(lua_State* lua, const std::optional<T>& value)
    {
        if (value)
            ScriptConversion<T>::Push(lua, *value);
        else
            lua_pushnil(lua);
    }

    static bool Is(lua_State* lua, int index)
    {
        return lua_isnoneornil(lua, index) || ScriptConversion<T>::Is(lua, index);
    }

    static bool IsLike(lua_State* lua, int index) { return ScriptValueFits<ScriptConversion<T>>(lua, index); }

    static std::optional<T> Get(lua_State* lua, int index)
    {
        return lua_isnoneornil(lua, index) ? std::nullopt : std::optional<T>(ScriptConversion<T>::Get(lua, index));
    }
};

} // namespace brigade
