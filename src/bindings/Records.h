#pragma once

#include "platform/script/ScriptEntry.h"

#include <google/protobuf/message.h>
#include <stdexcept>

namespace brigade
{

/// The record in a form that scripts may keep: a row of a table itself, which then outlasts the table, or a copy of any
/// other.
std::shared_ptr<google::protobuf::Message> ShareRecord(const google::protobuf::Message& record);

/// Records of tables and data files, whatever their schema, pass to scripts and back like other objects.
template <std::derived_from<google::protobuf::Message> T>
struct ScriptConversion<T>
{
    using Record = google::protobuf::Message;

    static const char* Name() { return "record"; }

    static void Push(lua_State* lua, const Record& record)
    {
        ScriptConversion<std::shared_ptr<Record>>::Push(lua, ShareRecord(record));
    }

    static bool Is(lua_State* lua, int index) { return Find(lua, index) != nullptr; }
    static T& Get(lua_State* lua, int index) { return *Find(lua, index); }

    /// Null when there is no T.
    static T* Find(lua_State* lua, int index) { return dynamic_cast<T*>(ScriptBox::Find<Record>(lua, index)); }
};

/// No record is nil.
template <std::derived_from<google::protobuf::Message> T>
struct ScriptConversion<const T*>
{
    static const char* Name() { return "record"; }

    static void Push(lua_State* lua, const T* record)
    {
        if (record)
            ScriptConversion<T>::Push(lua, *record);
        else
            lua_pushnil(lua);
    }

    static bool Is(lua_State* lua, int index)
    {
        return lua_isnoneornil(lua, index) || ScriptConversion<T>::Is(lua, index);
    }
    static const T* Get(lua_State* lua, int index) { return ScriptConversion<T>::Find(lua, index); }
};

template <class Record>
Record DecodeRecord(const std::string& bytes)
{
    Record record;
    if (!record.ParseFromString(bytes))
        throw std::invalid_argument("these bytes are no " + Record::descriptor()->name());
    return record;
}

/// Has scripts make records from the bytes that they have encoded: `PB_AFXActive(bytes)`.
template <class... Records>
void BindDecodedRecords(lua_State* lua)
{
    (lua_register(lua, Records::descriptor()->name().c_str(), &ScriptEntry<&DecodeRecord<Records>>), ...);
}

} // namespace brigade
