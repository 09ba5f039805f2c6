#pragma once

#include "config/ConfigSource.h"

#include <map>

namespace PB_MapStationData
{
class PB_MapStations;
}

namespace brigade
{

/// Whose numbers a fixture goes by: see SampleTables::UseTestTables.
enum class TablesOf
{
    Tests,
    Sample
};

/// Serves the sample tables from the folder of encoded files while it lives, with the changes that a test makes.
class SampleTables : public ConfigSource
{
public:
    explicit SampleTables(std::string folder);
    ~SampleTables() override;

    /// Changes the row with that key, or adds it: `Set("order", "id_key: 1001 battle_time: 5")`. Fields that the text
    /// names are replaced, lists too; the others stay.
    void Set(const std::string& table, const std::string& row);

    /// Replaces a table by these rows: `items { ... } items { ... }`.
    void Replace(const std::string& table, const std::string& rows);

    /// Puts the rows that tests count on, those of the folder `tables` beside this file, before the sample's own, which
    /// change whenever the game is tuned. Of these it keeps what has other keys, such as a new stage.
    void UseTestTables();

    /// UseTestTables, and in the live race each order served gives all the time back and takes nobody else's: who
    /// stands idle is soon out, and those who cook race on.
    void ProlongLiveRace();

    /// Replaces the bytes of the file at an asset path.
    void SetFile(const std::string& path, std::string bytes);

    /// The map of a sample stage.
    PB_MapStationData::PB_MapStations MapOf(int stage);

    std::shared_ptr<const std::string> Read(const std::string& path) override;

private:
    /// An encoded table with the tests' rows; nothing for a file of which they have none.
    std::shared_ptr<const std::string> ReadTestTable(const std::string& path) const;

    std::string mFolder;
    bool mUsesTestTables = false;
    std::map<std::string, std::shared_ptr<const std::string>> mFiles; ///< those read or changed so far
    ScopedPlug<ConfigSource> mPlug{*this};
};

} // namespace brigade
