#include "platform/script/ScriptBox.h"

namespace brigade
{
namespace
{

/// The first element of every box's metatable; its address is the mark.
char boxMark;

/// The registry key of a weak table of boxes by the address of their object.
char boxCache;

int Release(lua_State* lua)
{
    ScriptBox::At(lua, 1)->~ScriptBox();
    // Scripts may still hold the box when the machine closes; it must not pass for one any more.
    lua_pushnil(lua);
    lua_setmetatable(lua, 1);
    return 0;
}

void PushBoxCache(lua_State* lua)
{
    if (lua_rawgetp(lua, LUA_REGISTRYINDEX, &boxCache) == LUA_TTABLE)
        return;
    lua_pop(lua, 1);
    lua_newtable(lua);
    lua_createtable(lua, 0, 1);
    lua_pushliteral(lua, "v");
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &boxCache);
}

} // namespace

ScriptBox* ScriptBox::At(lua_State* lua, int index)
{
    void* const memory = lua_touserdata(lua, index);
    if (!memory || !lua_getmetatable(lua, index))
        return nullptr;
    lua_rawgeti(lua, -1, 1);
    const bool isBox = lua_touserdata(lua, -1) == &boxMark;
    lua_pop(lua, 2);
    return isBox ? static_cast<ScriptBox*>(memory) : nullptr;
}

void* ScriptBox::As(const ScriptClass& wanted) const
{
    void* const object = Object();
    return object ? mClass.Up(object, wanted) : nullptr;
}

void ScriptBox::Mark(lua_State* lua, bool mustRelease)
{
    lua_pushlightuserdata(lua, &boxMark);
    lua_rawseti(lua, -2, 1);
    if (mustRelease)
    {
        lua_pushcfunction(lua, &Release);
        lua_setfield(lua, -2, "__gc");
    }
}

bool ScriptBox::PushCached(lua_State* lua, const ScriptClass& type, const void* object)
{
    PushBoxCache(lua);
    lua_rawgetp(lua, -1, object);
    lua_remove(lua, -2);
    // Another object may have lived at this address before.
    const ScriptBox* const box = At(lua, -1);
    if (box && &box->mClass == &type && box->Object() == object)
        return true;
    lua_pop(lua, 1);
    return false;
}

void ScriptBox::AddToCache(lua_State* lua, const void* object)
{
    PushBoxCache(lua);
    lua_pushvalue(lua, -2);
    lua_rawsetp(lua, -2, object);
    lua_pop(lua, 1);
}

} // namespace brigade
