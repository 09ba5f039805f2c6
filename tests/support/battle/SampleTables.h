#pragma once

#include "config/ConfigSource.h"

#include <map>

namespace PB_MapStationData
{
class PB_MapStations;
}

namespace brigade
{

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

    /// Puts the numbers that tests count on in place of the sample's own, which may change whenever the game is tuned.
    void UseTestNumbers();

    /// UseTestNumbers, and in the live race each order served gives all the time back and takes nobody else's: who
    /// stands idle is soon out, and those who cook race on.
    void ProlongLiveRace();

    /// Replaces the bytes of the file at an asset path.
    void SetFile(const std::string& path, std::string bytes);

    /// The map of a sample stage.
    PB_MapStationData::PB_MapStations MapOf(int stage);

    std::shared_ptr<const std::string> Read(const std::string& path) override;

private:
    std::string mFolder;
    std::map<std::string, std::shared_ptr<const std::string>> mFiles; ///< those read or changed so far
    ScopedPlug<ConfigSource> mPlug{*this};
};

} // namespace brigade
