/*
 * Checks how the lattice cuts the map into cells and keeps them up to date as boxes appear, move,
 * switch off or go away. BareLattice works on boxes alone: add them, call Finish so that they
 * enter their cells, then ask the cells. The last tests use real stations in a Kitchen. The
 * lattice is one object for the whole process, so the fixture sets its cell size anew before and
 * after each test.
 */
#include "MapTesting.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "support/PhysicsBattle.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;

/// Boxes without battle objects.
class BareLattice : public testing::Test
{
protected:
    // The cell size is given in tenths, so 10 is one unit. Some tests change it, which is why the
    // destructor sets it back.
    BareLattice() { lattice.Initialize(10); }
    ~BareLattice() override { lattice.Initialize(10); }

    // The caller gets a plain reference and no share in the ownership of the box.
    PhysicsBoxComponent& AddBox(FPVector position, FPVector size, bool isWalkAble)
    {
        const auto box = std::make_shared<PhysicsBoxComponent>(mNextGuid++);
        box->Initialize(position, 0, size, EnumGroup::Kinematic, true, isWalkAble);
        return *box;
    }

    // Call it after the boxes have been added. The step makes their places count, and only then do
    // they lie in cells.
    void Finish(const std::string& map = "")
    {
        lattice.InitData(RecordOf<PB_MapStations>(map));
        world.Step();
    }

    static std::vector<std::pair<int, int>> IndicesOf(std::span<Grid* const> cells)
    {
        std::vector<std::pair<int, int>> indices;
        for (const Grid* cell : cells)
            indices.emplace_back(cell->GridX(), cell->GridZ());
        return indices;
    }

    // Declared before the world, so it still captures while the world is torn down.
    CapturedLog log;
    PhysicsBattle world;
    LatticeManager& lattice = TheLattice();

private:
    int mNextGuid = 1;
};

// The shift is half of what a cell lacks to one unit: (1 - 0.5) / 2 = 0.25 and (1 - 1.5) / 2 =
// -0.25. Every size thus has a border at 0.5, the edge of a unit square. The row length is 200
// divided by the size and rounded down, and a size of 0 or less falls back to one unit.
TEST_F(BareLattice, CellsBeginAtOneHalfWhateverTheirSize)
{
    const struct
    {
        int tenths;
        double shift;
        int row;
        int firstAfterOneHalf;
    } cases[] = {{10, 0, 200, 1}, {5, 0.25, 400, 1}, {15, -0.25, 133, 1}, {0, 0, 200, 1}, {-3, 0, 200, 1}};
    for (const auto& [tenths, shift, row, firstAfterOneHalf] : cases)
    {
        lattice.Initialize(tenths);
        EXPECT_EQ(lattice.ShiftLen().AsDouble(), shift) << tenths;
        EXPECT_EQ(lattice.RowIdxNum(), row);
        EXPECT_EQ(lattice.GetIndexByPos(FP::Half), firstAfterOneHalf);
        EXPECT_EQ(lattice.GetIndexByPos(FP::Half - FP::EN4), firstAfterOneHalf - 1);
        // Negative cells and those at the edge of the range have to survive the way to the key and
        // back, where a plain division would round towards zero.
        const int half = row / 2;
        for (const CellIndex cell : {CellIndex{-1, -1}, {-1, 0}, {-half, -half}, {half - 1, half}})
            EXPECT_EQ(lattice.GetGridXZ(lattice.GetGridByIndex(cell.x, cell.z)->Index()), cell);
    }
}

// With 200 keys to a row, (100, 0) and (-100, 1) both come to 100. A lookup of the second
// therefore finds the first, and adding it is refused. At 100.5 the index becomes 101, which is
// out of range and gives null.
TEST_F(BareLattice, EndsAtItsRangeWhereTwoCellsShareAKey)
{
    const Grid* const last = lattice.GetGridByPos(FP::Ratio(1004, 10), 0);
    ASSERT_NE(last, nullptr);
    EXPECT_EQ(lattice.GetGridByIndex(-100, 1), last);
    EXPECT_TRUE(log.lines.empty());

    EXPECT_EQ(lattice.AddGrid(-100, 1), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Already Contains  -100 1  Grid !!!"));
    EXPECT_EQ(lattice.GetGridByPos(FP::Ratio(1005, 10), 0), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "GetGridByIndex Out of Range 101 0 !!!"));
}

