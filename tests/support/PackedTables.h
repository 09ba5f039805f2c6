#pragma once

#include "config/DataManager.h"
#include "config/TableRegistry.h"
#include "support/EncodedMessage.h"
#include "support/PackedAssets.h"

#include <google/protobuf/text_format.h>
#include <stdexcept>
#include <string>

namespace brigade
{

/// Configuration tables, and other assets, made by a test, from which the client reads while this lives. A table's rows
/// are given as text: `items { id_key: 1 } items { id_key: 2 }`.
class PackedTables : public PackedAssets
{
public:
    ~PackedTables() { DataManager::Instance()->Clear(); }

    /// Adds the file of a table that is registered.
    void AddTable(const std::string& table, const std::string& rows)
    {
        for (const TableEntry& entry : RegisteredTables())
            if (table == entry.table)
                return AddTable(table, entry.record, rows);
        throw std::invalid_argument("no table " + table);
    }

    /// Adds a file with rows of that record.
    void AddTable(const std::string& table, const std::string& record, const std::string& rows)
    {
        const auto file = MakeMessage("RES." + record + "Array");
        if (!google::protobuf::TextFormat::ParseFromString(rows, file.get()))
            throw std::invalid_argument("malformed rows of " + table);
        AddTableFile(table, file->SerializeAsString());
    }

    void AddTableFile(const std::string& table, std::string_view bytes) { Add("Data/@db/" + table + ".bytes", bytes); }

    /// Packs what was added so far; what was loaded before is read again.
    void Open()
    {
        PackedAssets::Open();
        DataManager::Instance()->Clear();
    }
};

} // namespace brigade
