#pragma once

#include "platform/script/ScriptEntry.h"
#include "platform/script/ScriptMachine.h"

#include <string_view>
#include <type_traits>

namespace brigade
{

template <class Signature>
struct ScriptMaker;

template <class T, class... Parameters>
struct ScriptMaker<T(Parameters...)>
{
    static T Make(Parameters... parameters) { return T{parameters...}; }
};

template <auto Member, class Object, class Value>
void SetScriptField(Object& object, const Value& value)
{
    object.*Member = value;
}

template <auto Member, class Object, class Value>
constexpr auto ScriptFieldSetter(Value Object::*)
{
    return &SetScriptField<Member, Object, Value>;
}

/// Tells scripts about a C++ class, under a global name:
///
///     ScriptType<AudioSource, Component>(scripts, "AudioSource")
///         .Method<&AudioSource::Play>("Play")
///         .Property<&AudioSource::Volume, &AudioSource::SetVolume>("volume");
///
/// A base class is described before those that derive from it; these take over all it has. Any function can be a method
/// if its first parameter is the object; one that needs no object is called on the class: `AudioSource.Find("bell")`.
template <class T, class Base = void>
class ScriptType
{
public:
    ScriptType(ScriptMachine& scripts, const char* name) : mLua(scripts.Lua())
    {
        if constexpr (std::is_void_v<Base>)
            ScriptClassOf<T>.Describe(name, nullptr, nullptr);
        else
            ScriptClassOf<T>.Describe(name, &ScriptClassOf<Base>,
                                      [](void* object) -> void*
                                      { return static_cast<Base*>(static_cast<T*>(object)); });
        if constexpr (std::is_polymorphic_v<T>)
            ScriptClassOf<T>.Enlist(typeid(T));
        ScriptClassOf<T>.Open(mLua);
    }

    /// A function. Of several, each call runs the first that takes its arguments.
    template <auto... Functions>
    ScriptType& Method(const char* name)
    {
        return Add(ScriptClass::Members::Functions, name, &ScriptEntry<Functions...>);
    }

    /// An operator of the objects, under the scripts' name for it, such as "__add".
    template <auto... Functions>
    ScriptType& Operator(const char* name)
    {
        return Add(ScriptClass::Members::Operators, name, &ScriptEntry<Functions...>);
    }

    /// A value that is read through one function and written through another, if there is one.
    template <auto Get, auto Set = nullptr>
    ScriptType& Property(const char* name)
    {
        constexpr bool ofClass = std::is_same_v<decltype(ScriptParametersOf<Get>), std::tuple<>* const>;
        Add(ofClass ? ScriptClass::Members::ClassGetters : ScriptClass::Members::Getters, name, &ScriptEntry<Get>);
        if constexpr (!std::is_null_pointer_v<decltype(Set)>)
            Add(ofClass ? ScriptClass::Members::ClassSetters : ScriptClass::Members::Setters, name, &ScriptEntry<Set>);
        return *this;
    }

    /// A field of the objects. Scripts can write it unless it is constant.
    template <auto Member>
    ScriptType& Field(const char* name)
    {
        if constexpr (std::is_const_v<std::remove_reference_t<decltype(std::declval<T&>().*Member)>>)
            return Property<Member>(name);
        else
            return Property<Member, ScriptFieldSetter<Member>(Member)>(name);
    }

    /// A value of the class itself that nobody changes. Each read gives a copy.
    template <const auto* Value>
    ScriptType& Constant(const char* name)
    {
        return Property<[] { return *Value; }>(name);
    }

    /// Ways to make a T: `Constructor<Vector3(), Vector3(float, float, float)>()` allows `Vector3(1, 2, 3)`.
    template <class... Signatures>
    ScriptType& Constructor()
    {
        ScriptClassOf<T>.SetConstructor(mLua,
                                        [](lua_State* lua)
                                        {
                                            lua_remove(lua, 1);
                                            return ScriptEntry<&ScriptMaker<Signatures>::Make...>(lua);
                                        });
        return *this;
    }

private:
    ScriptType& Add(ScriptClass::Members where, const char* name, lua_CFunction function)
    {
        ScriptClassOf<T>.Add(mLua, where, name, function);
        return *this;
    }

    lua_State* const mLua;
};

} // namespace brigade
