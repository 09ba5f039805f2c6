#pragma once

#include "battle/map/DiagonalMovement.h"
#include "battle/map/Direction.h"
#include "battle/map/Grid.h"
#include "battle/map/MapRecords.h"
#include "battle/types/ContainerType.h"
#include "core/FunctionRef.h"
#include "core/Singleton.h"

#include <limits>
#include <map>
#include <memory>

namespace brigade
{

/// The column and row of a cell.
struct CellIndex
{
    int x = 0;
    int z = 0;

    bool operator==(const CellIndex&) const = default;
};

/// The battle's spatial index: square cells over the kitchen floor that know the boxes and stations on them.
///
/// A look-up creates its cell on first use, and gives null with an error line outside the range. Queries keep no lists
/// of their own, so they may also be asked from outside the step; only GetAroundEmptyPos draws and traces.
class LatticeManager final : public Singleton<LatticeManager>
{
public:
    using Stations = std::vector<Station*>;
    using Grids = std::vector<Grid*>;

    /// The side of the square that can be indexed, in units; the origin is its centre.
    static constexpr int RangeLen = 200;
    /// The key of every cell outside that square.
    static constexpr int OutOfRangeKey = std::numeric_limits<int>::max();

    LatticeManager();

    // Setting up: Initialize, AddPhysicsCom for each box as it is made, then InitData.

    /// Takes the cell size of the battle's stage, 1 without a stage, and clears.
    void Initialize();
    /// The same with a cell size in tenths of a unit.
    void Initialize(int gridUnitTenths);
    /// Lists a new box; it enters its cells in InitData, or when it first moves.
    void AddPhysicsCom(PhysicsBoxComponent* box);
    /// Widens the block of cells that InitData creates.
    void UpdateInitBounds(const PhysicsBoxComponent& box);
    /// Creates the first cells, places all boxes and marks the work areas.
    void InitData(const PB_MapStations& map);
    void Clear() override;
    void EditorClear() {}

    /// The edge of a cell.
    FP GridUnit() const { return mGridUnit; }
    /// How far the centres lie from the multiples of GridUnit.
    FP ShiftLen() const { return mShiftLen; }
    /// The stride of a row in the keys.
    int RowIdxNum() const { return mRowIdxNum; }
    int HalfRowIdxNum() const { return mRowIdxNum / 2; }
    /// The range of valid indices, both ends included.
    CellIndex MinIdx() const { return {-HalfRowIdxNum(), -HalfRowIdxNum()}; }
    CellIndex MaxIdx() const { return {HalfRowIdxNum(), HalfRowIdxNum()}; }
    /// The whole units around all boxes; (100, 100) and (0, 0) before the first.
    CellIndex InitMinPos() const { return mInitMinPos; }
    CellIndex InitMaxPos() const { return mInitMaxPos; }

    /// The block that InitData created, without its upper end.
    CellIndex InitMinIdx() const { return mInitMinIdx; }
    CellIndex InitMaxIdx() const { return mInitMaxIdx; }
    /// The keys of the cells into which slime may still spread.
    std::vector<int>& SlimeGrid() { return mSlimeGrid; }

    // Indices and cells

    /// The column or row whose centre is nearest; halfway belongs to the higher one.
    int GetIndexByPos(FP pos) const;
    FP GetPosByIndex(int index) const { return FP(index) * mGridUnit + mShiftLen; }
    FPVector2 GetPosByXZ(int x, int z) const { return {GetPosByIndex(x), GetPosByIndex(z)}; }
    /// Logs an error when it is not.
    bool IsInRange(int x, int z) const;
    /// The key of a cell. With an even stride the last cell of a row shares its key with the first of the next.
    int GetIndex(int x, int z) const { return IsInRange(x, z) ? x + z * mRowIdxNum : OutOfRangeKey; }
    /// The cell of a key.
    CellIndex GetGridXZ(int index) const;
    /// Null, with an error line, when the cell exists already.
    Grid* AddGrid(int x, int z);
    Grid* GetGridByIndex(int x, int z);
    Grid* GetGridByIndex(int index);
    Grid* GetGridByPos(FP x, FP z) { return GetGridByIndex(GetIndexByPos(x), GetIndexByPos(z)); }

