#pragma once

#include <lua.hpp>
#include <memory>

namespace brigade
{

/// Keeps a value of a script alive. It may outlast the machine, and then refers to nothing. Two are equal when scripts
/// would call their values the very same.
class ScriptReference
{
public:
    ScriptReference() = default;

    /// Keeps the value at a place of the stack; nil is nothing.
    ScriptReference(lua_State* lua, int index);

    /// Whether there is a value.
    explicit operator bool() const { return Lua() != nullptr; }

    bool operator==(const ScriptReference& other) const;

    /// The machine's main stack; null when there is no value, or no machine any more.
    lua_State* Lua() const;

    /// Pushes the value, or nil.
    void Push(lua_State* lua) const;

private:
    class Anchor;

    std::shared_ptr<const Anchor> mAnchor;
};

} // namespace brigade
