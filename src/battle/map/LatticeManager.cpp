/*
 * Divides the floor into square cells and tracks which boxes stand on which of them, for path
 * searches and lookups by place. Initialize fixes the cell size and empties everything,
 * AddPhysicsCom then collects the boxes, and InitData puts them on cells and marks the work areas.
 * Later, UpdatePhyComGrid moves a box to its new cells. Cells are made when first asked for,
 * normally from a pool that outlives Clear, and are found by a key computed from their indices.
 */
#include "battle/map/LatticeManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "core/Debugger.h"
#include "fixedpoint/EngineVectorExtension.h"
#include "fixedpoint/FPPolygon.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

constexpr int DefaultGridUnitTenths = 10;

/// -1, 0 or 1, with the tolerance of all geometry.
int StepAlong(FP component)
{
    return component.IsFloatZero() ? 0 : FP::Sign(component);
}

bool AllowsDiagonal(DiagonalMovement movement, bool oneSide, bool otherSide)
{
    switch (movement)
    {
    case DiagonalMovement::Always:
        return true;
    case DiagonalMovement::IfAtLeastOneWalkable:
        return oneSide || otherSide;
    case DiagonalMovement::OnlyWhenNoObstacles:
        return oneSide && otherSide;
    default:
        return false;
    }
}

} // namespace

LatticeManager::LatticeManager()
{
    Initialize(DefaultGridUnitTenths);
}

void LatticeManager::Initialize()
{
    const RES::PB_BattleInfo* const stage = EngineBattle::Instance()->DataStage();
    Initialize(stage ? stage->gridunit() : DefaultGridUnitTenths);
}

void LatticeManager::Initialize(int gridUnitTenths)
{
    // Zero would be divided by, and a cell no wider than the range leaves at least one row.
    if (gridUnitTenths <= 0 || gridUnitTenths > RangeLen * 10)
    {
        Debugger::LogError("The stage's GridUnit {0} is no cell size; one unit is taken", gridUnitTenths);
        gridUnitTenths = DefaultGridUnitTenths;
    }

    // Goes before the new sizes, because it empties slots by the old keys; the resize below keeps
    // whatever the slots hold.
    Clear();
    mGridUnit = MapRecords::FromTenths(gridUnitTenths);
    mRowIdxNum = FP::Round(FP(RangeLen) / mGridUnit).AsInt();
    // Shifts the centres so that a cell border falls at 0.5: a unit of 1 gives 0, a unit of 0.5
    // gives 0.25.
    mShiftLen = (FP::Half - mGridUnit / 2) % mGridUnit;
    mInitMinIdx = mInitMaxIdx = {};
    // One slot for each key from the lowest corner to the highest: 5 rows and a half of 2 give the
    // keys -12 to 12, so 25.
    mGridByKey.resize(2 * HalfRowIdxNum() * (mRowIdxNum + 1) + 1);
}

void LatticeManager::AddPhysicsCom(PhysicsBoxComponent* box)
{
    if (!box)
        return;
    // The box must already be owned by a shared pointer, and is kept alive until Clear. It gets no
    // cells yet.
    mAllPhyComs.push_back(std::static_pointer_cast<PhysicsBoxComponent>(box->shared_from_this()));
    UpdateInitBounds(*box);
}

void LatticeManager::UpdateInitBounds(const PhysicsBoxComponent& box)
{
    const auto [lower, upper] = box.BoundingBox();
    mInitMinPos = {std::min(mInitMinPos.x, lower.X.AsInt()), std::min(mInitMinPos.z, lower.Y.AsInt())};
    mInitMaxPos = {std::max(mInitMaxPos.x, upper.X.AsInt()), std::max(mInitMaxPos.z, upper.Y.AsInt())};
}

