#pragma once

#include <span>

namespace google::protobuf
{
class Message;
} // namespace google::protobuf

namespace brigade
{

/// One table that the client reads by key.
struct TableEntry
{
    const char* table;            ///< names the table and its file
    const char* record;           ///< the message of a row, without its package
    const char* key = nullptr;    ///< the key field; the field of number 1 when null
    const char* subKey = nullptr; ///< the second key field of a table that has two

    /// Fills the fields of a fresh row that come from other tables.
    void (*link)(google::protobuf::Message& row) = nullptr;
};

/// All tables but the texts, whose table follows the language.
std::span<const TableEntry> RegisteredTables();

} // namespace brigade
