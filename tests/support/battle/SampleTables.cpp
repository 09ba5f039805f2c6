/*
 * Serves encoded table files from memory and edits them through protobuf reflection, so that one
 * piece of code handles tables of different record types. Read takes a file from mFiles first,
 * then from the tests' rows if they are in use, then from the folder. Set and Replace parse text,
 * encode the whole table again and store it through SetFile. Changes to what is served are
 * followed by clearing DataManager, which would otherwise go on with rows it had loaded before.
 */
#include "support/battle/SampleTables.h"

#include "config/DataManager.h"
#include "config/TableRegistry.h"
#include "support/EncodedMessage.h"
#include "support/battle/LocalBattle.h"

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

#include <filesystem>
#include <fstream>
#include <google/protobuf/reflection.h>
#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>
#include <stdexcept>

namespace brigade
{

namespace
{

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

const TableEntry& EntryOf(const std::string& table)
{
    for (const TableEntry& entry : RegisteredTables())
        if (table == entry.table)
            return entry;
    throw std::invalid_argument("no table " + table);
}

std::string PathOf(const std::string& table)
{
    return "Data/@db/" + table + ".bytes";
}

std::shared_ptr<const std::string> ReadFile(const std::string& path)
{
    std::ifstream file{path, std::ios::binary};
    return file ? std::make_shared<const std::string>(std::istreambuf_iterator<char>(file),
                                                      std::istreambuf_iterator<char>())
                : nullptr;
}

void MergeText(const std::string& text, Message& message)
{
    if (!google::protobuf::TextFormat::MergeFromString(text, &message))
        throw std::invalid_argument("no " + message.GetTypeName() + ": " + text);
}

const FieldDescriptor* RowsOf(const Message& table)
{
    // Relies on each array message having its rows in field 1.
    return table.GetDescriptor()->FindFieldByNumber(1);
}

/// The row of a table that has the same key, appended if there is none.
Message& RowLike(const Message& row, const TableEntry& entry, Message& table)
{
    const auto& schema = *row.GetDescriptor();
    // Without a named key the record's field 1 is the key; a sub key, where there is one, must
    // match as well.
    std::vector<const FieldDescriptor*> keys{entry.key ? schema.FindFieldByName(entry.key)
                                                       : schema.FindFieldByNumber(1)};
    if (entry.subKey)
        keys.push_back(schema.FindFieldByName(entry.subKey));

    const auto& reflection = *table.GetReflection();
    for (int i = 0; i < reflection.FieldSize(table, RowsOf(table)); ++i)
    {
        Message& other = *reflection.MutableRepeatedMessage(&table, RowsOf(table), i);
        if (google::protobuf::util::MessageDifferencer().CompareWithFields(row, other, keys, keys))
            return other;
    }
    // The new row is still empty, without even its key. Callers have to fill it, and ReadTestTable
    // recognises it by its size of 0.
    return *reflection.AddMessage(&table, RowsOf(table));
}

} // namespace

SampleTables::SampleTables(std::string folder) : mFolder(std::move(folder))
{
    DataManager::Instance()->Clear();
}

SampleTables::~SampleTables()
{
    DataManager::Instance()->Clear();
}

void SampleTables::Set(const std::string& table, const std::string& row)
{
    const TableEntry& entry = EntryOf(table);
    const auto file = MakeMessage(std::string("RES.") + entry.record + "Array");
    // Builds on what Read serves now, so several calls of Set add up. Without a file the table
    // starts empty.
    if (const auto bytes = Read(PathOf(table)))
        file->ParseFromString(*bytes);

    const auto change = MakeMessage(std::string("RES.") + entry.record);
    MergeText(row, *change);
    Message& changed = RowLike(*change, entry, *file);
    std::vector<const FieldDescriptor*> named;
    change->GetReflection()->ListFields(*change, &named);
    // Merging text appends to lists, so the named fields are emptied first; otherwise a list of 1,
    // 2 changed to 3 would end as 1, 2, 3.
    for (const FieldDescriptor* field : named)
        changed.GetReflection()->ClearField(&changed, field);
    MergeText(row, changed); // the text again, since only it knows the fields that become 0
    SetFile(PathOf(table), file->SerializeAsString());
}

void SampleTables::Replace(const std::string& table, const std::string& rows)
{
    const auto file = MakeMessage(std::string("RES.") + EntryOf(table).record + "Array");
    MergeText(rows, *file);
    SetFile(PathOf(table), file->SerializeAsString());
}

void SampleTables::UseTestTables()
{
    mUsesTestTables = true;
    // This also drops what Set, Replace and SetFile changed before, so call it ahead of them.
    mFiles.clear();
    DataManager::Instance()->Clear();
}

void SampleTables::ProlongLiveRace()
{
    UseTestTables();
    Set("order", "id_key: " + std::to_string(Stages::LiveRace) + " serve_increase_time: 90 serve_reduce_time: 0");
}

void SampleTables::SetFile(const std::string& path, std::string bytes)
{
    // Readers that still hold the former bytes keep them, since the pointer is replaced and not
    // the string behind it.
    mFiles[path] = std::make_shared<const std::string>(std::move(bytes));
    DataManager::Instance()->Clear();
}

PB_MapStationData::PB_MapStations SampleTables::MapOf(int stage)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_Stage>(stage);
    // An unknown stage, an absent file and bytes that do not parse all end in the exception below.
    const auto bytes = row ? ReadResource(row->data_path()) : nullptr;
    PB_MapStationData::PB_MapStations map;
    if (!bytes || !map.ParseFromString(*bytes))
        throw std::invalid_argument("no map of stage " + std::to_string(stage));
    return map;
}