void LatticeManager::InitData(const PB_MapStations& map)
{
    // Only the cells that exist now get a work area.
    const CellIndex lowest = CellOf(mInitMinPos.x, mInitMinPos.z);
    const CellIndex highest = CellOf(mInitMaxPos.x, mInitMaxPos.z);
    mInitMinIdx = {lowest.x - 1, lowest.z - 1};
    mInitMaxIdx = {highest.x + 1, highest.z + 1};
    VisitBlock({mInitMinIdx, highest}, [](Grid&) {});

    for (const auto& box : mAllPhyComs)
        if (!IsStationGroup(box->GUID()))
            PhyComAddToGrid(*box);
    // Comes after the boxes, whose cells may be new; a cell made later keeps an empty mask.
    MarkWorkAreas(map);
}

void LatticeManager::MarkWorkAreas(const PB_MapStations& map)
{
    for (const auto& area : map.workareas())
    {
        std::vector<FPVector> vertices;
        for (const PB_MapDataVec3& point : area.edgepoints())
            vertices.emplace_back(MapRecords::FromTenths(point.x()), 0, MapRecords::FromTenths(point.z()));

        const FPPolygon polygon(std::move(vertices));
        // Pool entries past mGridCount are spares. Masks add up: a centre in areas with the masks
        // 1 and 4 gets 5.
        for (const auto& grid : std::span(mPool).first(mGridCount))
            if (polygon.Contains(EngineVectorExtension::ToYZero3D(grid->GetPos())))
                grid->SetWorkAreaMask(grid->WorkAreaMask() | area.areamask());
    }
}

void LatticeManager::Clear()
{
    // The boxes must let go of their cells, as the pool will hand these out again for other
    // places.
    for (const auto& box : mAllPhyComs)
    {
        box->mOwnGrids.clear();
        box->mIsNeedCalLattice = false;
    }
    mAllPhyComs.clear();

    for (const auto& grid : std::span(mPool).first(mGridCount))
    {
        Slot(grid->Index()) = nullptr;
        grid->Reset();
    }
    mGridCount = 0;
    mOnlookersCells.clear();
    mSlimeGrid.clear();
    mInitMinPos = {100, 100};
    mInitMaxPos = {0, 0};
}

int LatticeManager::GetIndexByPos(FP pos) const
{
    return FP::Round((pos - mShiftLen) / mGridUnit).AsInt();
}

bool LatticeManager::IsInRange(int x, int z) const
{
    const int half = HalfRowIdxNum();
    if (-half <= x && x <= half && -half <= z && z <= half)
        return true;
    Debugger::LogError("{0} {1} Out Of Range !!!", x, z);
    return false;
}

CellIndex LatticeManager::GetGridXZ(int index) const
{
    // Undoes key = z * mRowIdxNum + x, where x may be negative. The double remainder keeps the
    // column non-negative: with 5 rows and a half of 2, key -3 shifts to -1 and column 4, so x = 2
    // and z = -1.
    const int64_t shifted = int64_t{index} + HalfRowIdxNum();
    const int64_t column = (shifted % mRowIdxNum + mRowIdxNum) % mRowIdxNum;
    const CellIndex cell{static_cast<int>(column) - HalfRowIdxNum(), static_cast<int>((shifted - column) / mRowIdxNum)};
    IsInRange(cell.x, cell.z);
    return cell;
}

Grid* LatticeManager::AddGrid(int x, int z)
{
    const int key = GetIndex(x, z);
    if (key == OutOfRangeKey)
    {
        Debugger::LogError("AddGrid Out of Range {0} {1} !!!", x, z);
        return nullptr;
    }
    if (Slot(key))
    {
        Debugger::LogError("Already Contains  {0} {1}  Grid !!!", x, z);
        return nullptr;
    }

    // While the scope is active, the shared table and pool stay untouched and the cell lives in a
    // separate map. Asking again finds it with its search marks, since Init sets only the indices.
    if (LatticeReadOnlyScope::IsActive())
    {
        Grid& cell = mOnlookersCells[key];
        cell.Init(x, z, key);
        return &cell;
    }

    // The pool holds pointers, so cells stay where they are when it grows.
    if (mGridCount == mPool.size())
        mPool.push_back(std::make_unique<Grid>());
    Grid* const grid = mPool[mGridCount++].get();
    grid->Init(x, z, key);
    return Slot(key) = grid;
}

