#pragma once

#include "platform/script/ScriptFunction.h"

#include <stdexcept>
#include <string_view>
#include <vector>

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

    /// Replaces the elements of the list.
    template <class T>
    void Fill(const std::vector<T>& values) const
    {
        lua_State* const lua = Lua();
        if (!lua)
            throw std::invalid_argument("there is no list to fill");
        const ScriptCall restoreStack(lua);
        Push(lua);
        for (size_t i = 0; i < values.size(); ++i)
        {
            ScriptConversion<T>::Push(lua, values[i]);
            lua_rawseti(lua, -2, static_cast<lua_Integer>(i) + 1);
        }
        Truncate(values.size());
    }

private:
    /// Drops the elements after the first `count`.
    void Truncate(size_t count) const;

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
