#pragma once

#include "battle/map/EventPoints.h"
#include "battle/map/MapRecords.h"
#include "battle/types/Team.h"

#include <memory>
#include <string>

namespace brigade
{

/// Random events put their objects into plane areas, and keep clear of block areas.
enum class AreaType : int
{
    Plane,
    Block
};

/// A polygon on the floor, with the points at which random events may happen in it.
class AreaData : public std::enable_shared_from_this<AreaData>
{
public:
    /// Starts with the points that the map was exported with, and without children.
    explicit AreaData(const PB_MapEventDataList& record);

    /// The name by which movers refer to the area.
    const std::string& BindObjectKey() const { return mKey; }
    /// The number by which the stage's events refer to it.
    int Id() const { return mId; }
    AreaType GetAreaType() const { return mType; }
    Team GetTeam() const { return mTeam; }

    /// The area's frame, which a mover may carry along.
    FPVector Position() const { return mPosition; }
    void SetPosition(FPVector position) { mPosition = position; }
    FPVector Euler() const { return mEuler; }
    void SetEuler(FPVector euler) { mEuler = euler; }
    FPTrans3 CreateTransMatrix() const { return MapRecords::LocalToWorld(mPosition, mEuler); }

    /// The vertices in that frame.
    const std::vector<FPVector>& FixPlaneArea() const { return mVertices; }
    /// The vertices where they are now.
    std::vector<FPVector> GetWorldSpaceArea() const;

    const std::vector<std::shared_ptr<AreaData>>& ChildAreas() const { return mChildren; }
    void AddChildArea(std::shared_ptr<AreaData> child) { mChildren.push_back(std::move(child)); }

    /// The candidate points in the world: the area's own, then its children's.
    const std::vector<FPVector>& GenerateEventFixPoint() const { return mPoints; }
    /// Computes them anew, around the block areas where they are now.
    void GeneratePoint();

private:
    void GenerateAround(std::span<const EventPoints::Polygon> blocks);

    std::string mKey;
    int mId;
    AreaType mType;
    Team mTeam;
    FPVector mPosition;
    FPVector mEuler;
    std::vector<FPVector> mVertices;
    std::vector<FPVector> mPoints;
    std::vector<std::shared_ptr<AreaData>> mChildren;
    EventPoints::Polygon mPolygon; ///< a buffer, as are the blocks
    std::vector<EventPoints::Polygon> mBlocks;
};

} // namespace brigade