Grid* LatticeManager::GetGridByIndex(int x, int z)
{
    const int key = GetIndex(x, z);
    if (key == OutOfRangeKey)
    {
        Debugger::LogError("GetGridByIndex Out of Range {0} {1} !!!", x, z);
        return nullptr;
    }
    // A lookup can thus create a cell, which is not walkable until a box or SetIsWalkAble makes it
    // so.
    return Slot(key) ? Slot(key) : AddGrid(x, z);
}

Grid* LatticeManager::GetGridByIndex(int index)
{
    const CellIndex cell = GetGridXZ(index);
    return GetGridByIndex(cell.x, cell.z);
}

LatticeManager::Block LatticeManager::BlockAround(FPVector center, FP halfWidth, FP halfDepth) const
{
    return {CellOf(center.X - halfWidth, center.Z - halfDepth), CellOf(center.X + halfWidth, center.Z + halfDepth)};
}

LatticeManager::Block LatticeManager::BlockBeyond(CellIndex start, CellIndex size, FPVector dir)
{
    const int dx = StepAlong(dir.X);
    const int dz = StepAlong(dir.Z);
    // A last index below the first means a block without cells.
    if (dx == 0 && dz == 0)
        return {{0, 0}, {-1, -1}};

    // From start (2, 3) and size (2, 1), +X gives the cell (4, 3), and a diagonal towards +X and
    // +Z the cell (4, 4).
    Block block{start, {start.x + size.x - 1, start.z + size.z - 1}};
    if (dx != 0)
        block.first.x = block.last.x = dx < 0 ? start.x - 1 : start.x + size.x;
    if (dz != 0)
        block.first.z = block.last.z = dz < 0 ? start.z - 1 : start.z + size.z;
    return block;
}

LatticeManager::Block LatticeManager::Clip(Block block) const
{
    const auto [first, last] = block;
    if (first.x > last.x || first.z > last.z)
        return {{0, 0}, {-1, -1}};
    if (IsInRange(first.x, first.z) && IsInRange(last.x, last.z))
        return block;

    const int half = HalfRowIdxNum();
    // With a half of 10, columns 8 to 12 become 8 to 10; a block wholly outside becomes empty.
    return {{std::max(first.x, -half), std::max(first.z, -half)}, {std::min(last.x, half), std::min(last.z, half)}};
}

void LatticeManager::PhyComAddToGrid(PhysicsBoxComponent& box)
{
    if (!box.mOwnGrids.empty())
        Debugger::LogError("[Error] [PhyComAddToGrid] com.OwnGrids.Count is {0} !!!", box.mOwnGrids.size());

    // An inactive body has no place: its bounding box lies at the origin.
    if (!box.GetActive())
        return;

    Station* const station = As<Station>(MoveableManager::Instance()->GetContainer(box.GUID()));
    // Set before the visit, as the cells ask for it when the box is added.
    box.mListedStation = IsStationGroup(box.GUID()) ? nullptr : station;
    VisitPhyComAllGrids(box,
                        [&](Grid& grid)
                        {
                            grid.AddPhyCom(box);
                            box.mOwnGrids.push_back(&grid);
                        });
}

void LatticeManager::PhyComRemoveFromGrid(PhysicsBoxComponent& box)
{
    // Goes by the recorded cells, since the box may have moved already and its bounds no longer
    // tell where it was listed.
    for (Grid* grid : box.mOwnGrids)
        grid->RemovePhyCom(box);
    box.mOwnGrids.clear();
}

void LatticeManager::UpdatePhyComGrid(PhysicsBoxComponent& box)
{
    if (IsStationGroup(box.GUID()))
        return;
    PhyComRemoveFromGrid(box);
    PhyComAddToGrid(box);
}

