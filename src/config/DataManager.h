#pragma once

#include "config/TableRows.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace google::protobuf
{
class Descriptor;
class Message;
} // namespace google::protobuf

namespace RES
{
enum BattleOptionClientType : int;
enum LanguageType : int;
} // namespace RES

namespace brigade
{

class ConfigTable;
struct TableEntry;

/// How a look-up logs that there is no such row.
enum class Missing
{
    IsError,
    IsWarning
};

/// The configuration tables, each loaded lazily. A row's address is stable until the tables are cleared; whoever keeps
/// one for longer than a call also keeps what HoldTables gives.
class DataManager : public Singleton<DataManager>
{
public:
    /// The row of a key, or null. The key -1 stands for no row, and is not logged.
    template <class Row>
    const Row* Get(int key, Missing missing = Missing::IsError)
    {
        // Fast path for the battle step: one hash look-up in a loaded table.
        const google::protobuf::Message* row = sLoaded<Row> ? sLoaded<Row>->byNumber.Find(key) : nullptr;
        return static_cast<const Row*>(row ? row : Find(IdOf<Row>(), key, missing));
    }

    /// The row of a text, which is compared exactly.
    template <class Row>
    const Row* Get(std::string_view key, Missing missing = Missing::IsError)
    {
        return static_cast<const Row*>(Find(IdOf<Row>(), key, missing));
    }

    /// The row of two keys. A missing first key always is an error.
    template <class Row>
    const Row* Get(int key, int subKey, Missing missing = Missing::IsError)
    {
        return static_cast<const Row*>(Find(IdOf<Row>(), key, subKey, missing));
    }

    template <class Row>
    const Row* Get(int key, std::string_view subKey, Missing missing = Missing::IsError)
    {
        return static_cast<const Row*>(Find(IdOf<Row>(), key, subKey, missing));
    }

    /// All rows of a table whose key is a number; none when the table does not load.
    template <class Row>
    TableRows<Row> GetIntALL()
    {
        return TableRows<Row>(RowsOf(IdOf<Row>()));
    }

    /// All rows of a table whose key is a text.
    template <class Row>
    TableRows<Row> GetStringALL()
    {
        return TableRows<Row>(RowsOf(IdOf<Row>()));
    }

    /// All rows of a table whose key is two numbers.
    template <class Row>
    TableRows<Row> GetDoubleIntALL()
    {
        return TableRows<Row>(RowsOf(IdOf<Row>()));
    }

    /// Those that have the first key. Logs nothing when there is none.
    template <class Row>
    std::vector<const Row*> GetDoubleIntALL(int key)
    {
        std::vector<const Row*> rows;
        for (const google::protobuf::Message* row : RowsOf(IdOf<Row>(), key))
            rows.push_back(static_cast<const Row*>(row));
        return rows;
    }

    /// Whether the table has a row of that key. Logs nothing.
    template <class Row>
    bool Has(int key)
    {
        return Has(IdOf<Row>(), key);
    }

    /// A constant of the battle: an exact fraction.
    FP GetBattleOptionValue(RES::BattleOptionClientType option);

    /// Only the numerator, for the constants that are read as whole numbers.
    int GetBattleOptionNumerator(RES::BattleOptionClientType option);

    /// Makes the texts of a language current; they are read when the next one is asked for.
    void InitPB_KeyWord(RES::LanguageType language);

    /// Loads the tables that a battle would otherwise stop for.
    void PreloadPBRes();

    /// The table that a row, or a part of one, belongs to: it keeps the row's memory, but not the tables current. Null
    /// for a record of anything else.
    std::shared_ptr<const void> OwnerOf(const google::protobuf::Message& row) const;

    /// Pins the current generation of tables while the result lives, whatever is cleared meanwhile.
    std::shared_ptr<const void> HoldTables();

    /// Forgets all rows, so that the next look-up reads the files anew. While somebody holds the tables they stay
    /// current for everybody: rows of old and new files never mix.
    void Clear() override;

    /// Does the same when that table is loaded, and tells whether it was. Rows of other tables may hold copies of its
    /// rows, so they go together; only the texts stand alone.
    template <class Row>
    bool Clear()
    {
        return Clear(IdOf<Row>());
    }

    /// The index of a record type among the tables.
    struct TableId
    {
        explicit TableId(const google::protobuf::Descriptor& type, const RowIndex** slot = nullptr);

        const google::protobuf::Descriptor& record;
        const RowIndex** cache; ///< caches the rows while the table is loaded; may be null
        int index;              ///< -1 when no table holds such records
    };

    // The same look-ups for scripts, which name the record type at run time.
    const google::protobuf::Message* Find(const TableId& id, int key, Missing missing);
    const google::protobuf::Message* Find(const TableId& id, std::string_view key, Missing missing);
    const google::protobuf::Message* Find(const TableId& id, int key, int subKey, Missing missing);
    const google::protobuf::Message* Find(const TableId& id, int key, std::string_view subKey, Missing missing);
    bool Has(const TableId& id, int key);
    const RowIndex& RowsOf(const TableId& id);
    std::vector<google::protobuf::Message*> RowsOf(const TableId& id, int key);

private:
    struct Tables;

    template <class Row>
    static const TableId& IdOf()
    {
        static const TableId id(*Row::descriptor(), &sLoaded<Row>);
        return id;
    }

    bool Clear(const TableId& id);

    /// The table of a record type, read from its file when it is not loaded; null when that fails, which is logged.
    const ConfigTable* CheckData(const TableId& id);
    std::shared_ptr<ConfigTable> LoadPB(const TableEntry& entry);
    Tables& Current();

    /// The rows of a loaded table.
    template <class Row>
    static inline const RowIndex* sLoaded = nullptr;

    std::shared_ptr<Tables> mTables; ///< null after a clear
    std::weak_ptr<Tables> mHeld;     ///< the same ones, which others may still hold then
    std::string mKeyWordTable;       ///< empty until a language is chosen
    std::shared_ptr<ConfigTable> mKeyWords;
};

} // namespace brigade
