#pragma once

#include "core/TypeName.h"
#include "platform/script/ScriptEntry.h"
#include "platform/script/ScriptMachine.h"
#include "platform/script/ScriptSlot.h"

#include <concepts>
#include <functional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

namespace brigade
{

template <class Signature>
struct ScriptMaker;

template <class T, class... Parameters>
struct ScriptMaker<T(Parameters...)>
{
    static T Make(Parameters... parameters) { return T{parameters...}; }
};

/// Reads and writes all fields of one type of a class.
template <class T, class Value>
struct ScriptField
{
    using Pointer = Value T::*;

    static int Write(lua_State* lua, const void* field)
    {
        T& object = ScriptArgument<T&>(lua, 1);
        object.**static_cast<const Pointer*>(field) = ScriptArgument<Value>(lua, 2);
        return 0;
    }

    // The member may be one of a base class that scripts do not know.
    template <auto Member>
    static int Getter(lua_State* lua)
    {
        return CallForScript(lua, Pointer(Member));
    }

    template <auto Member>
    static int Setter(lua_State* lua)
    {
        const Pointer field = Member;
        return RunForScript(lua, {ScriptOverload{&field, &Write}});
    }
};

template <auto Member>
consteval std::string_view ScriptNameOf()
{
    constexpr std::string_view name = MemberName<Member>();
    return name.substr(name.rfind(':') + 1);
}

/// Selects an overload: `Pick<FP(FP, FP)>(&FPMath::Max)`, `Pick<void() const>(&Pot::Close)`.
template <class Signature>
constexpr Signature* Pick(Signature* function)
{
    return function;
}
template <class Signature, class Object>
constexpr auto Pick(Signature Object::*method)
{
    return method;
}

template <auto Function>
using ScriptParameterList = typename ScriptMarshallerOf<decltype(Function)>::ParameterList;

template <class T, auto Function, class... Parameters>
decltype(auto) CallWithoutObject(const T& /*object*/, Parameters... parameters)
{
    return std::invoke(Function, std::forward<Parameters>(parameters)...);
}

/// For a function of the class T itself: one that its objects can have too.
template <class T, auto Function>
constexpr auto AsMethod()
{
    return []<class... Parameters>(std::type_identity<std::tuple<Parameters...>>)
    { return &CallWithoutObject<T, Function, Parameters...>; }(std::type_identity<ScriptParameterList<Function>>());
}

/// Binds a C++ class under a global name:
///
///     ScriptType<AudioSource, Component>(scripts, "AudioSource")
///         .Methods<&AudioSource::Play, &AudioSource::Stop>()
///         .Property<&AudioSource::Volume, &AudioSource::SetVolume>("volume");
///
/// What is named in the plural keeps its C++ name. Any function can be a method if its first parameter is the object. A
/// base class is described before those that derive from it; these take over all it has.
template <class T, class Base = void>
class ScriptType
{
public:
    ScriptType(ScriptMachine& scripts, const char* name) : mLua(scripts.Lua())
    {
        if constexpr (std::is_void_v<Base>)
            ScriptClassOf<T>.Describe(name, nullptr, {});
        else
            ScriptClassOf<T>.Describe(name, &ScriptClassOf<Base>, {&Up, &Down});
        ScriptClassOf<T>.Open(mLua, ScriptMustRelease<T>);

        // Objects with a holder travel by pointer, all others as copies.
        if constexpr (ScriptHeld<T>)
            RegisterPusher<T*>();
        else if constexpr (std::copy_constructible<T>)
        {
            RegisterPusher<T>();
            if constexpr (std::equality_comparable<T>)
                Add(ScriptClass::Members::Operators, "__eq", &AreEqual);
        }
    }

    /// Adds to a class that is bound already. Classes that were derived from it before do not get the additions.
    explicit ScriptType(ScriptMachine& scripts) : mLua(scripts.Lua()) {}

    /// The constructors: `Constructor<Vector3(), Vector3(float, float, float)>()` allows `Vector3(1, 2, 3)`.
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

    /// What scripts call on an object: `source:Play()`.
    template <auto... Each>
    ScriptType& Methods()
    {
        return (Add(ScriptClass::Members::Methods, ScriptNameOf<Each>(), &ScriptEntry<Each>), ...);
    }

    /// One method. Of several overloads, each call runs the first that takes its arguments.
    template <auto... Overloads>
    ScriptType& Method(std::string_view name)
    {
        return Add(ScriptClass::Members::Methods, name, &ScriptEntry<Overloads...>);
    }

