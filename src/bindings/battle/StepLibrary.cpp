#include "bindings/battle/StepLibrary.h"

#include "battle/ai/queries/SimulationScope.h"
#include "battle/entities/AbstractGuidObject.h"
#include "platform/script/ScriptBox.h"

#include <algorithm>
#include <string_view>
#include <variant>
#include <vector>

namespace brigade
{
namespace
{

/// A table key in a form that compares alike on every client. Strings compare by bytes, not by the locale.
struct KeyOrder
{
    struct Guid
    {
        int guid;
        auto operator<=>(const Guid&) const = default;
    };

    /// Fractions follow the whole numbers; the last alternative is for all that has no order.
    std::variant<bool, lua_Integer, lua_Number, std::string_view, Guid, std::monostate> value;

    bool operator<(const KeyOrder& other) const { return value < other.value; }
    bool IsUnordered() const { return std::holds_alternative<std::monostate>(value); }
};

KeyOrder OrderOfKey(lua_State* lua, int index)
{
    switch (lua_type(lua, index))
    {
    case LUA_TBOOLEAN:
        return {lua_toboolean(lua, index) != 0};
    case LUA_TNUMBER:
        return lua_isinteger(lua, index) ? KeyOrder{lua_tointeger(lua, index)} : KeyOrder{lua_tonumber(lua, index)};
    case LUA_TSTRING:
        return {std::string_view(lua_tostring(lua, index), lua_rawlen(lua, index))};
    default:
        const auto* const object = ScriptBox::Find<AbstractGuidObject>(lua, index);
        return object ? KeyOrder{KeyOrder::Guid{object->GetGuid()}} : KeyOrder{std::monostate()};
    }
}

[[noreturn]] void RefuseUnorderedKeys(lua_State* lua)
{
    luaL_error(lua, "inside the step, keys must be booleans, numbers, strings or living battle objects to be walked");
    std::abort(); // luaL_error has thrown
}

/// `next` by the order of the keys. Each call walks the whole table.
int OrderedNext(lua_State* lua)
{
    luaL_checktype(lua, 1, LUA_TTABLE);
    lua_settop(lua, 2);
    const bool fromStart = lua_isnil(lua, 2);
    const KeyOrder after = OrderOfKey(lua, 2);

    constexpr int Least = 3;
    int unordered = 0;
    lua_pushnil(lua);
    for (lua_pushnil(lua); lua_next(lua, 1); lua_pop(lua, 1))
    {
        const KeyOrder key = OrderOfKey(lua, -2);
        if (key.IsUnordered() && ++unordered > 1)
            RefuseUnorderedKeys(lua);
        if ((fromStart || after < key) && (lua_isnil(lua, Least) || key < OrderOfKey(lua, Least)))
            lua_copy(lua, -2, Least);
    }
    lua_pushvalue(lua, Least);
    lua_rawget(lua, 1);
    return 2;
}

/// The iterator of OrderedPairs. Its upvalues are the sorted keys, and how many of them it has passed.
int NextSortedKey(lua_State* lua)
{
    luaL_checktype(lua, 1, LUA_TTABLE);
    for (lua_Integer passed = lua_tointeger(lua, lua_upvalueindex(2));;)
    {
        lua_settop(lua, 1);
        if (lua_rawgeti(lua, lua_upvalueindex(1), ++passed) == LUA_TNIL)
            return 1;
        lua_pushvalue(lua, -1);
        // The loop may have cleared the field meanwhile.
        if (lua_rawget(lua, 1) == LUA_TNIL)
            continue;
        lua_pushinteger(lua, passed);
        lua_replace(lua, lua_upvalueindex(2));
        return 2;
    }
}

int OrderedPairs(lua_State* lua)
{
    constexpr int Keys = 2;
    lua_settop(lua, 1);
    lua_newtable(lua);
    std::vector<std::pair<KeyOrder, lua_Integer>> order;
    for (lua_pushnil(lua); lua_next(lua, 1);)
    {
        lua_pop(lua, 1);
        order.emplace_back(OrderOfKey(lua, -1), static_cast<lua_Integer>(order.size()) + 1);
        lua_pushvalue(lua, -1);
        lua_rawseti(lua, Keys, order.back().second);
    }
    if (std::ranges::count_if(order, [](const auto& key) { return key.first.IsUnordered(); }) > 1)
        RefuseUnorderedKeys(lua);
    std::ranges::sort(order, [](const auto& a, const auto& b) { return a.first < b.first; });

    lua_createtable(lua, static_cast<int>(order.size()), 0);
    for (size_t i = 0; i < order.size(); ++i)
    {
        lua_rawgeti(lua, Keys, order[i].second);
        lua_rawseti(lua, -2, static_cast<lua_Integer>(i) + 1);
    }
    lua_pushinteger(lua, 0);
    lua_pushcclosure(lua, &NextSortedKey, 2);
    lua_pushvalue(lua, 1);
    return 2;
}

/// Calls the function of Lua's own that is the first upvalue.
int CallOriginal(lua_State* lua)
{
    lua_pushvalue(lua, lua_upvalueindex(1));
    lua_insert(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
    return lua_gettop(lua);
}

int StepPairs(lua_State* lua)
{
    if (!lua_istable(lua, 1))
        return CallOriginal(lua);
    if (luaL_getmetafield(lua, 1, "__pairs") == LUA_TNIL)
        return OrderedPairs(lua);
    lua_pop(lua, 1);
    return CallOriginal(lua);
}

/// A binary insertion sort. Lua's own chooses the pivots of long lists by the clock, which decides the order of ties.
int StableSort(lua_State* lua)
{
    luaL_checktype(lua, 1, LUA_TTABLE);
    lua_settop(lua, 2);
    constexpr int Element = 3;
    const auto precedes = [lua](lua_Integer other)
    {
        lua_pushvalue(lua, 2);
        lua_pushvalue(lua, Element);
        lua_geti(lua, 1, other);
        if (!lua_isnil(lua, 2))
            lua_call(lua, 2, 1);
        const bool less = lua_isnil(lua, 2) ? lua_compare(lua, -2, -1, LUA_OPLT) : lua_toboolean(lua, -1);
        lua_settop(lua, Element);
        return less;
    };

    for (lua_Integer last = 2, count = luaL_len(lua, 1); last <= count; ++last)
    {
        lua_geti(lua, 1, last);
        lua_Integer place = 1;
        for (lua_Integer end = last; place < end;)
        {
            if (const lua_Integer middle = (place + end) / 2; precedes(middle))
                end = middle;
            else
                place = middle + 1;
        }
        for (lua_Integer i = last; i > place; --i)
        {
            lua_geti(lua, 1, i - 1);
            lua_seti(lua, 1, i);
        }
        lua_seti(lua, 1, place);
    }
    return 0;
}

int RefuseRandom(lua_State* lua)
{
    return luaL_error(lua, "inside the step, random numbers come from RandomManager");
}

/// Has a function of a library give way to another one inside the step.
template <lua_CFunction InsideStep>
void ReplaceInsideStep(lua_State* lua, const char* library, const char* name)
{
    lua_getglobal(lua, library);
    lua_getfield(lua, -1, name);
    lua_pushcclosure(
        lua, [](lua_State* state) { return SimulationScope::IsActive() ? InsideStep(state) : CallOriginal(state); }, 1);
    lua_setfield(lua, -2, name);
    lua_pop(lua, 1);
}

} // namespace

void OpenStepLibrary(lua_State* lua)
{
    ReplaceInsideStep<&StepPairs>(lua, LUA_GNAME, "pairs");
    ReplaceInsideStep<&OrderedNext>(lua, LUA_GNAME, "next");
    ReplaceInsideStep<&StableSort>(lua, LUA_TABLIBNAME, "sort");
    ReplaceInsideStep<&RefuseRandom>(lua, LUA_MATHLIBNAME, "random");
}

} // namespace brigade
