/*
 * Gives scripts a JSON module with decode, encode, array, object and null. Decoding parses the
 * text and pushes its values onto the Lua stack; encoding walks a Lua value into a JSON tree and
 * then writes that. Lua has one kind of table, so decoded tables carry one of two metatables,
 * which encoding reads to keep [] and {} apart. OpenJsonModule has to register both before a table
 * can be marked.
 */
#include "frontend/lua/LuaModules.h"
#include "platform/io/Json.h"
#include "platform/script/ScriptEntry.h"

#include <cmath>
#include <map>
#include <rapidjson/prettywriter.h>
#include <stdexcept>

namespace brigade
{

namespace
{

/// The names of the metatables that tell an empty array from an empty object.
constexpr const char* JsonArrayMark = "json.array";
constexpr const char* JsonObjectMark = "json.object";

/// Also ends the walk through a table that contains itself.
constexpr int MaxJsonDepth = 128;

// Leaves exactly one value on the stack, whatever its kind; the recursion for elements and members
// relies on that.
void PushJson(lua_State* lua, const JsonValue& value)
{
    luaL_checkstack(lua, 4, "JSON");
    // Null becomes a light userdata, since a nil would drop the member from its table. The integer
    // tests come before IsNumber, which holds for integers too, so that 1 stays an integer and 1.5
    // becomes a float.
    if (value.IsNull())
        lua_pushlightuserdata(lua, nullptr);
    else if (value.IsBool())
        lua_pushboolean(lua, value.GetBool());
    else if (value.IsInt64())
        lua_pushinteger(lua, value.GetInt64());
    else if (value.IsUint64())
        lua_pushinteger(lua, static_cast<lua_Integer>(value.GetUint64()));
    else if (value.IsNumber())
        lua_pushnumber(lua, value.GetDouble());
    else if (value.IsString())
        lua_pushlstring(lua, value.GetString(), value.GetStringLength());
    else if (value.IsArray())
    {
        lua_createtable(lua, static_cast<int>(value.Size()), 0);
        lua_Integer index = 0;
        for (const JsonValue& element : value.GetArray())
        {
            PushJson(lua, element);
            lua_rawseti(lua, -2, ++index);
        }
        luaL_setmetatable(lua, JsonArrayMark);
    }
    else
    {
        lua_createtable(lua, 0, static_cast<int>(value.MemberCount()));
        for (const auto& member : value.GetObject())
        {
            PushJson(lua, member.name);
            PushJson(lua, member.value);
            lua_rawset(lua, -3);
        }
        luaL_setmetatable(lua, JsonObjectMark);
    }
}

bool HasJsonMark(lua_State* lua, int index, const char* mark)
{
    if (!lua_getmetatable(lua, index))
        return false;
    luaL_getmetatable(lua, mark);
    const bool isSame = lua_rawequal(lua, -1, -2);
    lua_pop(lua, 2);
    return isSame;
}

JsonValue ToJson(lua_State* lua, int index, JsonDocument::AllocatorType& allocator, int depth);

// The index must be absolute, since the walk pushes values and a relative index would then point
// elsewhere.
JsonValue TableToJson(lua_State* lua, int index, JsonDocument::AllocatorType& allocator, int depth)
{
    // The outermost table has depth 0, so 129 levels pass and the next one throws.
    if (depth > MaxJsonDepth)
        throw std::invalid_argument("the table is nested too deeply");
    luaL_checkstack(lua, 4, "JSON");

    const auto length = static_cast<lua_Integer>(lua_rawlen(lua, index));
    // An unmarked table is an array when it has a length: {5, 6} gives [5,6], and {} gives {}.
    // With the array mark {} gives [], and with the object mark {5, 6} gives {"1":5,"2":6}.
    if (HasJsonMark(lua, index, JsonArrayMark) || (length > 0 && !HasJsonMark(lua, index, JsonObjectMark)))
    {
        JsonValue array(rapidjson::kArrayType);
        for (lua_Integer i = 1; i <= length; ++i, lua_pop(lua, 1))
        {
            lua_rawgeti(lua, index, i);
            array.PushBack(ToJson(lua, lua_gettop(lua), allocator, depth + 1), allocator);
        }
        return array;
    }

    // Sorted, since Lua's own order differs from one start to the next.
    std::map<std::string, JsonValue> members;
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1))
    {
        if (lua_type(lua, -2) != LUA_TSTRING && !lua_isinteger(lua, -2))
            throw std::invalid_argument("a key is neither a string nor a whole number");
        // An integer key is converted outside Lua, because reading it as a string would change it
        // on the stack and confuse lua_next.
        const std::string key = lua_isinteger(lua, -2) ? std::to_string(lua_tointeger(lua, -2))
                                                       : ScriptConversion<std::string>::Get(lua, -2);
        members.emplace(key, ToJson(lua, lua_gettop(lua), allocator, depth + 1));
    }
    JsonValue object(rapidjson::kObjectType);
    for (auto& [key, value] : members)
        object.AddMember(Json::Text(key, allocator), std::move(value), allocator);
    return object;
}

