/*
 * Parses a table file into protobuf messages on an arena and indexes them by key through
 * reflection, so one class serves tables of different record types. Read builds the table, parses
 * the file into the table's own arena, then passes each row through Add, the entry's link function
 * and the ordered list. Numbers and pairs of numbers go to one index, keys with a text to a hash
 * map. Rows, and the text views used as keys, live as long as the table.
 */
#include "config/ConfigTable.h"

#include "core/Debugger.h"
#include "core/TextRepair.h"

#include <algorithm>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <iterator>
#include <string>

namespace brigade
{

namespace
{

using google::protobuf::ArenaOptions;
using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

/// Rows take about this many times the bytes of their file.
constexpr size_t Unpacked = 4;
constexpr size_t SmallestBlock = 1 << 10;
constexpr size_t LargestBlock = 1 << 20;

const Descriptor& Schema(const std::string& name)
{
    return *DescriptorPool::generated_pool()->FindMessageTypeByName("RES." + name);
}

bool IsText(const FieldDescriptor& field)
{
    return field.type() == FieldDescriptor::TYPE_STRING;
}

int Number(const Message& row, const FieldDescriptor& field)
{
    const auto& reflection = *row.GetReflection();
    // Protobuf reflection is strict about types: GetInt32 on an enum field is a fatal error, so
    // enums take their own getter.
    return field.enum_type() ? reflection.GetEnumValue(row, &field) : reflection.GetInt32(row, &field);
}

/// The text inside the row.
std::string_view Text(const Message& row, const FieldDescriptor& field)
{
    static std::string unused;
    return row.GetReflection()->GetStringReference(row, &field, &unused);
}

std::string KeyText(const Message& row, const FieldDescriptor& field)
{
    return IsText(field) ? std::string(Text(row, field)) : std::to_string(Number(row, field));
}

} // namespace

ArenaOptions ConfigTable::ArenaOptionsFor(size_t fileSize)
{
    ArenaOptions options;
    // A file of 100 bytes would ask for 400 and gets 1024; one of 10000 gets 40000; from 256 KiB
    // on the first block stays at 1 MiB.
    options.start_block_size = std::clamp(Unpacked * fileSize, SmallestBlock, LargestBlock);
    options.max_block_size = LargestBlock;
    return options;
}

ConfigTable::ConfigTable(const TableEntry& entry, size_t fileSize) : mArena(ArenaOptionsFor(fileSize))
{
    const Descriptor& schema = Schema(entry.record);
    mKey = entry.key ? schema.FindFieldByName(entry.key) : schema.FindFieldByNumber(1);
    mSubKey = entry.subKey ? schema.FindFieldByName(entry.subKey) : nullptr;
    mReflection = MessageFactory::generated_factory()->GetPrototype(&schema)->GetReflection();
    // An enum key has another cpp type, so such a table goes through Number instead.
    mHasOneIntKey = !mSubKey && mKey->cpp_type() == FieldDescriptor::CPPTYPE_INT32;
}

std::unique_ptr<ConfigTable> ConfigTable::Read(const TableEntry& entry, std::string_view bytes)
{
    std::unique_ptr<ConfigTable> table(new ConfigTable(entry, bytes.size()));

    const Descriptor& fileSchema = Schema(std::string(entry.record) + "Array");
    Message& file = *MessageFactory::generated_factory()->GetPrototype(&fileSchema)->New(&table->mArena);
    if (!TextRepair::Parse(file, bytes))
        return nullptr;

        // The recommended reflection calls cost more for each row than indexing it does.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    auto& rows = *file.GetReflection()->MutableRepeatedPtrField<Row>(&file, fileSchema.field(0));
#pragma GCC diagnostic pop
    table->mRows.inOrder.reserve(rows.size());
    table->mRows.byNumber = KeyIndex<Row>(rows.size());
    for (Row& row : rows)
    {
        // Add comes first, so that a repeated row is neither linked nor listed.
        if (!table->Add(row))
        {
            Debugger::LogError("Table {0}: the key {1} {2} is repeated", entry.table, KeyText(row, *table->mKey),
                               table->mSubKey ? KeyText(row, *table->mSubKey) : "");
            continue;
        }
        if (entry.link)
            entry.link(row);
        table->mRows.inOrder.push_back(&row);
    }
    return table;
}

ConfigTable::Row* ConfigTable::Find(int key, std::string_view subKey) const
{
    const auto found = mTexts.find({key, subKey});
    return found == mTexts.end() ? nullptr : found->second;
}

bool ConfigTable::Holds(const Row& record) const
{
    // Parts of a message share its arena, which is why they count too; a record on the heap has a
    // null arena and matches no table.
    return record.GetArena() == &mArena;
}

std::vector<ConfigTable::Row*> ConfigTable::RowsOf(int key) const
{
    std::vector<Row*> rows;
    // Scans all rows, because the indexes know only whole keys. The first key must be a number or
    // an enum.
    std::copy_if(mRows.inOrder.begin(), mRows.inOrder.end(), std::back_inserter(rows),
                 [&](const Row* row) { return Number(*row, *mKey) == key; });
    return rows;
}

bool ConfigTable::Add(Row& row)
{
    // The map keeps a view into the row, so the key's text must not change afterwards. The number
    // 0 matches what Find passes for a text alone.
    if (!mHasOneIntKey && IsText(*mKey))
        return mTexts.try_emplace({0, Text(row, *mKey)}, &row).second;

    // The key -1 stands for no row everywhere: such a row is not indexed, only iterated.
    const int key = mHasOneIntKey ? mReflection->GetInt32(row, mKey) : Number(row, *mKey);
    if (!mSubKey)
        return key == -1 || mRows.byNumber.Add(key, &row);
    if (IsText(*mSubKey))
        return mTexts.try_emplace({key, Text(row, *mSubKey)}, &row).second;
    // The first key fills the upper 32 bits: 2 and 5 give 8589934597. A repeated pair makes this
    // false, while a repeated first key alone does not.
    return mRows.byNumber.Add(Pair(key, Number(row, *mSubKey)), &row);
}

} // namespace brigade
