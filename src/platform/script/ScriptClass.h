#pragma once

#include <lua.hpp>
#include <string_view>
#include <typeinfo>

namespace brigade
{

/// What is known of a C++ class that scripts can use. There is one of it for each class, known by its address;
/// ScriptType fills it.
class ScriptClass
{
public:
    /// Where a class keeps what scripts find in it.
    enum class Members
    {
        Operators, ///< of its objects, by the scripts' names for them
        Methods,
        Getters, ///< of the objects' properties
        Setters,
        Functions, ///< of the class itself
        ClassGetters,
        ClassSetters
    };

    /// The name among the getters of what reads `object[3]`.
    static constexpr const char* Element = "[]";

    const char* Name() const { return mName; }

    /// Sets what does not change from machine to machine: the name, and the base class with the way there.
    void Describe(const char* name, const ScriptClass* base, void* (*toBase)(void* object));

    /// Makes the class a global of a machine, with all that its base class has there.
    void Open(lua_State* lua, bool mustRelease) const;

    /// Adds a member to the class, in a machine where it is open.
    void Add(lua_State* lua, Members where, std::string_view name, lua_CFunction function) const;

    /// Has scripts make objects by calling the class. The class itself is the first argument.
    void SetConstructor(lua_State* lua, lua_CFunction function) const;

    /// Pushes the metatable of the class's objects; throws when the class is not open in this machine.
    void PushMetatable(lua_State* lua) const;

    /// The object as one of another class; null when this class does not derive from it.
    void* Cast(void* object, const ScriptClass& wanted) const;

    /// The description of an object's exact class; null when scripts know no such class.
    static const ScriptClass* Find(const std::type_info& type);

    /// Makes the class known to Find.
    void Enlist(const std::type_info& type) const;

    using Pusher = void (*)(lua_State* lua, const void* value);

    /// Pushes a value whose type is only known at run time; nil when scripts cannot have such values.
    static void PushAny(lua_State* lua, const std::type_info& type, const void* value);

    /// Tells PushAny how to push values of a type.
    static void EnlistPusher(const std::type_info& type, Pusher pusher);

private:
    const char* mName = nullptr;
    const ScriptClass* mBase = nullptr;
    void* (*mToBase)(void* object) = nullptr;
};

template <class T>
inline ScriptClass ScriptClassOf;

} // namespace brigade
