/*
 * Holds a floor polygon in its own local frame and works out the world points where events may
 * happen in it. GeneratePoint first places the block areas in the world, then the area picks its
 * points around them, and then its children do the same against the same blocks. The points stay
 * as they are until that runs again, even if the frame moves meanwhile.
 */
#include "battle/map/AreaData.h"

#include "battle/map/AreaManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

AreaData::AreaData(const PB_MapEventDataList& record)
    : mKey(record.key()), mId(record.group()), mType(static_cast<AreaType>(record.pathtype())),
      mTeam(static_cast<Team>(record.team())), mPosition(MapRecords::Position(record.position())),
      mEuler(MapRecords::Euler(record.position()))
{
    for (const PB_MapDataVec3& vertex : record.points_1())
        mVertices.push_back(MapRecords::FromTenths(vertex));
    for (const PB_MapDataVec3& point : record.eventpoints())
        mPoints.push_back(MapRecords::FromTenths(point));
}

std::vector<FPVector> AreaData::GetWorldSpaceArea() const
{
    const FPTrans3 localToWorld = CreateTransMatrix();
    std::vector<FPVector> vertices = mVertices;
    for (FPVector& vertex : vertices)
        vertex = localToWorld * vertex;
    return vertices;
}

void AreaData::GeneratePoint()
{
    const std::vector<AreaData*>& blocks = AreaManager::Instance()->GetAllBlockArea();
    // Resizing also drops the polygons of blocks that are no longer listed.
    mBlocks.resize(blocks.size());
    for (size_t i = 0; i < blocks.size(); ++i)
        EventPoints::Place(blocks[i]->mVertices, blocks[i]->CreateTransMatrix(), mBlocks[i]);
    GenerateAround(mBlocks);
}

void AreaData::GenerateAround(std::span<const EventPoints::Polygon> blocks)
{
    mPoints.clear();
    EventPoints::Place(mVertices, CreateTransMatrix(), mPolygon);
    EventPoints::Append(mPolygon, blocks, mPoints);
    // A child is placed by its own frame alone, without the parent's.
    for (const auto& child : mChildren)
    {
        child->GenerateAround(blocks);
        mPoints.insert(mPoints.end(), child->mPoints.begin(), child->mPoints.end());
    }
}

} // namespace brigade
