#pragma once

#include "battle/engine/SimulationScope.h"
#include "bindings/battle/BattleAccess.h"
#include "bindings/battle/BattleObjects.h"
#include "platform/script/ScriptType.h"

#include <algorithm>
#include <array>
#include <string>

namespace brigade
{

class Food;
class Order;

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

template <auto Function, class List, class... Parameters>
List FillList(Parameters... parameters)
{
    List list;
    std::invoke(Function, parameters..., list);
    return list;
}

/// For a function that fills the list in its last parameter: one that returns the list.
template <auto Function>
constexpr auto ReturningList()
{
    using Parameters = ScriptParameterList<Function>;
    constexpr size_t last = std::tuple_size_v<Parameters> - 1;
    using List = std::remove_reference_t<std::tuple_element_t<last, Parameters>>;
    return []<size_t... I>(std::index_sequence<I...>)
    {
        return &FillList<Function, List, std::tuple_element_t<I, Parameters>...>;
    }
    (std::make_index_sequence<last>());
}

template <class T>
T& Given(T& argument)
{
    return argument;
}
template <class T>
T Given(std::optional<T>& argument)
{
    return argument.value_or(nullptr);
}

template <auto Function, class... MayBeNil>
struct NilCaller
{
    template <class T>
    using Argument = std::conditional_t<(std::same_as<T, MayBeNil> || ...), std::optional<T>, T>;

    template <class... Parameters>
    static auto Call(Argument<Parameters>... arguments)
    {
        return std::invoke(Function, Given(arguments)...);
    }
};

/// For a function that knows what null means in the parameters of these types: one that takes nil there.
template <auto Function, class... MayBeNil>
constexpr auto AllowingNil()
{
    return []<class... Parameters>(std::type_identity<std::tuple<Parameters...>>) {
        return &NilCaller<Function, MayBeNil...>::template Call<Parameters...>;
    }(std::type_identity<ScriptParameterList<Function>>());
}

template <auto Search, class... Parameters>
std::tuple<bool, Order*> TellAndFind(Parameters... parameters)
{
    Order* const order = std::invoke(Search, parameters...);
    return {order != nullptr, order};
}

/// For a function that looks for the order which a dish fulfils: one that first returns whether there is any. Without a
/// dish there is none.
template <auto Search>
constexpr auto TellingWhether()
{
    constexpr auto search = AllowingNil<Search, const Food*>();
    return []<class... Parameters>(std::type_identity<std::tuple<Parameters...>>)
    { return &TellAndFind<search, Parameters...>; }(std::type_identity<ScriptParameterList<search>>());
}

/// The place of a function's first truth value among its arguments, counted from 1.
template <auto Function>
constexpr int FirstFlag()
{
    return []<class... Parameters>(std::type_identity<std::tuple<Parameters...>>)
    {
        constexpr std::array areFlags{std::same_as<Parameters, bool>...};
        return static_cast<int>(std::ranges::find(areFlags, true) - areFlags.begin()) + 1;
    }(std::type_identity<ScriptParameterList<Function>>());
}

/// A script's callback that the battle keeps. It runs as part of the simulation, like ScriptedObject::Call.
template <class Result, class... Arguments>
std::function<Result(Arguments...)> InSimulation(ScriptSlot<Result(Arguments...)> callback)
{
    if (!callback)
        return {};
    return [callback = std::move(callback)](Arguments... arguments)
    {
        const SimulationScope simulation = SimulationScope::WhereAllowed();
        return callback(arguments...);
    };
}

/// Binds a class of the battle like ScriptType, with each member marked as one of the kinds of BattleAccess. A function
/// whose first parameter is a reference to the object becomes a method, any other a function of the class, which its
/// objects have too.
/// `Changing` is the access of its commands and setters.
template <class T, class Base = void, auto Changing = &BattleAccess::Command>
class BattleType
{
public:
    BattleType(ScriptMachine& scripts, const char* name) : mLua(scripts.Lua())
    {
        ScriptType<T, Base> type(scripts, name);
        if constexpr (ScriptManager<T>)
            type.template Property<&T::Instance>("Instance");
        if constexpr (BattleObject<T> && std::is_void_v<Base>)
            ScriptClassOf<T>.Add(mLua, Members::Methods, "IsNull", &IsNull);
    }

    /// Calling the class calls this function.
    template <auto... Overloads>
    BattleType& Constructor()
    {
        ScriptClassOf<T>.SetConstructor(mLua,
                                        [](lua_State* lua)
                                        {
                                            lua_remove(lua, 1);
                                            return ScriptEntry<Overloads...>(lua);
                                        });
        return *this;
    }

    template <auto... Each>
    BattleType& Queries()
    {
        return (Query<Each>(ScriptNameOf<Each>()), ...);
    }

    /// Queries that fill a list; scripts get it as the result.
    template <auto... Each>
    BattleType& Lists()
    {
        return (Query<ReturningList<Each>()>(ScriptNameOf<Each>()), ...);
    }