    // Boxes

    void PhyComAddToGrid(PhysicsBoxComponent& box);
    void PhyComRemoveFromGrid(PhysicsBoxComponent& box);
    /// Makes the cells follow a box that has moved. An inactive box leaves its cells and enters none.
    void UpdatePhyComGrid(PhysicsBoxComponent& box);
    /// Visits the cells that a box overlaps by more than 0.1.
    void VisitPhyComAllGrids(const PhysicsBoxComponent& box, FunctionRef<void(Grid&)> onVisit);
    /// The box of a station group never enters a cell.
    static bool IsStationGroup(int guid);

    // Neighbour cells. These append, a null for a cell outside the range.

    /// The four sides, then the four corners.
    void GetAroundGrid(const Grid* grid, Grids& outGrids);
    void GetNeighborGrid(int x, int z, Grids& outGrids);
    void Get4CornerGrid(int x, int z, Grids& outGrids);
    /// Nothing for a zero direction.
    void GetDirGrid(int x, int z, FPVector dir, Grids& outGrids);
    /// Fills the list with the cells of a rectangle around a point, without nulls.
    void GetRangeGrids(FPVector pos, FP w, FP h, Grids& outGrids);

    // For the path search

    bool IsWalkableAt(int x, int z);
    void SetWalkableAt(int x, int z, bool canWalk);
    /// Appends the walkable cells that one step reaches.
    void GetNeighbors(const Grid& grid, DiagonalMovement diagonalMovement, Grids& neighbors);
    void ResetFindPathInfo();

    // Stations by place

    /// The first station of the point's cell whose bounding box covers it.
    Station* GetStationAtPoint(FPVector point);
    /// Appends the unlisted stations in a square that pass the filter, sorts the whole list by guid and tells how many
    /// were appended. Without includeCorner, stations that are a corner seen from the centre are left out.
    int GetStationsInRange(FPVector center, FP radius, Stations& stations, FunctionRef<bool(Station*)> filter,
                           bool includeCorner);
    /// Fills the list with the stations of every cell in the square, once for each cell that they occupy.
    void GetStationsInRange(FPVector center, FP radius, Stations& stations);
    /// Orders by guid: -1, 0 or 1.
    static int Comparison(const Station& a, const Station& b);
    /// The nearest station without content that the team may use, of the last kind in the list that has one.
    Station* GetNearestEmptyStation(const Station& station, std::span<const ContainerType> tags);
    /// Whether the path finder knows a place from which to work at the station.
    bool IsCanInteractive(const Station* station) const;

    // The neighbours of a station. Those whose box is not in the lattice have none.

    /// The station that covers a whole side, given in the station's own frame or in the world's.
    Station* GetNextStation(const Station& station, Direction dir, bool isLocal);
    Station* GetNextStation(const Station& station, FPVector worldDirVec);
    /// Appends the unlisted stations that touch the side.
    void GetNearStation(const Station& station, FPVector worldDirVec, Stations& outStations);
    /// The same for a side of its own frame; with isComplete only the first that covers all of it.
    void GetDirStations(const Station& centerStation, Direction localDir, Stations& outStations, bool isComplete);
    /// Whether two sides at right angles are covered.
    bool IsCorner(const Station& station);
    /// Whether both sides that face the position are covered.
    bool IsCorner(const Station& station, FPVector pos);
    /// The station one unit beyond a corner of the bounding box.
    Station* GetCornerStation(const Station& station, Direction corner);
    /// Fills the list with the stations at the four sides that pass CheckNearStation.
    void GetNeighborStation(const Station& station, Stations& outStations, bool isSameTeam, bool isContainNoTeam);
    /// Appends the stations at the four corners, then removes from the whole list what fails CheckNearStation.
    void Get4CornerStation(const Station* station, Stations& outStations, bool isSameTeam, bool isContainNoTeam);
    /// Fills the list with sides and corners, in the order of SortAroundStation.
    void GetAroundStation(const Station& station, Stations& outStations);
    /// Puts what is no corner first, reversed, then the corners from neighborCount on, then those before it.
    void SortAroundStation(Stations& stations, int neighborCount);
    /// Whether a station is another one and, with isSameTeam, of the same team or, with isContainNoTeam, of none.
    static bool CheckNearStation(const Station* found, const Station& self, bool isSameTeam, bool isContainNoTeam);
    /// The same for a station that is not yet listed; without self, teams do not matter.
    static bool CheckNearStation(const Station* found, const Station* self, std::span<Station* const> listed,
                                 bool isSameTeam, bool isContainNoTeam);

