/*
 * Builds, for one Lua state, the tables through which scripts reach a C++ class, and casts object
 * pointers along the chain of bound classes. Open makes a metatable for the objects and a global
 * for the class; the registry keeps the metatable under the address of the ScriptClass, where
 * PushMetatable finds it. Reads and writes then go through Read and Write, which look names up in
 * the member tables. Describe must come before Open, and a base class must be open first, because
 * Open copies what the base has at that moment.
 */
#include "platform/script/ScriptClass.h"

#include "platform/script/ScriptBox.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>

namespace brigade
{
namespace
{

std::unordered_map<std::type_index, ScriptClass::Pusher>& Pushers()
{
    static std::unordered_map<std::type_index, ScriptClass::Pusher> pushers;
    return pushers;
}

std::vector<const ScriptClass*>& AllClasses()
{
    // Made on first use, because the ScriptClassOf globals register themselves during static
    // initialization, whose order across files is not fixed.
    static std::vector<const ScriptClass*> classes;
    return classes;
}

/// Where the metatable of a class's objects keeps the members. Operators are in the metatable itself.
constexpr const char* MemberTables[] = {nullptr,     "methods",      "getters",     "setters",
                                        "functions", "classGetters", "classSetters"};

/// Where the metatable of a class's global keeps its name.
constexpr char ClassNameKey = 0;

/// The __index metamethod. Its upvalues are the functions and the getters.
int Read(lua_State* lua)
{
    lua_pushvalue(lua, 2);
    if (lua_rawget(lua, lua_upvalueindex(1)) != LUA_TNIL)
        return 1;

    // Integers are element indexes.
    const bool isElement = lua_isinteger(lua, 2);
    if (isElement)
        lua_pushstring(lua, ScriptClass::Element);
    else
        lua_pushvalue(lua, 2);
    lua_rawget(lua, lua_upvalueindex(2));
    const lua_CFunction get = lua_tocfunction(lua, -1);
    if (!get)
        return 1;
    // For `object[3]` the getter receives the object and 3; for `object.name` it receives the
    // object alone.
    lua_settop(lua, isElement ? 2 : 1);
    return get(lua);
}

/// The __newindex metamethod. Its upvalues are the setters, and whether they are static.
int Write(lua_State* lua)
{
    lua_pushvalue(lua, 2);
    lua_rawget(lua, lua_upvalueindex(1));
    const lua_CFunction set = lua_tocfunction(lua, -1);
    if (!set)
        return luaL_error(lua, "'%s' cannot be set", luaL_tolstring(lua, 2, nullptr));
    // Of object, key and value, the setter gets object and value. A static one gets the value
    // alone, so `Class.x = 5` leaves just 5.
    lua_settop(lua, 3);
    lua_remove(lua, 2);
    if (lua_toboolean(lua, lua_upvalueindex(2)))
        lua_remove(lua, 1);
    return set(lua);
}

/// Sets __index and __newindex of the metatable on top of the stack, from the member tables of the one at `from`.
void SetAccess(lua_State* lua, int from, const char* functions, const char* getters, const char* setters, bool ofClass)
{
    lua_getfield(lua, from, functions);
    lua_getfield(lua, from, getters);
    // The closure holds the tables themselves, not copies, so a member that Add puts in after Open
    // is found at once.
    lua_pushcclosure(lua, &Read, 2);
    lua_setfield(lua, -2, "__index");
    lua_getfield(lua, from, setters);
    lua_pushboolean(lua, ofClass);
    lua_pushcclosure(lua, &Write, 2);
    lua_setfield(lua, -2, "__newindex");
    // Scripts must not reach the tables behind a class.
    lua_pushboolean(lua, false);
    lua_setfield(lua, -2, "__metatable");
}

/// Copies the entries of the table on top of the stack into the one below it, and pops it.
void CopyEntries(lua_State* lua)
{
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1))
    {
        lua_pushvalue(lua, -2);
        lua_pushvalue(lua, -2);
        // The stack is now target, source, key, value, key, value, so -6 is the target. The first
        // key stays for lua_next, which needs it to go on.
        lua_rawset(lua, -6);
    }
    lua_pop(lua, 1);
}

} // namespace

ScriptClass::ScriptClass(std::string_view typeName) : mTypeName(typeName)
{
    AllClasses().push_back(this);
}

std::vector<std::string_view> ScriptClass::Unbound(lua_State* lua)
{
    std::vector<std::string_view> names;
    for (const ScriptClass* const type : AllClasses())
    {
        if (lua_rawgetp(lua, LUA_REGISTRYINDEX, type) != LUA_TTABLE)
            names.push_back(type->mTypeName);
        lua_pop(lua, 1);
    }
    return names;
}

void ScriptClass::Describe(const char* name, ScriptClass* base, Casts casts)
{
    mName = name;
    mCasts = casts;
    mBase = base;
    if (base && std::find(base->mDerived.begin(), base->mDerived.end(), this) == base->mDerived.end())
        base->mDerived.push_back(this);
    // Classes above may have cached a less derived answer. When C is described under B, and B
    // under A, A may still map the type of C to B, so both caches are emptied.
    for (const ScriptClass* above = base; above; above = above->mBase)
        above->mNearest.clear();
}

