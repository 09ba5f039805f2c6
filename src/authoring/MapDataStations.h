#pragma once

#include "authoring/AuthoringComponent.h"
#include "battle/kitchen/ConveyAction.h"
#include "battle/kitchen/StationType.h"
#include "battle/map/Direction.h"
#include "battle/types/Team.h"

namespace brigade
{

/// A station; the subclasses add what one kind needs. Each value feeds the like-named field of its map record.
class MapDataStation : public AuthoringComponent
{
public:
    StationType stationType = StationType::NoType;
    std::string stationId;
    bool deathTrigger = false; ///< it crushes
    bool moveAble = false;
    PlayerHandle playerHandle = PlayerHandle::None;
    bool putToTable = false;
    bool putToBin = false;

protected:
    void Describe(Fields& fields) override
    {
        fields("StationType", stationType);
        fields("StationId", stationId);
        fields("DeathTrigger", deathTrigger);
        fields("MoveAble", moveAble);
        fields("PlayerHandle", playerHandle);
        fields("PutToTable", putToTable);
        fields("PutToBin", putToBin);
    }
};

/// A conveyor belt.
class MapDataConvey final : public MapDataStation
{
public:
    Direction direction = Direction::NoDirection;
    Team team = Team::NoTeam;
    ConveyActionType actionType = ConveyActionType::End;

private:
    void Describe(Fields& fields) override
    {
        MapDataStation::Describe(fields);
        fields("Direction", direction);
        fields("Team", team);
        fields("ActionType", actionType);
    }
};

/// A station that hands out an element.
class MapDataFoodBox : public MapDataStation
{
public:
    int elementId = 0;

protected:
    void Describe(Fields& fields) override
    {
        MapDataStation::Describe(fields);
        fields("ElementId", elementId);
    }
};

/// A rod, with the element that searches expect of it.
class MapDataFishingRod final : public MapDataFoodBox
{
};

/// A food from which chefs cut pieces.
class MapDataHugeFood final : public MapDataFoodBox
{
public:
    bool infinite = false;

private:
    void Describe(Fields& fields) override
    {
        MapDataFoodBox::Describe(fields);
        fields("Infinite", infinite);
    }
};

/// Either end of a portal.
class MapDataPortal final : public MapDataStation
{
public:
    int immediately = 0; ///< its delay in milliseconds

private:
    void Describe(Fields& fields) override
    {
        MapDataStation::Describe(fields);
        fields("Immediately", immediately);
    }
};

/// A lucky cat, with the conveyors onto which it puts each team's food.
class MapDataLuckyCat final : public MapDataStation
{
public:
    SceneObjects teamA;
    SceneObjects teamB;

private:
    void Describe(Fields& fields) override
    {
        MapDataStation::Describe(fields);
        fields("TeamA", teamA);
        fields("TeamB", teamB);
    }
};

/// A spray, with the flowerpots that it waters.
class MapDataSpray final : public MapDataStation
{
public:
    SceneObjects deciduousFlowerpot;

private:
    void Describe(Fields& fields) override
    {
        MapDataStation::Describe(fields);
        fields("DeciduousFlowerpot", deciduousFlowerpot);
    }
};

} // namespace brigade
