/*
 * Lets Lua scripts turn tables into encoded protobuf messages and back by way of descriptors.
 * OpenProtobufModule creates one ScriptSchemas that the module's functions share; load adds
 * schemas to it, and the others look types up there first, then among those compiled into the
 * program. Encoding descends through FillMessage, StoreMessageList and StoreMessageValue, decoding
 * through PushMessage, PushMessageList and PushMessageValue, and both recurse for nested messages.
 * A script's own schema has to be loaded before its types can be named.
 */
#include "core/TextRepair.h"
#include "frontend/lua/LuaModules.h"
#include "platform/script/ScriptEntry.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <memory>
#include <stdexcept>

namespace brigade
{

namespace
{

namespace proto = google::protobuf;
using ProtoField = proto::FieldDescriptor;

/// The parser's own limit; it also ends the walk through a table that contains itself.
constexpr int MaxMessageDepth = 100;

/// The schemas of one Lua state: those that its scripts loaded, and behind them those of the program.
class ScriptSchemas
{
public:
    // For a type compiled into the program the factory then hands out the generated class instead
    // of building a dynamic one.
    ScriptSchemas() { mFactory.SetDelegateToGeneratedFactory(true); }

    /// The upvalue of the module's functions.
    static ScriptSchemas& Of(lua_State* lua)
    {
        return *static_cast<ScriptSchemas*>(lua_touserdata(lua, lua_upvalueindex(1)));
    }

