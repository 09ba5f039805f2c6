/*
 * Fills a map record step by step, so that a script can describe a station the way the map does.
 * Each setter writes one field and returns the builder for chaining, and the order of the calls
 * does not matter. StationFactory::Get reads the finished record through Build, and the station
 * then copies it.
 */
#include "battle/kitchen/StationBuilder.h"

#include "battle/engine/EvolutionManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

namespace
{

// The record holds whole tenths: 1.25 becomes 12.5 and is stored as 12, so finer detail is lost.
void WriteTenths(PB_MapStationData::PB_MapDataVec3& tenths, FPVector value)
{
    tenths.set_x((value.X * 10).AsInt());
    tenths.set_y((value.Y * 10).AsInt());
    tenths.set_z((value.Z * 10).AsInt());
}

} // namespace

StationBuilder::StationBuilder() : mPbMapStation(std::make_unique<PB_MapStationData::PB_MapStation>())
{
}
// Defaulted here and not in the header, because unique_ptr needs the complete record type to
// delete it. A builder that was moved from holds no record and must not be used until another is
// assigned to it.
StationBuilder::StationBuilder(StationBuilder&&) noexcept = default;
StationBuilder& StationBuilder::operator=(StationBuilder&&) noexcept = default;
StationBuilder::~StationBuilder() = default;

StationBuilder& StationBuilder::SetPos(FPVector position)
{
    WriteTenths(*mPbMapStation->mutable_pos()->mutable_position(), position);
    return *this;
}

StationBuilder& StationBuilder::SetSize(FPVector size)
{
    WriteTenths(*mPbMapStation->mutable_dtm()->mutable_dtmsize(), size);
    return *this;
}

StationBuilder& StationBuilder::SetRotation(FPVector degrees)
{
    EvolutionManager::LogTrack(TraceId::StationBuilderSetRotation, degrees);
    // Position and rotation are separate parts of the same pos message, so neither setter disturbs
    // the other.
    WriteTenths(*mPbMapStation->mutable_pos()->mutable_rotation(), degrees);
    return *this;
}

StationBuilder& StationBuilder::SetAttachPoint(FPVector offset)
{
    // An offset in the station's own frame; Station::Reset turns it into a world point.
    WriteTenths(*mPbMapStation->mutable_attachpoint()->mutable_position(), offset);
    return *this;
}

StationBuilder& StationBuilder::SetStationType(int type)
{
    // StationFactory::Get picks the class by this number, so a type without a class there yields
    // no station.
    mPbMapStation->set_stationtype(type);
    return *this;
}

StationBuilder& StationBuilder::SetTeam(int team)
{
    mPbMapStation->set_team(team);
    return *this;
}

StationBuilder& StationBuilder::SetMoveAble(bool moveAble)
{
    mPbMapStation->set_moveable(moveAble);
    return *this;
}

StationBuilder& StationBuilder::SetElementId(int elementId)
{
    mPbMapStation->set_elementid(elementId);
    return *this;
}

StationBuilder& StationBuilder::SetIsMoveStation(bool isMoveStation)
{
    mPbMapStation->set_ismovestation(isMoveStation);
    return *this;
}

StationBuilder& StationBuilder::SetActionType(int actionType)
{
    mPbMapStation->set_actiontype(actionType);
    return *this;
}

StationBuilder& StationBuilder::SetPlayerHandle(int playerHandle)
{
    // Station::Reset casts this to PlayerHandle, which decides the kind of physics box and whether
    // the station can move.
    mPbMapStation->set_playerhandle(playerHandle);
    return *this;
}

StationBuilder& StationBuilder::SetPutToTable(bool putToTable)
{
    mPbMapStation->set_puttotable(putToTable);
    return *this;
}

StationBuilder& StationBuilder::SetPutToBin(bool putToBin)
{
    mPbMapStation->set_puttobin(putToBin);
    return *this;
}

StationBuilder& StationBuilder::SetImmediately(int milliseconds)
{
    mPbMapStation->set_immediately(milliseconds);
    return *this;
}

StationBuilder& StationBuilder::SetDirection(int direction)
{
    mPbMapStation->set_direction(direction);
    return *this;
}

} // namespace brigade
