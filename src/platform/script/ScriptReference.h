#pragma once

#include <lua.hpp>
#include <memory>

namespace brigade
{

/// A registry reference that keeps a Lua value alive. It may outlive the machine, and is empty then. Compares by raw
/// equality.
class ScriptReference
{
public:
    ScriptReference() = default;

    /// References the value at a stack index; empty for nil.
    ScriptReference(lua_State* lua, int index);

    /// Whether there is a value.
    explicit operator bool() const { return Lua() != nullptr; }

    bool operator==(const ScriptReference& other) const;

    /// The machine's main thread; null when empty, or when the machine has closed.
    lua_State* Lua() const;

    /// Pushes the value, or nil.
    void Push(lua_State* lua) const;

private:
    class Anchor;

    std::shared_ptr<const Anchor> mAnchor;
};

} // namespace brigade