    /// Queries for the order that a dish fulfils; scripts get whether there is one, and the order.
    template <auto... Each>
    BattleType& Checks()
    {
        return (Query<TellingWhether<Each>()>(ScriptNameOf<Each>()), ...);
    }

    template <auto... Each>
    BattleType& Commands()
    {
        return (Command<Each>(ScriptNameOf<Each>()), ...);
    }

    /// Commands whose first truth value tells whether they act, or only ask whether they could.
    template <auto... Each>
    BattleType& Attempts()
    {
        return (Attempt<Each>(ScriptNameOf<Each>()), ...);
    }

    template <auto... Each>
    BattleType& Drivers()
    {
        return (AddFunction<&BattleAccess::Driver, Each>(ScriptNameOf<Each>()), ...);
    }

    template <auto... Each>
    BattleType& Controls()
    {
        return (Control<Each>(ScriptNameOf<Each>()), ...);
    }

    template <auto First, auto... Others>
    BattleType& Query(std::string_view name)
    {
        return AddFunction<&BattleAccess::Query, First, Others...>(name);
    }

    template <auto First, auto... Others>
    BattleType& Command(std::string_view name)
    {
        return AddFunction<Changing, First, Others...>(name);
    }

    template <auto Function>
    BattleType& Attempt(std::string_view name)
    {
        return AddFunction<&BattleAccess::Attempt, Function>(name);
    }

    template <auto First, auto... Others>
    BattleType& Control(std::string_view name)
    {
        return AddFunction<&BattleAccess::Control, First, Others...>(name);
    }

    /// Read-only properties, named like their getters without "Get".
    template <auto... Getters>
    BattleType& Values()
    {
        return (Value<Getters>(), ...);
    }

    /// A property; writing it is a command, unless another access is given.
    template <auto Get, auto Set = nullptr, auto Access = Changing>
    BattleType& Value(std::string_view name = {})
    {
        if (name.empty())
            name = ScriptNameOf<Get>().substr(ScriptNameOf<Get>().starts_with("Get") ? 3 : 0);
        Add(Members::Getters, name, &Entry<&BattleAccess::Query, Get>);
        if constexpr (!TakesObject<Get>())
            Add(Members::ClassGetters, name, &Entry<&BattleAccess::Query, Get>);
        if constexpr (!std::is_null_pointer_v<decltype(Set)>)
            Add(TakesObject<Get>() ? Members::Setters : Members::ClassSetters, name, &Entry<Access, Set>);
        return *this;
    }

    /// A property that the interface may write.
    template <auto Get, auto Set>
    BattleType& Switch(std::string_view name = {})
    {
        return Value<Get, Set, &BattleAccess::Control>(name);
    }

    template <auto... Each>
    BattleType& Fields()
    {
        return (Value<Each, ScriptFieldSetter<Each>(Each)>(), ...);
    }

private:
    using Members = ScriptClass::Members;

    template <auto Access, auto... Functions>
    static int Entry(lua_State* lua)
    {
        if constexpr (std::same_as<decltype(Access), decltype(&BattleAccess::Attempt)>)
            return Access(lua, &ScriptEntry<Functions...>, FirstFlag<Functions...>());
        else
            return Access(lua, &ScriptEntry<Functions...>);
    }

    static int IsNull(lua_State* lua)
    {
        lua_pushboolean(lua, !ScriptBox::Find<T>(lua, 1));
        return 1;
    }

    template <auto Function>
    static constexpr bool TakesObject()
    {
        using Parameters = ScriptParameterList<Function>;
        if constexpr (std::tuple_size_v<Parameters> == 0)
            return false;
        else
            return std::is_base_of_v<std::remove_cvref_t<std::tuple_element_t<0, Parameters>>, T>;
    }

    template <auto Access, auto First, auto... Others>
    BattleType& AddFunction(std::string_view name)
    {
        if constexpr (TakesObject<First>())
            return Add(Members::Methods, name, &Entry<Access, First, Others...>);
        else
            return Add(Members::Methods, name, &Entry<Access, AsMethod<T, First>(), AsMethod<T, Others>()...>)
                .Add(Members::Functions, name, &Entry<Access, First, Others...>);
    }

    BattleType& Add(Members where, std::string_view name, lua_CFunction function)
    {
        ScriptClassOf<T>.Add(mLua, where, name, function);
        return *this;
    }

    lua_State* const mLua;
};

// The rooms of the battle's bindings, in the order in which BindBattle calls them.

void BindBattleEnumerations(ScriptMachine& scripts);
void BindEngine(ScriptMachine& scripts);
void BindEntities(ScriptMachine& scripts);
void BindKitchen(ScriptMachine& scripts);
void BindOrders(ScriptMachine& scripts);
void BindStages(ScriptMachine& scripts);
void BindProperties(ScriptMachine& scripts);
void BindMap(ScriptMachine& scripts);
void BindStatistics(ScriptMachine& scripts);

} // namespace brigade
