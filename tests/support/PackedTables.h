#pragma once

#include "framework/DataManager.h"
#include "framework/TableRegistry.h"
#include "support/PackedAssets.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>
#include <memory>
#include <stdexcept>
#include <string>

namespace brigade
{

/// Configuration tables made by a test, from which the client reads while this lives. A table's rows are given as text:
/// `items { id_key: 1 } items { id_key: 2 }`.
class PackedTables
{
public:
    ~PackedTables() { DataManager::Instance()->Clear(); }

    /// Adds the file of a table that is registered.
    void Add(const std::string& table, const std::string& rows)
    {
        for (const TableEntry& entry : RegisteredTables())
            if (table == entry.table)
                return Add(table, entry.record, rows);
        throw std::invalid_argument("no table " + table);
    }

    /// Adds a file with rows of that record.
    void Add(const std::string& table, const std::string& record, const std::string& rows)
    {
        using namespace google::protobuf;
        const auto* schema = DescriptorPool::generated_pool()->FindMessageTypeByName("RES." + record + "Array");
        const std::unique_ptr<Message> file(MessageFactory::generated_factory()->GetPrototype(schema)->New());
        if (!TextFormat::ParseFromString(rows, file.get()))
            throw std::invalid_argument("malformed rows of " + table);
        AddBytes(table, file->SerializeAsString());
    }

    void AddBytes(const std::string& table, std::string_view bytes)
    {
        mAssets.Add("Data/@db/" + table + ".bytes", bytes);
    }

    /// Packs what was added so far; what was loaded before is read again.
    void Open()
    {
        mAssets.Open();
        DataManager::Instance()->Clear();
    }

private:
    PackedAssets mAssets;
};

} // namespace brigade