    /// Adds the files of an encoded descriptor set, in which each follows those that it imports.
    bool Load(std::string_view bytes)
    {
        proto::FileDescriptorSet set;
        if (!set.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
            return false;
        // Files built before a failing one stay in the pool. Imports are resolved in this pool
        // alone, so even a file that the program has compiled in must be loaded before one that
        // imports it.
        for (const proto::FileDescriptorProto& file : set.file())
            if (!mLoaded.BuildFile(file))
                return false;
        return true;
    }

    /// Looks a full name up, which may begin with a dot.
    template <class T>
    const T* Find(std::string_view name, const T* (proto::DescriptorPool::*find)(const std::string&) const) const
    {
        // The bool serves as an offset: ".a.B" loses 1 character and becomes "a.B", while "a.B"
        // loses 0.
        const std::string fullName(name.substr(name.starts_with('.')));
        const T* const loaded = (mLoaded.*find)(fullName);
        return loaded ? loaded : (proto::DescriptorPool::generated_pool()->*find)(fullName);
    }

    std::unique_ptr<proto::Message> New(std::string_view name)
    {
        const auto* const type = Find(name, &proto::DescriptorPool::FindMessageTypeByName);
        if (!type)
            throw std::invalid_argument("there is no message type '" + std::string(name) + "'");
        return std::unique_ptr<proto::Message>(mFactory.GetPrototype(type)->New());
    }

private:
    // Declared before the factory and so destroyed after it, since the factory's types point to
    // this pool's descriptors.
    proto::DescriptorPool mLoaded;
    proto::DynamicMessageFactory mFactory;
};

void PushMessage(lua_State* lua, const proto::Message& message);

/// Pushes a field's value, or its element at an index.
void PushMessageValue(lua_State* lua, const proto::Message& message, const ProtoField* field, int index = -1)
{
    const proto::Reflection& reflection = *message.GetReflection();
// A negative index selects the singular getter. A repeated field must come with an index, because
// reflection treats the wrong kind of access as a fatal error.
#define VALUE(Kind)                                                                                                    \
    (index < 0 ? reflection.Get##Kind(message, field) : reflection.GetRepeated##Kind(message, field, index))
    switch (field->cpp_type())
    {
    case ProtoField::CPPTYPE_INT32:
        return lua_pushinteger(lua, VALUE(Int32));
    case ProtoField::CPPTYPE_UINT32:
        return lua_pushinteger(lua, VALUE(UInt32));
    case ProtoField::CPPTYPE_INT64:
        return lua_pushinteger(lua, VALUE(Int64));
    case ProtoField::CPPTYPE_UINT64:
        // Lua's integers are signed, so values from 2^63 on wrap to negative ones:
        // 18446744073709551615 arrives as -1.
        return lua_pushinteger(lua, static_cast<lua_Integer>(VALUE(UInt64)));
    case ProtoField::CPPTYPE_FLOAT:
        return lua_pushnumber(lua, VALUE(Float));
    case ProtoField::CPPTYPE_DOUBLE:
        return lua_pushnumber(lua, VALUE(Double));
    case ProtoField::CPPTYPE_BOOL:
        return lua_pushboolean(lua, VALUE(Bool));
    case ProtoField::CPPTYPE_ENUM:
        return lua_pushinteger(lua, VALUE(EnumValue));
    case ProtoField::CPPTYPE_STRING:
        return ScriptConversion<std::string>::Push(lua, VALUE(String));
    case ProtoField::CPPTYPE_MESSAGE:
        return PushMessage(lua, VALUE(Message));
    }
#undef VALUE
}

void PushMessageList(lua_State* lua, const proto::Message& message, const ProtoField* field)
{
    lua_newtable(lua);
    for (int i = 0; i < message.GetReflection()->FieldSize(message, field); ++i)
    {
        if (field->is_map())
        {
            const proto::Message& entry = message.GetReflection()->GetRepeatedMessage(message, field, i);
            PushMessageValue(lua, entry, field->message_type()->map_key());
            PushMessageValue(lua, entry, field->message_type()->map_value());
        }
        else
        {
            lua_pushinteger(lua, i + 1);
            PushMessageValue(lua, message, field, i);
        }
        lua_rawset(lua, -3);
    }
}

void PushMessage(lua_State* lua, const proto::Message& message)
{
    // A level holds up to four slots at once: its own table, a list's table, a key and a value. A
    // nested message reserves its own.
    luaL_checkstack(lua, 5, "message");
    lua_newtable(lua);
    const proto::Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i)
    {
        const ProtoField* const field = type.field(i);
        // A list gives a table even when it is empty. A singular field without presence gives its
        // default, such as 0, while an unset one with presence is left out and reads as nil.
        if (field->is_repeated())
            PushMessageList(lua, message, field);
        else if (!field->has_presence() || message.GetReflection()->HasField(message, field))
            PushMessageValue(lua, message, field);
        else
            continue;
        lua_setfield(lua, -2, field->name().c_str());
    }
}

template <class T>
T MessageValueAt(lua_State* lua, int index, const ProtoField* field)
{
    if (!ScriptConversion<T>::Is(lua, index))
        throw std::invalid_argument(field->full_name() + " takes a " + ScriptConversion<T>::Name() + " of its range");
    return ScriptConversion<T>::Get(lua, index);
}

int EnumNumberAt(lua_State* lua, int index, const ProtoField* field)
{
    // lua_isstring would accept numbers too, so the exact type is compared. A number is not
    // checked here against the enum's declared values.
    if (lua_type(lua, index) != LUA_TSTRING)
        return MessageValueAt<int>(lua, index, field);
    const auto* const value = field->enum_type()->FindValueByName(lua_tostring(lua, index));
    if (!value)
        throw std::invalid_argument(field->full_name() + " has no value " + lua_tostring(lua, index));
    return value->number();
}

void FillMessage(lua_State* lua, int table, proto::Message& message, int depth);

/// Sets a field, or appends to it.
void StoreMessageValue(lua_State* lua, int index, proto::Message& message, const ProtoField* field, int depth)
{
    const proto::Reflection& reflection = *message.GetReflection();
    const bool isList = field->is_repeated();
#define STORE(Kind, value)                                                                                             \
    (isList ? reflection.Add##Kind(&message, field, value) : reflection.Set##Kind(&message, field, value))
    switch (field->cpp_type())
    {
    case ProtoField::CPPTYPE_INT32:
        return STORE(Int32, MessageValueAt<int32_t>(lua, index, field));
    case ProtoField::CPPTYPE_UINT32:
        return STORE(UInt32, MessageValueAt<uint32_t>(lua, index, field));
    case ProtoField::CPPTYPE_INT64:
        return STORE(Int64, MessageValueAt<int64_t>(lua, index, field));
    case ProtoField::CPPTYPE_UINT64:
        return STORE(UInt64, MessageValueAt<uint64_t>(lua, index, field));
    case ProtoField::CPPTYPE_FLOAT:
        return STORE(Float, MessageValueAt<float>(lua, index, field));
    case ProtoField::CPPTYPE_DOUBLE:
        return STORE(Double, MessageValueAt<double>(lua, index, field));
    case ProtoField::CPPTYPE_BOOL:
        return STORE(Bool, MessageValueAt<bool>(lua, index, field));
    case ProtoField::CPPTYPE_ENUM:
        return STORE(EnumValue, EnumNumberAt(lua, index, field));
    case ProtoField::CPPTYPE_STRING:
        return STORE(String, MessageValueAt<std::string>(lua, index, field));
    case ProtoField::CPPTYPE_MESSAGE:
        // Asking for the submessage already creates it, so an empty table still marks the field as
        // set. Only this step raises the depth; lists and map entries pass it on unchanged.
        return FillMessage(
            lua, index, *(isList ? reflection.AddMessage(&message, field) : reflection.MutableMessage(&message, field)),
            depth + 1);
    }
#undef STORE
}

// The list must be at the top of the stack under an absolute index, because what is pushed next is
// addressed as list + 1 and list + 2.
void StoreMessageList(lua_State* lua, int list, proto::Message& message, const ProtoField* field, int depth)
{
    if (!lua_istable(lua, list))
        throw std::invalid_argument(field->full_name() + " takes a table");
    if (!field->is_map())
    {
        // Stops at the first nil, so {7, 8, nil, 9} stores 7 and 8. The final nil stays on the
        // stack until FillMessage resets the top.
        for (lua_Integer i = 1; lua_geti(lua, list, i) != LUA_TNIL; ++i, lua_pop(lua, 1))
            StoreMessageValue(lua, list + 1, message, field, depth);
        return;
    }
    // lua_next takes the previous key from the top of the stack, so each round pops only the value
    // and leaves the key unchanged.
    for (lua_pushnil(lua); lua_next(lua, list); lua_pop(lua, 1))
    {
        proto::Message& entry = *message.GetReflection()->AddMessage(&message, field);
        StoreMessageValue(lua, list + 1, entry, field->message_type()->map_key(), depth);
        StoreMessageValue(lua, list + 2, entry, field->message_type()->map_value(), depth);
    }
}

// Walks the schema's fields, not the table's keys, so keys that the type does not know are
// ignored. If the table holds several fields of a oneof, the last declared one wins, since setting
// it clears the others. The index must be absolute, as values are pushed above the table.
void FillMessage(lua_State* lua, int table, proto::Message& message, int depth)
{
    const proto::Descriptor& type = *message.GetDescriptor();
    if (!lua_istable(lua, table))
        throw std::invalid_argument(type.full_name() + " takes a table");
    // The outermost table has depth 0, so a table at depth 100 still passes and one at 101 throws.
    if (depth > MaxMessageDepth)
        throw std::invalid_argument("the table is nested too deeply");
    luaL_checkstack(lua, 5, "message");

    const int top = lua_gettop(lua);
    // Resetting the top in the loop header also covers the continue, so each field's value lands
    // at top + 1.
    for (int i = 0; i < type.field_count(); ++i, lua_settop(lua, top))
    {
        const ProtoField* const field = type.field(i);
        if (lua_getfield(lua, table, field->name().c_str()) == LUA_TNIL)
            continue;
        if (field->is_repeated())
            StoreMessageList(lua, top + 1, message, field, depth);
        else
            StoreMessageValue(lua, top + 1, message, field, depth);
    }
}

int LoadSchemas(lua_State* lua)
{
    return PushScriptResult(lua, ScriptSchemas::Of(lua).Load(ScriptArgument<std::string_view>(lua, 1)));
}

int EncodeMessage(lua_State* lua)
{
    // Drops extra arguments and fills a missing table with nil, which FillMessage then refuses
    // with an error that names the type.
    lua_settop(lua, 2);
    const auto message = ScriptSchemas::Of(lua).New(ScriptArgument<std::string_view>(lua, 1));
    FillMessage(lua, 2, *message, 0);
    // The partial form does not insist that proto2's required fields are set.
    return PushScriptResult(lua, message->SerializePartialAsString());
}

int DecodeMessage(lua_State* lua)
{
    const auto message = ScriptSchemas::Of(lua).New(ScriptArgument<std::string_view>(lua, 1));
    if (TextRepair::Parse(*message, ScriptArgument<std::string_view>(lua, 2)))
    {
        PushMessage(lua, *message);
        return 1;
    }
    lua_pushnil(lua);
    lua_pushfstring(lua, "the bytes are no %s", message->GetDescriptor()->full_name().c_str());
    return 2;
}

/// The number of a name, or the name of a number.
int LookUpEnum(lua_State* lua)
{
    const auto* const type = ScriptSchemas::Of(lua).Find(ScriptArgument<std::string_view>(lua, 1),
                                                         &proto::DescriptorPool::FindEnumTypeByName);
    if (!type)
        return 0;
    // Only a real string counts as a name: "3" is looked up as a name, 3 as a number.
    if (lua_type(lua, 2) == LUA_TSTRING)
    {
        const auto* const value = type->FindValueByName(lua_tostring(lua, 2));
        return value ? PushScriptResult(lua, value->number()) : 0;
    }
    const auto* const value = type->FindValueByNumber(ScriptArgument<int>(lua, 2));
    return value ? PushScriptResult(lua, value->name()) : 0;
}

/// The name, number and type of a field that is given by its name or number.
int LookUpField(lua_State* lua)
{
    const auto* const type = ScriptSchemas::Of(lua).Find(ScriptArgument<std::string_view>(lua, 1),
                                                         &proto::DescriptorPool::FindMessageTypeByName);
    if (!type)
        return 0;
    const ProtoField* const field = lua_type(lua, 2) == LUA_TSTRING
                                        ? type->FindFieldByName(lua_tostring(lua, 2))
                                        : type->FindFieldByNumber(ScriptArgument<int>(lua, 2));
    if (!field)
        return 0;
    // Message and enum fields give the full name of their type, others the scalar's name, such as
    // int32. A map field gives the name of the entry type that protobuf generates for it.
    const std::string fieldType = field->message_type() ? field->message_type()->full_name()
                                  : field->enum_type()  ? field->enum_type()->full_name()
                                                        : field->type_name();
    return PushScriptResult(lua, std::tuple(field->name(), field->number(), fieldType));
}

template <lua_CFunction Function>
int ProtobufEntry(lua_State* lua)
{
    return RunForScript(lua, Function);
}

} // namespace

int OpenProtobufModule(lua_State* lua)
{
    lua_newtable(lua);

    // Lua frees this memory without knowing of C++ destructors, so the object is built in place
    // and __gc has to destroy it.
    new (lua_newuserdatauv(lua, sizeof(ScriptSchemas), 0)) ScriptSchemas;
    lua_newtable(lua);
    lua_pushcfunction(lua,
                      [](lua_State* state)
                      {
                          std::destroy_at(static_cast<ScriptSchemas*>(lua_touserdata(state, 1)));
                          return 0;
                      });
    // Must be in the metatable before lua_setmetatable, since Lua marks an object for finalization
    // during that call.
    lua_setfield(lua, -2, "__gc");
    lua_setmetatable(lua, -2);

    const luaL_Reg functions[] = {
        {"load", &ProtobufEntry<&LoadSchemas>},     {"encode", &ProtobufEntry<&EncodeMessage>},
        {"decode", &ProtobufEntry<&DecodeMessage>}, {"enum", &ProtobufEntry<&LookUpEnum>},
        {"field", &ProtobufEntry<&LookUpField>},    {}};
    // Pops the userdata and makes it upvalue 1 of each function, where ScriptSchemas::Of looks for
    // it. The functions thereby keep it alive.
    luaL_setfuncs(lua, functions, 1);
    return 1;
}

} // namespace brigade