    // The neighbours of a cell, whatever their teams

    /// Fills the list with the stations of the four side cells, each once.
    void GetNeighborStation(FPVector pos, Stations& outStations);
    void GetNeighborStation(CellIndex cell, Stations& outStations);
    /// Appends the unlisted stations of the four corner cells.
    void Get4CornerStation(FPVector pos, Stations& outStations);
    void Get4CornerStation(CellIndex cell, Stations& outStations);
    void GetAroundStation(FPVector pos, Stations& outStations);
    /// Appends the stations beyond a side or corner of a block of cells, and a null for each empty cell there, as far
    /// as they pass the filter.
    void GetDirStation(CellIndex start, CellIndex size, FPVector dir, Stations& outStations,
                       FunctionRef<bool(Station*, Grid&)> filter = {});

    // Free places. These draw a random number: only for the step.

    /// A position without a station, on growing rings around one.
    FPVector GetAroundEmptyPos(const Station& station);
    /// The centre of an empty cell next to a cell or a block of cells; their own when there is none.
    FPVector GetAroundEmptyPos(FPVector pos);
    FPVector GetAroundEmptyPos(CellIndex origin, CellIndex size);

private:
    /// The cells from one corner to the other, both included.
    struct Block
    {
        CellIndex first;
        CellIndex last;
    };

    CellIndex CellOf(FP x, FP z) const { return {GetIndexByPos(x), GetIndexByPos(z)}; }
    Block BlockAround(FPVector center, FP halfWidth, FP halfDepth) const;
    /// The cells next to a block in a direction; none for a zero direction.
    static Block BlockBeyond(CellIndex start, CellIndex size, FPVector dir);
    /// Cuts off what lies outside the range, with one error line.
    Block Clip(Block block) const;
    /// Column by column, ascending.
    template <class Visit>
    void VisitBlock(Block block, Visit visit);
    Grid*& Slot(int key) { return mGridByKey[key + HalfRowIdxNum() * (mRowIdxNum + 1)]; }
    void MarkWorkAreas(const PB_MapStations& map);
    /// Tells of each other station how many of a side's two probe points it covers, until visit answers true.
    void ProbeSide(const Station& station, Direction localDir, FunctionRef<bool(Station*, int)> visit);
    void AppendStationsBeyond(CellIndex cell, std::span<const Direction> directions, Stations& outStations);

    FP mGridUnit;
    FP mShiftLen;
    int mRowIdxNum = 0;
    CellIndex mInitMinPos, mInitMaxPos;
    CellIndex mInitMinIdx, mInitMaxIdx;
    std::vector<int> mSlimeGrid;
    std::vector<Grid*> mGridByKey;            ///< null where no cell has been created
    std::vector<std::unique_ptr<Grid>> mPool; ///< the first mGridCount are in use
    size_t mGridCount = 0;
    std::map<int, Grid> mOnlookersCells; ///< by key: empty ones that only onlookers have asked for
    std::vector<std::shared_ptr<PhysicsBoxComponent>> mAllPhyComs; ///< owned, since cells list destroyed boxes too
};

template <class Visit>
void LatticeManager::VisitBlock(Block block, Visit visit)
{
    block = Clip(block);
    for (int x = block.first.x; x <= block.last.x; ++x)
    {
        for (int z = block.first.z; z <= block.last.z; ++z)
        {
            Grid* const grid = Slot(x + z * mRowIdxNum);
            visit(grid ? *grid : *AddGrid(x, z));
        }
    }
}

} // namespace brigade