void LatticeManager::VisitPhyComAllGrids(const PhysicsBoxComponent& box, FunctionRef<void(Grid&)> onVisit)
{
    // The margin keeps a box that ends on a cell border out of the next cell: on one-unit cells, a
    // box from 0.5 to 1.5 takes only cell 1.
    const auto [lower, upper] = box.BoundingBox();
    VisitBlock({CellOf(lower.X + FP::EN1, lower.Y + FP::EN1), CellOf(upper.X - FP::EN1, upper.Y - FP::EN1)}, onVisit);
}

bool LatticeManager::IsStationGroup(int guid)
{
    const Station* const station = As<Station>(MoveableManager::Instance()->GetContainer(guid));
    return station && station->GetStationType() == StationType::StationGroup;
}

void LatticeManager::GetAroundGrid(const Grid* grid, Grids& outGrids)
{
    if (!grid)
        return;
    // Appends without clearing the list: four sides, then four corners, with null for a cell out
    // of range.
    GetNeighborGrid(grid->GridX(), grid->GridZ(), outGrids);
    Get4CornerGrid(grid->GridX(), grid->GridZ(), outGrids);
}

void LatticeManager::GetNeighborGrid(int x, int z, Grids& outGrids)
{
    for (const Direction side : DirectionExtension::Sides)
        GetDirGrid(x, z, DirectionExtension::GetFPVector(side), outGrids);
}

void LatticeManager::Get4CornerGrid(int x, int z, Grids& outGrids)
{
    for (const Direction corner : DirectionExtension::Corners)
        GetDirGrid(x, z, DirectionExtension::GetFPVector(corner), outGrids);
}

void LatticeManager::GetDirGrid(int x, int z, FPVector dir, Grids& outGrids)
{
    const int dx = StepAlong(dir.X);
    const int dz = StepAlong(dir.Z);
    if (dx != 0 || dz != 0)
        outGrids.push_back(GetGridByIndex(x + dx, z + dz));
}

void LatticeManager::GetRangeGrids(FPVector pos, FP w, FP h, Grids& outGrids)
{
    outGrids.clear();
    VisitBlock(BlockAround(pos, w / 2, h / 2), [&](Grid& grid) { outGrids.push_back(&grid); });
}

bool LatticeManager::IsWalkableAt(int x, int z)
{
    const Grid* const grid = GetGridByIndex(x, z);
    return grid && grid->IsWalkAble();
}

void LatticeManager::SetWalkableAt(int x, int z, bool canWalk)
{
    if (Grid* const grid = GetGridByIndex(x, z))
        grid->SetIsWalkAble(canWalk);
}

void LatticeManager::GetNeighbors(const Grid& grid, DiagonalMovement diagonalMovement, Grids& neighbors)
{
    const auto append = [&](int dx, int dz)
    {
        Grid* const neighbor = GetGridByIndex(grid.GridX() + dx, grid.GridZ() + dz);
        if (!neighbor || !neighbor->IsWalkAble())
            return false;
        neighbors.push_back(neighbor);
        return true;
    };

    // The sides go first, since their results decide on the diagonals; a diagonal cell must itself
    // be walkable, even under Always.
    const bool south = append(0, -1);
    const bool east = append(1, 0);
    const bool north = append(0, 1);
    const bool west = append(-1, 0);
    for (const auto [dx, dz] : {CellIndex{-1, -1}, {1, -1}, {1, 1}, {-1, 1}})
        if (AllowsDiagonal(diagonalMovement, dx < 0 ? west : east, dz < 0 ? south : north))
            append(dx, dz);
}

void LatticeManager::ResetFindPathInfo()
{
    // Setting a length alone leaves a cell unmarked, so a search has to set a parent or a flag
    // too, or the length survives.
    for (const auto& grid : std::span(mPool).first(mGridCount))
        if (grid->IsPathDataDirty())
            grid->ResetFindPathInfo();
    for (auto& [key, cell] : mOnlookersCells)
        cell.ResetFindPathInfo();
}

} // namespace brigade
