/*
 * Loads configuration tables on demand and finds their rows by key. Look-ups go through CheckData,
 * which picks a table by its registry index and reads its file at first use, then through the
 * table's own index. Loaded tables form a generation: mTables owns it, mHeld still reaches it
 * after a clear if someone else holds it, and its end empties the static caches behind the fast
 * path of Get. The localised texts stand outside the generation and follow the chosen language, so
 * InitPB_KeyWord must run before they are looked up.
 */
#include "config/DataManager.h"

#include "config/ConfigSource.h"
#include "config/ConfigTable.h"
#include "core/Debugger.h"

#include "battleinfo.pb.h"
#include "language.pb.h"
#include "text.pb.h"

#include <algorithm>
#include <utility>

namespace brigade
{

namespace
{

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::Message;

/// The index of the localised texts: after the registered tables.
int KeyWordIndex()
{
    // This is one past the last slot of Tables::loaded, so callers must test for it before they
    // index there.
    return static_cast<int>(RegisteredTables().size());
}

int IndexOf(const Descriptor& record)
{
    if (&record == RES::PB_KeyWord::descriptor())
        return KeyWordIndex();
    const auto tables = RegisteredTables();
    const auto found = std::find_if(tables.begin(), tables.end(),
                                    [&](const TableEntry& entry) { return record.name() == entry.record; });
    return found == tables.end() ? -1 : static_cast<int>(found - tables.begin());
}

void LogMissing(Missing missing, const std::string& text)
{
    if (missing == Missing::IsError)
        Debugger::LogError(text);
    else
        Debugger::LogWarning(text);
}

/// The row of one key; logs when a table that is there has none.
template <class Key>
const Message* FindRow(const ConfigTable* table, const char* getter, const Descriptor& record, Key key, Missing missing)
{
    // CheckData has already logged why there is no table.
    if (!table)
        return nullptr;
    const Message* row = table->Find(key);
    if (!row)
        LogMissing(missing, fmt::format("{}:{} NO FIND key: {}", getter, record.name(), key));
    return row;
}

/// The row of two keys; logs which of them is missing.
template <class SubKey>
const Message* FindPair(const ConfigTable& table, const Descriptor& record, int key, SubKey subKey, Missing missing)
{
    if (const Message* row = table.Find(key, subKey))
        return row;
    // The slow scan runs only after a miss, to tell an unknown first key, which is an error
    // whatever the caller passed, from an unknown second one.
    if (table.RowsOf(key).empty())
        Debugger::LogError("Get:{0} key: {1}", record.name(), key);
    else
        LogMissing(missing, fmt::format("Get:{} key: {} subkey: {}", record.name(), key, subKey));
    return nullptr;
}

} // namespace

/// One generation of tables, by their index in the registry.
struct DataManager::Tables
{
    // The cache slots are static and point into these tables, so they must be emptied before the
    // rows go. This runs when the last holder lets go, not at the clear, so the fast path keeps
    // working for a generation that is held.
    ~Tables()
    {
        for (const RowIndex** cache : caches)
            *cache = nullptr;
    }

