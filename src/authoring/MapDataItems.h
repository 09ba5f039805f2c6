#pragma once

#include "authoring/AuthoringComponent.h"
#include "battle/map/Direction.h"
#include "battle/stages/items/ItemType.h"
#include "battle/types/DeathTriggerType.h"
#include "battle/types/Team.h"

namespace brigade
{

/// A map item: a wall, a floor, a trap and so on.
class MapDataItem : public AuthoringComponent
{
public:
    MapItemType itemType = MapItemType::Wall;
    Direction direction = Direction::NoDirection;

protected:
    void Describe(Fields& fields) override
    {
        fields("ItemType", itemType);
        fields("Direction", direction);
    }
};

/// A barrier that lets some teams through.
class MapDataItemEnergy final : public MapDataItem
{
public:
    std::vector<Team> passableTeams;

private:
    void Describe(Fields& fields) override
    {
        MapDataItem::Describe(fields);
        fields("PassableTeams", passableTeams);
    }
};

/// A pond and what is caught in it; its item type cannot be changed.
class MapDataItemFishpond final : public MapDataItem
{
public:
    int elementId = 0;

    void Reset() override { OnValidate(); }
    void OnValidate() override { itemType = MapItemType::Fishpond; }

private:
    void Describe(Fields& fields) override
    {
        MapDataItem::Describe(fields);
        fields("ElementId", elementId);
    }
};

/// How a death item kills.
class MapDataDeathTrigger final : public AuthoringComponent
{
public:
    DeathTriggerType deathTriggerType = DeathTriggerType::Normal;

private:
    void Describe(Fields& fields) override { fields("DeathTriggerType", deathTriggerType); }
};

/// Where a non-player character starts.
class MapDataNpc final : public AuthoringComponent
{
public:
    int npcId = 0;
    int restTime1 = 0; ///< milliseconds that it idles at a bonfire
    int restTime2 = 0; ///< milliseconds between two bonfires
    std::vector<int> bonfires;
    int skillId = 0;

private:
    void Describe(Fields& fields) override
    {
        fields("NpcId", npcId);
        fields("RestTime1", restTime1);
        fields("RestTime2", restTime2);
        fields("Bonfires", bonfires);
        fields("SkillId", skillId);
    }
};

/// Makes the mover of the same object a train.
class MapDataTrain final : public AuthoringComponent
{
public:
    int trainId = 0;
    int refreshTimes = 0; ///< stops between two refills
    SceneObjects wheels;
    SceneObjects lights;
    SceneObjects hugeFoods;

private:
    void Describe(Fields& fields) override
    {
        fields("trainId", trainId);
        fields("refreshTimes", refreshTimes);
        fields("wheels", wheels);
        fields("lights", lights);
        fields("hugeFoods", hugeFoods);
    }
};

/// Marks a slime.
class MapDataSlime final : public AuthoringComponent
{
public:
    int id = 0;

private:
    void Describe(Fields& fields) override { fields("Id", id); }
};

} // namespace brigade