JsonValue ToJson(lua_State* lua, int index, JsonDocument::AllocatorType& allocator, int depth)
{
    switch (lua_type(lua, index))
    {
    // A hole within the length of an array arrives here as nil and becomes null.
    case LUA_TNIL:
    case LUA_TLIGHTUSERDATA:
        return {};
    case LUA_TBOOLEAN:
        return JsonValue(lua_toboolean(lua, index) != 0);
    case LUA_TNUMBER:
        if (lua_isinteger(lua, index))
            return JsonValue(static_cast<int64_t>(lua_tointeger(lua, index)));
        if (!std::isfinite(lua_tonumber(lua, index)))
            throw std::invalid_argument("JSON has no such number");
        return JsonValue(lua_tonumber(lua, index));
    case LUA_TSTRING:
        return Json::Text(ScriptConversion<std::string_view>::Get(lua, index), allocator);
    case LUA_TTABLE:
        return TableToJson(lua, index, allocator, depth);
    default:
        throw std::invalid_argument(std::string("JSON cannot hold a ") + luaL_typename(lua, index));
    }
}

// A text that does not parse gives nil and a message, whereas the JSON text null gives a light
// userdata, so scripts can tell the two apart.
int DecodeJson(lua_State* lua)
{
    if (const auto document = Json::Parse(ScriptArgument<std::string_view>(lua, 1)))
    {
        PushJson(lua, *document);
        return 1;
    }
    lua_pushnil(lua);
    lua_pushliteral(lua, "the text is not JSON");
    return 2;
}

int EncodeJson(lua_State* lua)
{
    // Cuts or fills up to two arguments, so that index 2 exists and a missing value is encoded as
    // null.
    lua_settop(lua, 2);
    JsonDocument::AllocatorType allocator;
    const JsonValue value = ToJson(lua, 1, allocator, 0);
    if (!lua_istable(lua, 2) || lua_getfield(lua, 2, "pretty") == LUA_TNIL || !lua_toboolean(lua, -1))
        return PushScriptResult(lua, Json::Write(value));

    rapidjson::StringBuffer text;
    rapidjson::PrettyWriter writer(text);
    value.Accept(writer);
    return PushScriptResult(lua, std::string_view(text.GetString(), text.GetSize()));
}

/// Marks the table that it is given, or a new one.
int MarkJsonTable(lua_State* lua, const char* mark)
{
    if (lua_isnoneornil(lua, 1))
    {
        lua_settop(lua, 0);
        lua_newtable(lua);
    }
    luaL_checktype(lua, 1, LUA_TTABLE);
    // luaL_setmetatable marks the table on top, so further arguments are dropped first.
    lua_settop(lua, 1);
    luaL_setmetatable(lua, mark);
    return 1;
}

} // namespace

int OpenJsonModule(lua_State* lua)
{
    // Both metatables stay on the stack below the module; returning 1 hands over only the top
    // value.
    luaL_newmetatable(lua, JsonArrayMark);
    luaL_newmetatable(lua, JsonObjectMark);
    const luaL_Reg functions[] = {{"decode", [](lua_State* state) { return RunForScript(state, &DecodeJson); }},
                                  {"encode", [](lua_State* state) { return RunForScript(state, &EncodeJson); }},
                                  {"array", [](lua_State* state) { return MarkJsonTable(state, JsonArrayMark); }},
                                  {"object", [](lua_State* state) { return MarkJsonTable(state, JsonObjectMark); }},
                                  {}};
    lua_newtable(lua);
    luaL_setfuncs(lua, functions, 0);
    // Light userdata compare by address, so a decoded null equals this field.
    lua_pushlightuserdata(lua, nullptr);
    lua_setfield(lua, -2, "null");
    return 1;
}

} // namespace brigade
