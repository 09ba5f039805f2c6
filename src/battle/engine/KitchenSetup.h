#pragma once

namespace PB_MapStationData
{
class PB_MapStations;
} // namespace PB_MapStationData

namespace RES
{
class PB_BattleInfo;
class SingleElementInitConfig;
} // namespace RES

namespace brigade
{

/// Puts the objects of a map and a stage row into the battle. Guids are traced, so the order of creation is fixed.
class KitchenSetup
{
public:
    /// Both must outlive the objects.
    KitchenSetup(const PB_MapStationData::PB_MapStations& map, const RES::PB_BattleInfo& stage)
        : mMap(map), mStage(stage)
    {
    }

    /// The chefs of the room's members, which fixes their seats; then the NPCs; then the chefs' skills.
    void InitCharacters() const;

    /// The stations, then the map items.
    void InitStationsAndItems() const;

    /// Shares the map's slime cells out among the slimes; needs the lattice.
    void InitSlimeArea() const;

    /// Shows the marmots their bonfires.
    void InitNpcStation() const;

    /// The utensils that a round starts with.
    void InitUtensil() const;

    /// The foods that a round starts with; they may lie in those utensils.
    void InitElement() const;

private:
    void InitChefs() const;
    static void PlaceFood(const RES::SingleElementInitConfig& entry);

    const PB_MapStationData::PB_MapStations& mMap;
    const RES::PB_BattleInfo& mStage;
};

} // namespace brigade