void ScriptClass::Open(lua_State* lua, bool mustRelease) const
{
    // The metatable of the objects, beginning with the operators of the base class.
    lua_newtable(lua);
    const int metatable = lua_gettop(lua);
    if (mBase)
    {
        mBase->PushMetatable(lua);
        CopyEntries(lua);
    }
    for (const char* const members : MemberTables)
    {
        if (!members)
            continue;
        lua_newtable(lua);
        if (mBase)
        {
            // The copied entries still point at the base's own member tables. Copying those into a
            // fresh table keeps later additions to this class out of the base.
            lua_getfield(lua, metatable, members);
            CopyEntries(lua);
        }
        lua_setfield(lua, metatable, members);
    }
    lua_pushstring(lua, mName);
    lua_setfield(lua, metatable, "__name");
    SetAccess(lua, metatable, "methods", "getters", "setters", false);
    ScriptBox::Mark(lua, mustRelease);

    // The class is the table of its functions, with a metatable for everything else.
    lua_getfield(lua, metatable, "functions");
    lua_newtable(lua);
    SetAccess(lua, metatable, "functions", "classGetters", "classSetters", true);
    lua_pushstring(lua, mName);
    lua_rawsetp(lua, -2, &ClassNameKey);
    lua_setmetatable(lua, -2);
    lua_pushglobaltable(lua);
    lua_insert(lua, -2);
    lua_pushstring(lua, mName);
    lua_insert(lua, -2);
    lua_rawset(lua, -3);
    lua_pop(lua, 1);

    lua_rawsetp(lua, LUA_REGISTRYINDEX, this);
}

int ScriptClass::PairsOfList(lua_State* lua)
{
    lua_pushcfunction(lua,
                      [](lua_State* state)
                      {
                          const lua_Integer index = luaL_checkinteger(state, 2) + 1;
                          lua_pushinteger(state, index);
                          // With one result Lua takes the nil on top, which ends the loop. A list
                          // of two gives 1 and 2, and stops when 3 reads as nil.
                          return lua_geti(state, 1, index) == LUA_TNIL ? 1 : 2;
                      });
    lua_pushvalue(lua, 1);
    lua_pushinteger(lua, 0);
    return 3;
}

const char* ScriptClass::NameOf(lua_State* lua, int index)
{
    if (!lua_istable(lua, index) || !lua_getmetatable(lua, index))
        return nullptr;
    lua_rawgetp(lua, -1, &ClassNameKey);
    const char* const name = lua_tostring(lua, -1);
    lua_pop(lua, 2);
    return name;
}

void ScriptClass::Add(lua_State* lua, Members where, std::string_view name, lua_CFunction function) const
{
    PushMetatable(lua);
    // Indexed by the enumerator, so MemberTables must keep the order of Members. For Operators the
    // metatable is pushed a second time, so that both cases pop two values at the end.
    const char* const members = MemberTables[static_cast<int>(where)];
    if (members)
        lua_getfield(lua, -1, members);
    else
        lua_pushvalue(lua, -1);
    lua_pushlstring(lua, name.data(), name.size());
    lua_pushcfunction(lua, function);
    lua_rawset(lua, -3);
    lua_pop(lua, 2);
}

void ScriptClass::SetConstructor(lua_State* lua, lua_CFunction function) const
{
    PushMetatable(lua);
    lua_getfield(lua, -1, "functions");
    // The constructor sits in the metatable of the class's global, which Open makes afresh, so a
    // derived class does not inherit it.
    lua_getmetatable(lua, -1);
    lua_pushcfunction(lua, function);
    lua_setfield(lua, -2, "__call");
    lua_pop(lua, 3);
}

void ScriptClass::PushMetatable(lua_State* lua) const
{
    if (lua_rawgetp(lua, LUA_REGISTRYINDEX, this) == LUA_TTABLE)
        return;
    lua_pop(lua, 1);
    throw std::logic_error("scripts do not know the class " + std::string(mTypeName));
}

void* ScriptClass::Up(void* object, const ScriptClass& base) const
{
    const ScriptClass* type = this;
    while (type != &base && type->mBase)
    {
        object = type->mCasts.up(object);
        type = type->mBase;
    }
    return type == &base ? object : nullptr;
}

void* ScriptClass::Down(void* object, const ScriptClass& base) const
{
    // The recursion climbs to `base` first and casts on the way back: from A to C, the `down` of B
    // runs before that of C. `base` must be this class or one above it, since nothing else ends
    // the climb.
    return this == &base ? object : mCasts.down(mBase->Down(object, base));
}

const ScriptClass& ScriptClass::Nearest(void* object, const std::type_info& exactType) const
{
    // The entry starts as this class, the answer when no derived class accepts the object. The
    // recursion fills only the maps of derived classes, so the iterator stays valid.
    const auto [answer, isNew] = mNearest.try_emplace(exactType, this);
    if (isNew)
        for (const ScriptClass* const derived : mDerived)
            if (void* const lower = derived->mCasts.down(object))
            {
                answer->second = &derived->Nearest(lower, exactType);
                break;
            }
    return *answer->second;
}

void ScriptClass::PushAny(lua_State* lua, const std::type_info& type, const void* value)
{
    if (const auto found = Pushers().find(type); found != Pushers().end())
        found->second(lua, value);
    else
        lua_pushnil(lua);
}

void ScriptClass::RegisterPusher(const std::type_info& type, Pusher pusher)
{
    // A later pusher for the same type replaces the earlier one.
    Pushers()[type] = pusher;
}

} // namespace brigade