std::shared_ptr<const std::string> SampleTables::Read(const std::string& path)
{
    // A file found nowhere leaves a null entry, which does not count as known: the next call looks
    // again.
    auto& bytes = mFiles[path];
    if (!bytes && mUsesTestTables)
        bytes = ReadTestTable(path);
    if (!bytes)
        bytes = ReadFile(mFolder + "/" + path);
    return bytes;
}

std::shared_ptr<const std::string> SampleTables::ReadTestTable(const std::string& path) const
{
    // Once a process, since every kitchen asks for them.
    static std::map<std::string, std::shared_ptr<const std::string>> tables;
    if (const auto known = tables.find(path); known != tables.end())
        return known->second;
    const std::string name = std::filesystem::path(path).stem();
    // The comparison with PathOf keeps out files elsewhere that merely share a table's name: only
    // Data/@db/order.bytes may take the rows of order.pbtxt.
    const auto ownRows = path == PathOf(name) ? ReadFile(BRIGADE_TEST_TABLES "/" + name + ".pbtxt") : nullptr;
    // The null is remembered too, so that a file without test rows is not looked for again.
    if (!ownRows)
        return tables[path] = nullptr;

    const TableEntry& entry = EntryOf(name);
    const auto rows = MakeMessage(std::string("RES.") + entry.record + "Array");
    MergeText(*ownRows, *rows);
    const auto sample = MakeMessage(rows->GetTypeName());
    if (const auto bytes = ReadFile(mFolder + "/" + path))
        sample->ParseFromString(*bytes);
    // Starts from the tests' rows and adds from the sample. If the tests have key 1001 and the
    // sample 1001 and 1002, the tests' 1001 stays untouched and 1002 is copied.
    for (const Message& row : sample->GetReflection()->GetRepeatedFieldRef<Message>(*sample, RowsOf(*sample)))
        if (Message& own = RowLike(row, entry, *rows); own.ByteSizeLong() == 0) // appended
            own.CopyFrom(row);
    return tables[path] = std::make_shared<const std::string>(rows->SerializeAsString());
}

} // namespace brigade
