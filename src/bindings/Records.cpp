/*
 * Gives scripts protobuf messages as a single type, Record, whose fields are found by name through
 * reflection when a script reads or writes them. Records travel as shared pointers that own the
 * arena or other owner behind the message, so a part stays valid as long as something holds it.
 * Reading works on any record type, while changing one is limited to the types in WritableRecords.
 * BindRecords registers the type, a global maker for each writable record with its enumerations,
 * and the DataManager tables that rows come from.
 */
#include "bindings/Records.h"
#include "bindings/Bindings.h"
#include "config/DataManager.h"
#include "framework/ui/ShortName.h"
#include "platform/script/ScriptType.h"

#include <algorithm>
#include <google/protobuf/util/message_differencer.h>
#include <map>
#include <string>

namespace brigade
{
namespace
{

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;
using google::protobuf::Reflection;

using RecordPointer = std::shared_ptr<Message>;

/// The records that scripts may change, or make.
constexpr const char* WritableRecords[] = {"PB_BattleInfo", "PB_Formula", "PB_HeroProp", "PB_HeroSkinProp"};

// Compares the name without its package, so the message RES.PB_HeroProp matches "PB_HeroProp". The
// test is on the type: a clone of a record that is not listed cannot be written either.
bool IsWritable(const Descriptor& schema)
{
    return std::find(std::begin(WritableRecords), std::end(WritableRecords), schema.name()) !=
           std::end(WritableRecords);
}

/// In an arena of its own, so that a sub-message which a script holds is not freed when its field is cleared.
RecordPointer New(const Descriptor& schema)
{
    // The returned pointer shares ownership of the arena but points at the message. The message is
    // not deleted by itself; it goes with the arena when the last pointer to the record or to one
    // of its parts is dropped.
    const auto arena = std::make_shared<google::protobuf::Arena>();
    return RecordPointer(arena, MessageFactory::generated_factory()->GetPrototype(&schema)->New(arena.get()));
}

/// An aliasing pointer: whoever holds a sub-message keeps the whole record alive.
void PushPart(lua_State* lua, const RecordPointer& record, const Message& part)
{
    // Scripts hold one pointer type for all records, so const is cast away here. What keeps tables
    // from being changed is the IsWritable test in WriteField and MergeFrom, and a new function
    // that alters a record needs that test as well.
    ScriptConversion<RecordPointer>::Push(lua, RecordPointer(record, const_cast<Message*>(&part)));
}

// Leaves one new table on the stack. Strings and numbers in it are copies, while messages still
// point into the record. Setting an entry changes the table and not the record, and an empty list
// gives an empty table, not nil.
void PushElements(lua_State* lua, const RecordPointer& record, const FieldDescriptor& field)
{
    const Reflection& reflection = *record->GetReflection();
    const int count = reflection.FieldSize(*record, &field);
    lua_createtable(lua, count, 0);
    for (int i = 0; i < count; ++i)
    {
        switch (field.cpp_type())
        {
        case FieldDescriptor::CPPTYPE_MESSAGE:
            PushPart(lua, record, reflection.GetRepeatedMessage(*record, &field, i));
            break;
        case FieldDescriptor::CPPTYPE_STRING:
            ScriptConversion<std::string>::Push(lua, reflection.GetRepeatedString(*record, &field, i));
            break;
        case FieldDescriptor::CPPTYPE_ENUM:
            lua_pushinteger(lua, reflection.GetRepeatedEnumValue(*record, &field, i));
            break;
        case FieldDescriptor::CPPTYPE_INT32:
            lua_pushinteger(lua, reflection.GetRepeatedInt32(*record, &field, i));
            break;
        case FieldDescriptor::CPPTYPE_INT64:
            lua_pushinteger(lua, reflection.GetRepeatedInt64(*record, &field, i));
            break;
        case FieldDescriptor::CPPTYPE_FLOAT:
            lua_pushnumber(lua, reflection.GetRepeatedFloat(*record, &field, i));
            break;
        default:
            throw std::logic_error("no schema has a list of such values: " + field.full_name());
        }
        // Protobuf counts from 0 and Lua from 1, so a list of three fills the keys 1 to 3. The
        // table is at -2 because the value lies on top of it, and lua_rawseti pops that value,
        // leaving the table on top for the next round.
        lua_rawseti(lua, -2, i + 1);
    }
}

void PushValue(lua_State* lua, const RecordPointer& record, const FieldDescriptor& field)
{
    const Reflection& reflection = *record->GetReflection();
    switch (field.cpp_type())
    {
    case FieldDescriptor::CPPTYPE_MESSAGE:
        // GetMessage on an absent part would return the type's default instance, which a script
        // could not tell from a real one, hence the test. Scalars have no such test: one that is
        // not set reads as its default value.
        if (reflection.HasField(*record, &field))
            PushPart(lua, record, reflection.GetMessage(*record, &field));
        else
            lua_pushnil(lua);
        break;
    case FieldDescriptor::CPPTYPE_STRING:
        ScriptConversion<std::string>::Push(lua, reflection.GetString(*record, &field));
        break;
    case FieldDescriptor::CPPTYPE_ENUM:
        // Enumerations travel as their numbers, in lists too, and compare directly with the
        // constants that BindEnumerations sets.
        lua_pushinteger(lua, reflection.GetEnumValue(*record, &field));
        break;
    case FieldDescriptor::CPPTYPE_INT32:
        lua_pushinteger(lua, reflection.GetInt32(*record, &field));
        break;
    case FieldDescriptor::CPPTYPE_INT64:
        lua_pushinteger(lua, reflection.GetInt64(*record, &field));
        break;
    case FieldDescriptor::CPPTYPE_BOOL:
        lua_pushboolean(lua, reflection.GetBool(*record, &field));
        break;
    case FieldDescriptor::CPPTYPE_FLOAT:
        lua_pushnumber(lua, reflection.GetFloat(*record, &field));
        break;
    default:
        throw std::logic_error("no schema has such a value: " + field.full_name());
    }
}

/// `record.field`: the values of a list come as a table of their own, a part that is absent as nil.
int ReadField(lua_State* lua)
{
    const RecordPointer record = ScriptArgument<RecordPointer>(lua, 1);
    const auto name = ScriptArgument<std::string>(lua, 2);
    // Fields are searched before methods, so a field that had the name of a method would hide it.
    if (const FieldDescriptor* const field = record->GetDescriptor()->FindFieldByName(name))
    {
        if (field->is_repeated())
            PushElements(lua, record, *field);
        else
            PushValue(lua, record, *field);
        return 1;
    }
    // Since this function serves as __index, Lua does not look up methods by itself and it has to
    // be done here. A name that is neither a field nor a method ends as nil. Returning 1 hands
    // over the top value alone; the methods table beneath it is dropped.
    luaL_getmetafield(lua, 1, "methods");
    lua_getfield(lua, -1, name.c_str());
    return 1;
}

void SetPart(Message& record, const FieldDescriptor& field, const Message* part)
{
    // A null part clears the field. Otherwise the part is copied deeply, so later changes to the
    // assigned record do not show in this one. The descriptors are compared because CopyFrom needs
    // both messages to be of one type.
    const Reflection& reflection = *record.GetReflection();
    if (!part)
        reflection.ClearField(&record, &field);
    else if (part->GetDescriptor() == field.message_type())
        reflection.MutableMessage(&record, &field)->CopyFrom(*part);
    else
        throw std::invalid_argument(field.full_name() + " is no " + part->GetDescriptor()->name());
}

/// `record.field = value`, for everything but lists.
int WriteField(lua_State* lua)
{
    const RecordPointer record = ScriptArgument<RecordPointer>(lua, 1);
    const auto name = ScriptArgument<std::string>(lua, 2);
    const Descriptor& schema = *record->GetDescriptor();
    const FieldDescriptor* const field = schema.FindFieldByName(name);
    // An unknown name, a list and a record that is not writable are refused with the same message.
    // The type tested is that of the record being written: for a part reached through a writable
    // record, the part's own type has to be listed too.
    if (!field || field->is_repeated() || !IsWritable(schema))
        throw std::invalid_argument("'" + name + "' cannot be set");

    const Reflection& reflection = *record->GetReflection();
    switch (field->cpp_type())
    {
    case FieldDescriptor::CPPTYPE_MESSAGE:
        // The temporary pointer lives until the end of the statement, so the script's record stays
        // alive while SetPart copies it.
        SetPart(*record, *field, ScriptArgument<RecordPointer>(lua, 3).get());
        break;
    case FieldDescriptor::CPPTYPE_STRING:
        reflection.SetString(record.get(), field, ScriptArgument<std::string>(lua, 3));
        break;
    case FieldDescriptor::CPPTYPE_ENUM:
        reflection.SetEnumValue(record.get(), field, ScriptArgument<int>(lua, 3));
        break;
    case FieldDescriptor::CPPTYPE_INT32:
        reflection.SetInt32(record.get(), field, ScriptArgument<int>(lua, 3));
        break;
    case FieldDescriptor::CPPTYPE_BOOL:
        reflection.SetBool(record.get(), field, ScriptArgument<bool>(lua, 3));
        break;
    // Narrower than reading: int64 and float fields can be read through PushValue but end here
    // when written.
    default:
        throw std::logic_error("no writable record has such a value: " + field->full_name());
    }
    return 0;
}

/// `PB_HeroProp()`: a new record.
int MakeRecord(lua_State* lua)
{
    // BindRecords stored the schema as the closure's first upvalue. It is a bare pointer that Lua
    // does not own; descriptors of the generated pool last as long as the program.
    const auto* const schema = static_cast<const Descriptor*>(lua_touserdata(lua, lua_upvalueindex(1)));
    ScriptConversion<RecordPointer>::Push(lua, New(*schema));
    return 1;
}

RecordPointer Clone(const Message& record)
{
    // The copy has an arena of its own and shares nothing with the source, so either can be
    // changed or dropped without the other.
    RecordPointer copy = New(*record.GetDescriptor());
    copy->CopyFrom(record);
    return copy;
}

/// `record:Equals(other)`. Nil, a record of another type and whatever else is no record are unequal.
int Equals(lua_State* lua)
{
    const Message& record = ScriptArgument<const Message&>(lua, 1);
    // Find gives null for an argument that is no record, where ScriptArgument is meant for one
    // that must be. The types are compared before the contents, since MessageDifferencer expects
    // two messages of one type.
    const Message* const other = ScriptBox::Find<Message>(lua, 2);
    return PushScriptResult(lua, other && other->GetDescriptor() == record.GetDescriptor() &&
                                     google::protobuf::util::MessageDifferencer::Equals(record, *other));
}

/// FNV-1a, which is the same on every client.
uint32_t GetHashCode(const Message& record)
{
    // The hash runs over the serialized bytes and wraps at 32 bits. A record that serializes to
    // nothing keeps the starting value, 2166136261.
    uint32_t hash = 2166136261u;
    // The cast matters where char is signed: the byte 0x80 would otherwise widen to 0xFFFFFF80 and
    // flip the upper bits of the hash as well.
    for (const char byte : record.SerializeAsString())
        hash = (hash ^ static_cast<uint8_t>(byte)) * 16777619u;
    return hash;
}

void MergeFrom(Message& record, const Message& other)
{
    // The types must be the same, so testing one of them for being writable is enough. Merging
    // overwrites the single fields that are set in the other record, merges parts and appends
    // lists: three elements merged with two give five.
    if (record.GetDescriptor() != other.GetDescriptor() || !IsWritable(*record.GetDescriptor()))
        throw std::invalid_argument("this record cannot take over the other's values");
    // Through a copy, since the library aborts when a record is merged into itself.
    record.MergeFrom(*Clone(other));
}

/// Makes the values known that a record and its parts hold: `FightMode.ScoreRace`.
void BindEnumerations(ScriptMachine& scripts, const Descriptor& schema)
{
    for (int i = 0; i < schema.field_count(); ++i)
    {
        // Goes down into the parts first. A part type used by two fields is visited twice, which
        // just sets the same constants again. The recursion ends because it runs out of parts, so
        // a record type bound here must not contain itself, directly or through a part.
        if (const Descriptor* const part = schema.field(i)->message_type())
            BindEnumerations(scripts, *part);
        if (const EnumDescriptor* const enumeration = schema.field(i)->enum_type())
        {
            std::map<std::string, int> values;
            for (int v = 0; v < enumeration->value_count(); ++v)
                values[ShortName(*enumeration->value(v))] = enumeration->value(v)->number();
            // name() leaves out the package and any enclosing message, so two enumerations with
            // the same short name would be set under one script name.
            scripts.SetConstants(enumeration->name().c_str(), values);
        }
    }
}

/// The table whose rows are of a record type, which scripts name: "PB_BattleInfo".
DataManager::TableId TableOf(const std::string& record)
{
    // Scripts leave out the package: "PB_BattleInfo" is looked up as "RES.PB_BattleInfo". The null
    // test turns a misspelt name into a script error before the schema is dereferenced.
    const Descriptor* const schema = DescriptorPool::generated_pool()->FindMessageTypeByName("RES." + record);
    if (!schema)
        throw std::invalid_argument("there is no record type '" + record + "'");
    return DataManager::TableId(*schema);
}

template <class... Keys>
const Message* GetRow(DataManager& tables, const std::string& record, Keys... keys)
{
    // Missing::IsError asks Find to treat a missing row as an error; a script that is unsure
    // whether a row exists can call Has first.
    return tables.Find(TableOf(record), keys..., Missing::IsError);
}

/// All rows in the order of the file, or those that have a first key.
std::vector<const Message*> GetAll(DataManager& tables, const std::string& record, std::optional<int> key)
{
    // Without a key the rows come from inOrder. Just the pointers are copied into the result; the
    // rows stay where the tables hold them.
    const auto rows = key ? tables.RowsOf(TableOf(record), *key) : tables.RowsOf(TableOf(record)).inOrder;
    return {rows.begin(), rows.end()};
}

void BindTables(ScriptMachine& scripts)
{
    using Text = std::string_view;
    // The four forms of Get cover a number or a text as the key, and a number followed by either.
    // Has takes a single number.
    ScriptType<DataManager>(scripts, "DataManager")
        .Property<&DataManager::Instance>("Instance")
        .Method<&GetRow<int>, &GetRow<Text>, &GetRow<int, int>, &GetRow<int, Text>>("Get")
        .Method<[](DataManager& tables, const std::string& record, int key)
                { return tables.Has(TableOf(record), key); }>("Has")
        .Methods<&GetAll, &DataManager::GetBattleOptionValue, &DataManager::GetBattleOptionNumerator>();
}

} // namespace

RecordPointer ShareRecord(const Message& record)
{
    // A record that the tables own is shared without copying, through a pointer that keeps its
    // owner alive. For any other record nothing here can vouch for how long it lives, so the
    // script gets a clone.
    if (const auto owner = DataManager::Instance()->OwnerOf(record))
        return RecordPointer(owner, const_cast<Message*>(&record));
    return Clone(record);
}

void BindRecords(ScriptMachine& scripts)
{
    // One script type serves all record types, as these functions work through the base class
    // Message.
    ScriptType<Message>(scripts, "Record")
        .Methods<&Clone, &MergeFrom, &GetHashCode>()
        .Method<[](const Message& record) { return record.DebugString(); }>("ToString")
        .Method<[](const Message& record) { return record.SerializeAsString(); }>("WriteTo")
        .Method<[](const Message& record) { return record.ByteSizeLong(); }>("CalculateSize");

    lua_State* const lua = scripts.Lua();
    using Members = ScriptClass::Members;
    const ScriptClass& type = ScriptClassOf<Message>;
    type.Add(lua, Members::Methods, "Equals", &Equals);
    // Reading and writing fields can throw, so both operators go through RunForScript. They are
    // added by hand since they work on the Lua stack directly and choose the result's type while
    // running.
    type.Add(lua, Members::Operators, "__index", [](lua_State* state) { return RunForScript(state, &ReadField); });
    type.Add(lua, Members::Operators, "__newindex", [](lua_State* state) { return RunForScript(state, &WriteField); });

    for (const std::string name : WritableRecords)
    {
        // The names in WritableRecords must exist in the generated pool under the package RES, as
        // the schema is dereferenced below.
        const auto* const schema = DescriptorPool::generated_pool()->FindMessageTypeByName("RES." + name);
        lua_pushlightuserdata(lua, const_cast<Descriptor*>(schema));
        // Takes the schema pointer off the stack and into the closure as its one upvalue, where
        // MakeRecord reads it. The global then holds the closure, so PB_Formula() makes a record
        // of that type.
        lua_pushcclosure(lua, &MakeRecord, 1);
        lua_setglobal(lua, name.c_str());
        BindEnumerations(scripts, *schema);
    }
    BindTables(scripts);
}

} // namespace brigade
