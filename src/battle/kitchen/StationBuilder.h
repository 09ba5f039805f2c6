#pragma once

#include "fixedpoint/FPVector.h"

#include <memory>

namespace PB_MapStationData
{
class PB_MapStation;
} // namespace PB_MapStationData

namespace brigade
{

/// Writes the map record of a station that scripts make during a battle. Vectors are rounded down to tenths.
class StationBuilder
{
public:
    StationBuilder();
    StationBuilder(StationBuilder&&) noexcept;
    StationBuilder& operator=(StationBuilder&&) noexcept;
    ~StationBuilder();

    StationBuilder& SetStationType(int type);
    StationBuilder& SetTeam(int team);
    StationBuilder& SetPos(FPVector position);
    StationBuilder& SetSize(FPVector size);
    /// The only setter that is traced.
    StationBuilder& SetRotation(FPVector degrees);
    StationBuilder& SetMoveAble(bool moveAble);
    StationBuilder& SetElementId(int elementId);
    StationBuilder& SetAttachPoint(FPVector offset);
    StationBuilder& SetIsMoveStation(bool isMoveStation);
    StationBuilder& SetActionType(int actionType);
    StationBuilder& SetPlayerHandle(int playerHandle);
    StationBuilder& SetPutToTable(bool putToTable);
    StationBuilder& SetPutToBin(bool putToBin);
    StationBuilder& SetImmediately(int milliseconds);
    StationBuilder& SetDirection(int direction);

    const PB_MapStationData::PB_MapStation& Build() const { return *mPbMapStation; }

private:
    std::unique_ptr<PB_MapStationData::PB_MapStation> mPbMapStation;
};

} // namespace brigade
