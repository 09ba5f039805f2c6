#pragma once

#include "core/TypeName.h"

#include <lua.hpp>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace brigade
{

/// The binding of a C++ class. There is one for each class, compared by address; ScriptType fills it.
class ScriptClass
{
public:
    /// The member tables of a class.
    enum class Members
    {
        Operators, ///< metamethods
        Methods,
        Getters, ///< of the objects' properties
        Setters,
        Functions, ///< of the class itself
        ClassGetters,
        ClassSetters
    };

    /// The name among the getters of what reads `object[3]`.
    static constexpr const char* Element = "[]";

    /// The __pairs metamethod of lists, which makes `pairs` go like `ipairs`.
    static int PairsOfList(lua_State* lua);

    /// `typeName` is the class's name in C++.
    explicit ScriptClass(std::string_view typeName);

    /// The classes that some binding takes or gives, but that are not open in this machine: calls with them fail.
    static std::vector<std::string_view> Unbound(lua_State* lua);

    const char* Name() const { return mName; }

    /// The name of the class whose global is at a stack index; null for any other value.
    static const char* NameOf(lua_State* lua, int index);

    /// The casts to and from the base class. `down` gives null for an object that is not of the class.
    struct Casts
    {
        void* (*up)(void* object) = nullptr;
        void* (*down)(void* object) = nullptr;
    };

    /// Sets what all Lua states share.
    void Describe(const char* name, ScriptClass* base, Casts casts);

    /// Makes the class a global of a machine, with all that its base class has there.
    void Open(lua_State* lua, bool mustRelease) const;

    /// Adds a member to the class, in a machine where it is open.
    void Add(lua_State* lua, Members where, std::string_view name, lua_CFunction function) const;

    /// Has scripts make objects by calling the class. The class itself is the first argument.
    void SetConstructor(lua_State* lua, lua_CFunction function) const;

    /// Pushes the metatable of the class's objects; throws when the class is not open in this machine.
    void PushMetatable(lua_State* lua) const;

    /// Upcast; null when this class does not derive from the base.
    void* Up(void* object, const ScriptClass& base) const;

    /// Downcast from a base class.
    void* Down(void* object, const ScriptClass& base) const;

    /// The most derived bound class of the object, starting from this one.
    const ScriptClass& Nearest(void* object, const std::type_info& exactType) const;

    using Pusher = void (*)(lua_State* lua, const void* value);

    /// Pushes a value whose type is only known at run time; nil when scripts cannot have such values.
    static void PushAny(lua_State* lua, const std::type_info& type, const void* value);

    /// Tells PushAny how to push values of a type.
    static void RegisterPusher(const std::type_info& type, Pusher pusher);

private:
    const std::string_view mTypeName;
    const char* mName = nullptr;
    const ScriptClass* mBase = nullptr;
    Casts mCasts;
    std::vector<const ScriptClass*> mDerived;

    /// Caches Nearest, until another class is described.
    mutable std::unordered_map<std::type_index, const ScriptClass*> mNearest;
};

template <class T>
inline ScriptClass ScriptClassOf{TypeName<T>()};

} // namespace brigade