    std::vector<std::shared_ptr<ConfigTable>> loaded{RegisteredTables().size()};
    std::vector<const RowIndex**> caches;
};

DataManager::TableId::TableId(const Descriptor& type, const RowIndex** slot)
    : record(type), cache(slot), index(IndexOf(type))
{
}

FP DataManager::GetBattleOptionValue(RES::BattleOptionClientType option)
{
    const auto* row = Get<RES::PB_BattleOptionClient>(option);
    // Both parts become FP before the division: 3 and 4 as integers would give 0. A missing row
    // gives zero.
    return row ? FP(row->arg1()) / FP(row->arg2()) : FP();
}

int DataManager::GetBattleOptionNumerator(RES::BattleOptionClientType option)
{
    const auto* row = Get<RES::PB_BattleOptionClient>(option);
    return row ? row->arg1() : 0;
}

void DataManager::InitPB_KeyWord(RES::LanguageType language)
{
    const auto* row = Get<RES::PB_Language>(language);
    mKeyWordTable = row ? row->keyword_table() : "keyword_en";
    // Rows of the former language end here, unless somebody keeps what OwnerOf gave for them.
    mKeyWords.reset();
}

// These ids carry no cache slot, so the tables are loaded but the fast path stays off until the
// first typed look-up fills its slot.
void DataManager::PreloadPBRes()
{
    // What a battle would otherwise read between two frames.
    for (const char* record : {"PB_Player_State", "PB_ElementsModel", "PB_ElementsTransform",
                               "PB_BattleOrderConfigGroup", "PB_SkillMissile", "PB_ButtonLocation", "PB_TutorialRes"})
        CheckData(TableId(*DescriptorPool::generated_pool()->FindMessageTypeByName(std::string("RES.") + record)));
}

std::shared_ptr<const void> DataManager::OwnerOf(const Message& row) const
{
    const auto owns = [&](const std::shared_ptr<ConfigTable>& table) { return table && table->Holds(row); };
    if (owns(mKeyWords))
        return mKeyWords;
    // Asks mHeld rather than mTables, so that rows of a cleared generation that is still held find
    // their owner too.
    const auto current = mHeld.lock();
    if (!current)
        return nullptr;
    const auto found = std::find_if(current->loaded.begin(), current->loaded.end(), owns);
    return found == current->loaded.end() ? nullptr : *found;
}

std::shared_ptr<const void> DataManager::HoldTables()
{
    // Called for its effect: before the first look-up, or once a cleared generation has ended,
    // mHeld is empty and there would be nothing to pin.
    Current();
    return mHeld.lock();
}

void DataManager::Clear()
{
    mTables.reset();
    // HoldTables does not pin the texts, so they are read anew even while the other tables stay.
    mKeyWords.reset();
}

bool DataManager::Clear(const TableId& id)
{
    if (id.index == KeyWordIndex())
        return std::exchange(mKeyWords, nullptr) != nullptr;
    // The index -1 must be ruled out before it reaches the vector. One loaded table is enough to
    // drop the whole generation.
    const auto current = mHeld.lock();
    if (!current || id.index == -1 || !current->loaded[id.index])
        return false;
    mTables.reset();
    return true;
}

const Message* DataManager::Find(const TableId& id, int key, Missing missing)
{
    // The test comes before CheckData, so asking for no row does not load a table either.
    return key == -1 ? nullptr : FindRow(CheckData(id), "_GetInt", id.record, key, missing);
}

const Message* DataManager::Find(const TableId& id, std::string_view key, Missing missing)
{
    if (key.empty())
    {
        Console::Write(LogLevel::Error, "DBManager Get " + id.record.name() + " ");
        return nullptr;
    }
    return FindRow(CheckData(id), "_GetString", id.record, key, missing);
}

const Message* DataManager::Find(const TableId& id, int key, int subKey, Missing missing)
{
    // Either key being -1 means no row, and gives null without a log.
    const ConfigTable* table = key == -1 || subKey == -1 ? nullptr : CheckData(id);
    return table ? FindPair(*table, id.record, key, subKey, missing) : nullptr;
}

const Message* DataManager::Find(const TableId& id, int key, std::string_view subKey, Missing missing)
{
    const ConfigTable* table = key == -1 || subKey.empty() ? nullptr : CheckData(id);
    return table ? FindPair(*table, id.record, key, subKey, missing) : nullptr;
}

bool DataManager::Has(const TableId& id, int key)
{
    const ConfigTable* table = key == -1 ? nullptr : CheckData(id);
    return table && table->Find(key);
}

const RowIndex& DataManager::RowsOf(const TableId& id)
{
    // The result is a reference, so the empty index has to outlive the call.
    static const RowIndex none;
    const ConfigTable* table = CheckData(id);
    return table ? table->Rows() : none;
}

std::vector<Message*> DataManager::RowsOf(const TableId& id, int key)
{
    const ConfigTable* table = key == -1 ? nullptr : CheckData(id);
    return table ? table->RowsOf(key) : std::vector<Message*>();
}

const ConfigTable* DataManager::CheckData(const TableId& id)
{
    if (id.index == -1 || (id.index == KeyWordIndex() && mKeyWordTable.empty()))
    {
        Console::Write(LogLevel::Error, "需要在DataManager@LoadPB的Init中Register表 " + id.record.full_name());
        return nullptr;
    }
    if (id.index == KeyWordIndex())
    {
        if (!mKeyWords)
            mKeyWords = LoadPB({mKeyWordTable.c_str(), "PB_KeyWord"});
        return mKeyWords.get();
    }
    Tables& tables = Current();
    auto& table = tables.loaded[id.index];
    // A failed load leaves the slot null, so the next look-up tries the file, and logs, again.
    if (!table)
        table = LoadPB(RegisteredTables()[id.index]);
    // Fills an empty slot once and notes it in the generation, whose destructor empties it.
    // Without that note the slot would dangle after a clear.
    if (table && id.cache && !*id.cache)
    {
        *id.cache = &table->Rows();
        tables.caches.push_back(id.cache);
    }
    return table.get();
}

std::shared_ptr<ConfigTable> DataManager::LoadPB(const TableEntry& entry)
{
    // The table name "station" gives "Data/@db/station.bytes".
    const std::string path = "Data/@db/" + std::string(entry.table) + ".bytes";
    const auto file = ConfigSource::Instance().Read(path);
    if (!file)
    {
        Console::Write(LogLevel::Error, "MISSING " + path);
        return nullptr;
    }
    auto table = ConfigTable::Read(entry, *file);
    if (!table)
        Debugger::LogError("Malformed table {0}", path);
    return table;
}

// Returning the held generation does not put it back into mTables. Suppose a battle holds the
// tables and Clear is called: look-ups go on in the old rows, and the first one after the battle
// lets go starts an empty generation.
DataManager::Tables& DataManager::Current()
{
    if (!mTables)
    {
        // While somebody holds the tables that were cleared, they stay the current ones.
        if (const auto held = mHeld.lock())
            return *held;
        mTables = std::make_shared<Tables>();
        mHeld = mTables;
    }
    return *mTables;
}

} // namespace brigade