    /// What scripts call on the class: `AudioSource.Find("bell")`.
    template <auto... Each>
    ScriptType& Functions()
    {
        return (Add(ScriptClass::Members::Functions, ScriptNameOf<Each>(), &ScriptEntry<Each>), ...);
    }

    template <auto... Overloads>
    ScriptType& Function(std::string_view name)
    {
        return Add(ScriptClass::Members::Functions, name, &ScriptEntry<Overloads...>);
    }

    /// A metamethod, such as "__add".
    template <auto... Overloads>
    ScriptType& Operator(std::string_view name)
    {
        return Add(ScriptClass::Members::Operators, name, &ScriptEntry<Overloads...>);
    }

    /// Fields of the objects. Scripts can write them unless they are constant.
    template <auto... Members>
    ScriptType& Fields()
    {
        return (Field<Members>(ScriptNameOf<Members>()), ...);
    }

    template <auto Member>
    ScriptType& Field(std::string_view name)
    {
        using Value = std::remove_reference_t<decltype(std::declval<T&>().*Member)>;
        using Access = ScriptField<T, Value>;
        if constexpr (!std::is_const_v<Value>)
            Add(ScriptClass::Members::Setters, name, &Access::template Setter<Member>);
        return Add(ScriptClass::Members::Getters, name, &Access::template Getter<Member>);
    }

    /// Variables of the class itself, which scripts read and write.
    template <auto*... Each>
    ScriptType& Variables()
    {
        return (Property<&ReadConstant<Each>, &WriteVariable<Each>>(ScriptNameOf<Each>()), ...);
    }

    /// A value that is read through one function and written through another, if there is one.
    template <auto Get, auto Set = nullptr>
    ScriptType& Property(std::string_view name)
    {
        constexpr bool ofClass = ScriptMarshallerOf<decltype(Get)>::Arity == 0;
        Add(ofClass ? ScriptClass::Members::ClassGetters : ScriptClass::Members::Getters, name, &ScriptEntry<Get>);
        if constexpr (!std::is_null_pointer_v<decltype(Set)>)
            Add(ofClass ? ScriptClass::Members::ClassSetters : ScriptClass::Members::Setters, name, &ScriptEntry<Set>);
        return *this;
    }

    /// A value of the objects that scripts can only write.
    template <auto Set>
    ScriptType& Setter(std::string_view name)
    {
        return Add(ScriptClass::Members::Setters, name, &ScriptEntry<Set>);
    }

    /// Values of the class itself that never change. Each read gives a copy.
    template <const auto*... Values>
    ScriptType& Constants()
    {
        return (Property<&ReadConstant<Values>>(ScriptNameOf<Values>()), ...);
    }

    /// Makes the objects lists: scripts ask for their length with `#object` and for their elements, from 1, with
    /// `object[1]`, and walk them with `ipairs` or `pairs`.
    template <auto Length, auto Get>
    ScriptType& List()
    {
        Operator<Length>("__len");
        Add(ScriptClass::Members::Operators, "__pairs", &ScriptClass::PairsOfList);
        return Add(ScriptClass::Members::Getters, ScriptClass::Element, &ScriptEntry<Get>);
    }

private:
    /// Lua asks for any two objects, so one of another class is unequal and no error.
    static int AreEqual(lua_State* lua)
    {
        const T* const a = ScriptBox::Find<T>(lua, 1);
        const T* const b = ScriptBox::Find<T>(lua, 2);
        return PushScriptResult(lua, a && b && *a == *b);
    }

    static void* Up(void* object) { return static_cast<Base*>(static_cast<T*>(object)); }

    static void* Down(void* object)
    {
        if constexpr (std::is_polymorphic_v<Base>)
            return dynamic_cast<T*>(static_cast<Base*>(object));
        else
            return static_cast<T*>(static_cast<Base*>(object));
    }

    template <class Value>
    static void RegisterPusher()
    {
        ScriptClass::RegisterPusher(typeid(Value), [](lua_State* lua, const void* value)
                                    { ScriptConversion<Value>::Push(lua, *static_cast<const Value*>(value)); });
    }

    template <auto* Value>
    static auto ReadConstant()
    {
        return *Value;
    }

    template <auto* Variable>
    static void WriteVariable(const std::remove_pointer_t<decltype(Variable)>& value)
    {
        *Variable = value;
    }

    ScriptType& Add(ScriptClass::Members where, std::string_view name, lua_CFunction function)
    {
        ScriptClassOf<T>.Add(mLua, where, name, function);
        return *this;
    }

    lua_State* const mLua;
};

} // namespace brigade
