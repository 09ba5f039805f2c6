#include "bindings/battle/StepLibrary.h"

#include "battle/engine/SimulationScope.h"
#include "battle/entities/AbstractGuidObject.h"
#include "platform/script/ScriptConversion.h"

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

/// Whether at most one of a table's keys has no order.
bool HasOrder(lua_State* lua, int table)
{
    int unordered = 0;
    for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1))
        unordered += OrderOfKey(lua, -2).IsUnordered();
    return unordered <= 1;
}

void CheckOrder(lua_State* lua, int table)
{
    if (!HasOrder(lua, table))
        luaL_error(lua,
                   "inside the step, keys must be booleans, numbers, strings or living battle objects to be walked");
}

/// `next` by the order of the keys. Each call walks the whole table.
int OrderedNext(lua_State* lua)
{
    luaL_checktype(lua, 1, LUA_TTABLE);
    lua_settop(lua, 2);
    CheckOrder(lua, 1);
    const bool fromStart = lua_isnil(lua, 2);
    const KeyOrder after = OrderOfKey(lua, 2);

    constexpr int Least = 3;
    lua_pushnil(lua);
    for (lua_pushnil(lua); lua_next(lua, 1); lua_pop(lua, 1))
    {
        const KeyOrder key = OrderOfKey(lua, -2);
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
    CheckOrder(lua, 1);
    lua_newtable(lua);
    std::vector<std::pair<KeyOrder, lua_Integer>> order;
    for (lua_pushnil(lua); lua_next(lua, 1);)
    {
        lua_pop(lua, 1);
        order.emplace_back(OrderOfKey(lua, -1), static_cast<lua_Integer>(order.size()) + 1);
        lua_pushvalue(lua, -1);
        lua_rawseti(lua, Keys, order.back().second);
    }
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

/// A merge sort. Lua's own chooses the pivots of long lists by the clock, which decides the order of ties; the standard
/// library's differ in what they make of an inconsistent comparison.
int StableSort(lua_State* lua)
{
    luaL_checktype(lua, 1, LUA_TTABLE);
    lua_settop(lua, 2);
    constexpr int Elements = 3;
    lua_newtable(lua);
    std::vector<lua_Integer> order;
    for (lua_Integer i = 1, count = luaL_len(lua, 1); i <= count; ++i)
    {
        lua_geti(lua, 1, i);
        lua_rawseti(lua, Elements, i);
        order.push_back(i);
    }

    const auto precedes = [lua](lua_Integer a, lua_Integer b)
    {
        lua_pushvalue(lua, 2);
        lua_rawgeti(lua, Elements, a);
        lua_rawgeti(lua, Elements, b);
        if (!lua_isnil(lua, 2))
            lua_call(lua, 2, 1);
        const bool less = lua_isnil(lua, 2) ? lua_compare(lua, -2, -1, LUA_OPLT) : lua_toboolean(lua, -1);
        lua_settop(lua, Elements);
        return less;
    };
    std::vector<lua_Integer> merged(order.size());
    for (size_t width = 1; width < order.size(); width *= 2, order.swap(merged))
    {
        for (size_t start = 0; start < order.size(); start += 2 * width)
        {
            const size_t middle = std::min(start + width, order.size());
            const size_t end = std::min(middle + width, order.size());
            for (size_t left = start, right = middle, place = start; place < end; ++place)
            {
                const bool takesRight = left == middle || (right < end && precedes(order[right], order[left]));
                merged[place] = order[takesRight ? right++ : left++];
            }
        }
    }

    for (size_t i = 0; i < order.size(); ++i)
    {
        lua_rawgeti(lua, Elements, order[i]);
        lua_seti(lua, 1, static_cast<lua_Integer>(i) + 1);
    }
    return 0;
}

int RefuseRandom(lua_State* lua)
{
    return luaL_error(lua, "inside the step, random numbers come from RandomManager");
}

int sLoadingModules = 0;

int Require(lua_State* lua)
{
    struct Loading
    {
        Loading() { ++sLoadingModules; }
        ~Loading() { --sLoadingModules; }
    } const loading;
    return CallOriginal(lua);
}

template <lua_CFunction Function>
int InsideStep(lua_State* lua)
{
    return SimulationScope::IsActive() ? Function(lua) : CallOriginal(lua);
}

/// The step's modules load outside it, and what they build meanwhile must be the same on every client too.
template <lua_CFunction Function>
int InsideStepOrLoading(lua_State* lua)
{
    const bool mayOrder = sLoadingModules > 0 && lua_istable(lua, 1) && HasOrder(lua, 1);
    return mayOrder ? Function(lua) : InsideStep<Function>(lua);
}

/// The function that it replaces becomes its upvalue.
void Replace(lua_State* lua, const char* library, const char* name, lua_CFunction replacement)
{
    lua_getglobal(lua, library);
    lua_getfield(lua, -1, name);
    lua_pushcclosure(lua, replacement, 1);
    lua_setfield(lua, -2, name);
    lua_pop(lua, 1);
}

} // namespace

void OpenStepLibrary(lua_State* lua)
{
    Replace(lua, LUA_GNAME, "require", &Require);
    Replace(lua, LUA_GNAME, "pairs", &InsideStepOrLoading<&StepPairs>);
    Replace(lua, LUA_GNAME, "next", &InsideStepOrLoading<&OrderedNext>);
    Replace(lua, LUA_TABLIBNAME, "sort", &InsideStepOrLoading<&StableSort>);
    Replace(lua, LUA_MATHLIBNAME, "random", &InsideStep<&RefuseRandom>);
    ScriptsMustBeExact = &SimulationScope::IsActive;
}

} // namespace brigade