// The small box reaches from 4.45 to 5.5 and overlaps cell 4 by 0.05, too little to count. The
// wide one overlaps its outer cells by 0.15 and fills 3 by 3. The box at the edge keeps only the
// cells up to 100.
TEST_F(BareLattice, ABoxOccupiesTheCellsThatItOverlapsByMoreThanATenth)
{
    const auto& large = AddBox({5, 0, 5}, {2, 1, 2}, false);
    const auto& small = AddBox(Point(4.975, 0, 5), Point(1.05, 1, 1), false);
    const auto& wide = AddBox({20, 0, 20}, Point(1.3, 1, 1.3), false);
    const auto& atTheEdge = AddBox({102, 0, 0}, {7, 1, 1}, false);
    Finish();
    EXPECT_EQ(large.OwnGrids().size(), 9);
    EXPECT_EQ(wide.OwnGrids().size(), 9);
    EXPECT_THAT(IndicesOf(small.OwnGrids()), ElementsAre(std::pair(5, 5)));
    EXPECT_THAT(IndicesOf(atTheEdge.OwnGrids()), ElementsAre(std::pair(99, 0), std::pair(100, 0)));
}

TEST_F(BareLattice, TheHighestBoxDecidesWhetherACellCanBeWalkedOn)
{
    AddBox({1, 0, 0}, Point(3, 0.2, 1), true);
    auto& table = AddBox({0, 0, 0}, {1, 1, 1}, false);
    AddBox({1, 0, 0}, Point(1, 0.8, 1), false); // as low as the floor, and later
    // A walkable box two units down does not make its cell walkable.
    AddBox({5, -2, 0}, {1, 1, 1}, true);
    Finish();
    EXPECT_FALSE(CellAt(0, 0).IsWalkAble());
    EXPECT_TRUE(CellAt(1, 0).IsWalkAble());
    EXPECT_FALSE(CellAt(5, 0).IsWalkAble());

    // Moving the table updates the cell it leaves, where the floor decides again, as well as the
    // one it enters, without another step.
    table.SetPosition({2, 0, 0});
    EXPECT_TRUE(CellAt(0, 0).IsWalkAble());
    EXPECT_FALSE(CellAt(2, 0).IsWalkAble());
}

// In units the first area spans X -0.5 to 2.5 and the second 1.5 to 3.5, so cell 2 lies in both
// and gets 1 + 2 = 3. The third has only two points, encloses nothing and adds no bit.
TEST_F(BareLattice, WorkAreasAddTheirBitsUntilTheNextBattle)
{
    AddBox({2, 0, 2}, {5, 0, 5}, true);
    Finish(R"(workAreas { areaMask: 1 edgePoints: [{X: -5 Z: -5}, {X: 25 Z: -5}, {X: 25 Z: 45}, {X: -5 Z: 45}] }
              workAreas { areaMask: 2 edgePoints: [{X: 15 Z: -5}, {X: 35 Z: -5}, {X: 35 Z: 45}, {X: 15 Z: 45}] }
              workAreas { areaMask: 4 edgePoints: [{}, {X: 40}] })");
    for (const auto& [x, mask] : {std::pair{1, 1}, {2, 3}, {3, 2}, {4, 0}})
        EXPECT_EQ(CellAt(x, 0).WorkAreaMask(), mask) << x;

    // Clear has to empty the cells and this list alike, or the next battle would begin with
    // remains of the last.
    lattice.SlimeGrid().push_back(1);
    lattice.Clear();
    for (int x = 0; x < 40; ++x)
        EXPECT_TRUE(CellAt(x, 0).WorkAreaMask() == 0 && !CellAt(x, 0).IsWalkAble() && CellAt(x, 0).PhyComs().empty());
    EXPECT_TRUE(lattice.SlimeGrid().empty());
}

