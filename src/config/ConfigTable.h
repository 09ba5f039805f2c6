#pragma once

#include "config/TableRegistry.h"
#include "config/TableRows.h"

#include <google/protobuf/arena.h>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace google::protobuf
{
class FieldDescriptor;
class Message;
class Reflection;
} // namespace google::protobuf

namespace brigade
{

/// The rows of one table in file order, indexed by their keys.
class ConfigTable
{
public:
    using Row = google::protobuf::Message;

    /// Reads a table file; null when it is malformed. Of the rows with one key only the first stays.
    static std::unique_ptr<ConfigTable> Read(const TableEntry& entry, std::string_view bytes);

    /// The block sizes of the arena that holds the rows of a file.
    static google::protobuf::ArenaOptions ArenaOptionsFor(size_t fileSize);

    const RowIndex& Rows() const { return mRows; }

    /// The row of a number, or null.
    Row* Find(int key) const { return mRows.byNumber.Find(key); }

    /// The row of a pair of numbers, or null.
    Row* Find(int key, int subKey) const { return mRows.byNumber.Find(Pair(key, subKey)); }

    /// The row of a text, or null.
    Row* Find(std::string_view key) const { return Find(0, key); }

    /// The row of a number and a text, or null.
    Row* Find(int key, std::string_view subKey) const;

    /// Whether the record is a row of this table, or a part of one.
    bool Holds(const Row& record) const;

    /// The rows of a table with two keys that have that first one, in the order of the file. Slow.
    std::vector<Row*> RowsOf(int key) const;

private:
    struct TextKey
    {
        int number;
        std::string_view text;

        bool operator==(const TextKey&) const = default;
    };

    struct TextHash
    {
        size_t operator()(const TextKey& key) const
        {
            return std::hash<std::string_view>()(key.text) ^ static_cast<size_t>(key.number);
        }
    };

    ConfigTable(const TableEntry& entry, size_t fileSize);

    static int64_t Pair(int key, int subKey) { return static_cast<int64_t>(key) << 32 | static_cast<uint32_t>(subKey); }

    /// Indexes a row by its key; false for a duplicate key.
    bool Add(Row& row);

    google::protobuf::Arena mArena;
    const google::protobuf::FieldDescriptor* mKey;
    const google::protobuf::FieldDescriptor* mSubKey; ///< null when one key is enough
    const google::protobuf::Reflection* mReflection;
    bool mHasOneIntKey; ///< as most tables have: the fast path of loading
    RowIndex mRows;
    std::unordered_map<TextKey, Row*, TextHash> mTexts;
};

} // namespace brigade
