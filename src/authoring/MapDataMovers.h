#pragma once

#include "authoring/MapDataArea.h"
#include "authoring/MapDataBezierSpline.h"

namespace brigade
{

/// What both kinds of mover have: paths, a body, and the block areas that travel with them.
class MapDataMoveStationBase : public AuthoringComponent
{
public:
    std::vector<Handle<MapDataArea>> bindBlockAreas;
    MoveType moveType = MoveType::Station;
    std::vector<Handle<MapDataBezierSpline>> pathArrays;

protected:
    void Describe(Fields& fields) override
    {
        fields("BindBlockAreas", bindBlockAreas);
        fields("MoveType", moveType);
        fields("pathArrays", pathArrays);
    }
};

/// A mover with a timetable.
class MapDataMoveSplineConfig final : public MapDataMoveStationBase
{
public:
    bool rotate = false;      ///< it faces where it travels
    bool moveDisable = false; ///< it is inactive while it travels
    int warningTime = 1500;   ///< milliseconds

private:
    void Describe(Fields& fields) override
    {
        MapDataMoveStationBase::Describe(fields);
        fields("rotate", rotate);
        fields("MoveDisable", moveDisable);
        fields("WarningTime", warningTime);
    }
};

/// A mover that waits for a trigger.
class MapDataMoveTriggerConfig final : public MapDataMoveStationBase
{
public:
    TriggerType triggerType = TriggerType::PayFood;
    StationState stationState = StationState::S0;

private:
    void Describe(Fields& fields) override
    {
        MapDataMoveStationBase::Describe(fields);
        fields("triggerType", triggerType);
        fields("stationState", stationState);
    }
};

/// A marker that follows a mover through the scene.
class MapDataMovePosConfig final : public AuthoringComponent
{
public:
    Handle<MapDataMoveSplineConfig> bindMovePointConfig;

private:
    void Describe(Fields& fields) override { fields("BindMovePointConfig", bindMovePointConfig); }

    void Update() override
    {
        if (!bindMovePointConfig)
            return;
        GetTransform().SetPosition(bindMovePointConfig->GetTransform().Position());
        GetTransform().SetRotation(bindMovePointConfig->GetTransform().Rotation());
    }
};

} // namespace brigade