// North and west are blocked. South-east passes two free sides, south-west and north-east one
// each, and north-west none, so each rule lets in a few more corners than the one before. Sides
// come before corners in the result.
TEST_F(BareLattice, DiagonalStepsDependOnTheSidesThatTheyPass)
{
    // Free: south and east, and all four corners.
    for (const auto& [x, z] : {std::pair{0, -1}, {1, 0}, {-1, -1}, {1, -1}, {1, 1}, {-1, 1}})
        lattice.SetWalkableAt(x, z, true);
    using Cells = std::vector<std::pair<int, int>>;
    const std::pair<DiagonalMovement, Cells> cases[] = {
        {DiagonalMovement::Never, {{0, -1}, {1, 0}}},
        {DiagonalMovement::OnlyWhenNoObstacles, {{0, -1}, {1, 0}, {1, -1}}},
        {DiagonalMovement::IfAtLeastOneWalkable, {{0, -1}, {1, 0}, {-1, -1}, {1, -1}, {1, 1}}},
        {DiagonalMovement::Always, {{0, -1}, {1, 0}, {-1, -1}, {1, -1}, {1, 1}, {-1, 1}}}};
    for (const auto& [movement, expected] : cases)
    {
        LatticeManager::Grids neighbors;
        lattice.GetNeighbors(CellAt(0, 0), movement, neighbors);
        EXPECT_EQ(IndicesOf(neighbors), expected);
    }
}

// The centre of cell (0, 0) is (0.25, 0.25). Because (-1, 1) is blocked, the first point is pushed
// away from it by 0.25 on both axes, to (0.5, 0).
TEST_F(BareLattice, APathOverSmallCellsKeepsClearOfCornersAndNeedsRoom)
{
    lattice.Initialize(5);
    for (int x = -3; x <= 3; ++x)
        for (int z = -3; z <= 3; ++z)
            lattice.SetWalkableAt(x, z, x != -1 || z != 1);
    CellAt(2, 0).SetPathParent(&CellAt(1, 0));
    CellAt(1, 0).SetPathParent(&CellAt(0, 0));

    std::vector<FPVector2> path;
    EXPECT_TRUE(CellAt(2, 0).Backtrace(path));
    EXPECT_THAT(path, ElementsAre(FPVector2(FP::Half, 0), CellAt(2, 0).GetPos()));

    // Now the path has to pass a gap of one cell, half a unit wide. It is refused, and the list
    // that the first call filled is emptied.
    lattice.SetWalkableAt(1, 1, false);
    lattice.SetWalkableAt(1, -1, false);
    EXPECT_FALSE(CellAt(2, 0).Backtrace(path));
    EXPECT_TRUE(path.empty());
}

TEST_F(BareLattice, OnlookersFindEveryMissingCellAndCreateNone)
{
    const auto neighbours = [&]
    {
        LatticeManager::Grids cells;
        lattice.GetNeighborGrid(50, 50, cells);
        return IndicesOf(cells);
    };
    // The lambda is called on the spot, so the read-only scope ends before the cell is added
    // below.
    const auto expected = [&]
    {
        const LatticeReadOnlyScope onlooker;
        return neighbours();
    }();
    // AddGrid returns null for a cell that exists. A result here proves that the lookup in the
    // read-only scope did not create (51, 50).
    EXPECT_NE(lattice.AddGrid(51, 50), nullptr);
    EXPECT_EQ(neighbours(), expected);
    EXPECT_THAT(expected, testing::UnorderedElementsAre(std::pair(49, 50), std::pair(51, 50), std::pair(50, 49),
                                                        std::pair(50, 51)));
}

// The station is gone from the list of the cell after the next step, but nothing makes the cell
// walkable again.
TEST(Lattice, AReleasedStationLeavesItsCellButTheCellStaysBlocked)
{
    Kitchen kitchen("A . T .");
    ASSERT_EQ(KeysOf(CellAt(2, 0).Stations()), "T1");
    kitchen.At("T").Release();
    kitchen.Run();
    EXPECT_EQ(KeysOf(CellAt(2, 0).Stations()), "");
    EXPECT_FALSE(CellAt(2, 0).IsWalkAble());
}

// Switching off alone leaves the station in its cell. The move then takes it out of the old cell
// without entering the new one, which happens when the box is switched on again.
TEST(Lattice, ABoxThatMovesWhileInactiveIsInNoCellUntilItReturns)
{
    Kitchen kitchen("A . T . .");
    PhysicsBoxComponent& box = *kitchen.At("T").GetPhysicsBoxComponent();
    box.SetActive(false);
    EXPECT_EQ(KeysOf(CellAt(2, 0).Stations()), "T1");

    box.SetPosition({4, 0, 0});
    EXPECT_TRUE(box.OwnGrids().empty());
    EXPECT_TRUE(CellAt(0, 0).IsWalkAble() && CellAt(2, 0).IsWalkAble());

    box.SetActive(true);
    EXPECT_EQ(KeysOf(CellAt(4, 0).Stations()), "T1");
}

} // namespace
} // namespace brigade
