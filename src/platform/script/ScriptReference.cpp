/*
 * Keeps Lua values alive from C++ through registry slots. Copies of a reference share one Anchor,
 * and the slot is freed when the last of them goes. Each use asks the machine's shared life
 * pointer whether the state still exists, so closing the machine empties all its references at
 * once.
 */
#include "platform/script/ScriptReference.h"

#include "platform/script/ScriptMachine.h"

namespace brigade
{

/// The place of a value in the machine's registry.
class ScriptReference::Anchor
{
public:
    // Holds the main thread rather than `lua`, which may be a coroutine that is collected earlier.
    Anchor(lua_State* lua, int index) : mMachine(ScriptMachine::LifeOf(lua))
    {
        lua_pushvalue(lua, index);
        mReference = luaL_ref(lua, LUA_REGISTRYINDEX);
    }

    ~Anchor()
    {
        if (lua_State* const lua = Lua())
            luaL_unref(lua, LUA_REGISTRYINDEX, mReference);
    }

    Anchor(const Anchor&) = delete;
    Anchor& operator=(const Anchor&) = delete;

    lua_State* Lua() const { return *mMachine; }
    void Push(lua_State* lua) const { lua_rawgeti(lua, LUA_REGISTRYINDEX, mReference); }

private:
    std::shared_ptr<lua_State* const> mMachine;
    int mReference;
};

ScriptReference::ScriptReference(lua_State* lua, int index)
{
    if (!lua_isnoneornil(lua, index))
        mAnchor = std::make_shared<Anchor>(lua, index);
}

lua_State* ScriptReference::Lua() const
{
    return mAnchor ? mAnchor->Lua() : nullptr;
}

void ScriptReference::Push(lua_State* lua) const
{
    if (Lua())
        mAnchor->Push(lua);
    else
        lua_pushnil(lua);
}

bool ScriptReference::operator==(const ScriptReference& other) const
{
    lua_State* const lua = Lua();
    if (lua != other.Lua())
        return false;
    // Two empty references are equal, whether they never held a value or their machine has closed.
    if (!lua || mAnchor == other.mAnchor)
        return true;

    Push(lua);
    other.Push(lua);
    const bool equal = lua_rawequal(lua, -1, -2);
    lua_pop(lua, 2);
    return equal;
}

} // namespace brigade
