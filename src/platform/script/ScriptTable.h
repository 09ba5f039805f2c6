#pragma once

#include "platform/script/ScriptFunction.h"

#include <string_view>

namespace brigade
{

/// A script's table, such as an object of the scripts' own making.
class ScriptTable : public ScriptReference
{
public:
    using ScriptReference::ScriptReference;

    /// The member of that name, inherited ones included; throws a ScriptError when it is no T.
    template <class T>
    T Get(std::string_view name) const
    {
        ScriptCall call(Lua());
        PushMember(name, call);
        return call.Result<T>();
    }

private:
    void PushMember(std::string_view name, ScriptCall& call) const;
};

/// Nil is no table.
template <>
struct ScriptConversion<ScriptTable> : ScriptReferenceConversion<ScriptTable>
{
    static const char* Name() { return "table"; }
    static bool Is(lua_State* lua, int index) { return lua_istable(lua, index) || lua_isnoneornil(lua, index); }
};

} // namespace brigade
