/*
 * Asks the lattice for stations and free places around a cell and compares the keys that come
 * back, in their order. The maps are drawn as text with north at the top: the last row has Z 0 and
 * the first column X 0, and equal letters are numbered from the top left. Each test draws just the
 * neighbours that its question needs, so moving a letter changes the answers.
 */
#include "MapTesting.h"

#include <set>

namespace brigade
{
namespace
{

// The table faces east, so its own front meets X while the world's north meets K. A diagonal
// without a station gives null and logs no error.
TEST(LatticeQueries, SidesAreTheStationsOwnOrTheWorlds)
{
    Kitchen kitchen(R"(. K . .
                       . e X A
                       . . . .
                       e: Table east)");
    const Station& turned = kitchen.At("e");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(turned, Direction::PosZ, true)), "X1");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(turned, Direction::PosZ, false)), "K1");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(turned, Direction::NegZ, false)), "-");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(turned, Direction::PosXPosZ, true)), "-");
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(LatticeQueries, TheNextStationCoversAWholeSideAndANearOneAPartOfIt)
{
    Kitchen kitchen(R"(a b . .
                       . w . A
                       a: Table
                       b: Table
                       w: Table { pos { position { X: 5 } } dtm { dtmSize { X: 20 } } })");
    // The table w lies at X 0.5 and is 2 long, so it fills the cells 0 and 1 below a and b.
    // Neither of them covers its whole northern side, but w covers the whole southern side of a.
    const Station& wide = kitchen.At("w");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(wide, FPVector::Forward)), "-");
    EXPECT_EQ(KeyOf(TheLattice().GetNextStation(kitchen.At("a"), FPVector::Back)), "w1");

    LatticeManager::Stations found;
    TheLattice().GetNearStation(wide, FPVector::Forward, found);
    EXPECT_EQ(KeysOf(found), "a1 b1");

    // Once in all, or once for each of its cells.
    found = {&kitchen.At("b")};
    // The list already holds b, so the call returns 2 for the newly added a and w. The plain call
    // below starts the list afresh and names w twice, once for each of its cells.
    EXPECT_EQ(TheLattice().GetStationsInRange({0, 0, 0}, 1, found, nullptr, true), 2);
    EXPECT_EQ(KeysOf(found), "a1 b1 w1");
    TheLattice().GetStationsInRange({0, 0, 0}, 1, found);
    EXPECT_EQ(KeysOf(found), "w1 a1 w1 b1");
}

// T1 has K to the south and T2 to the east. It is hidden for somebody at (1, 1), who stands
// diagonally before it and can reach only those two, but not for somebody on another side.
TEST(LatticeQueries, ACornerIsHiddenOnlyFromBetweenItsNeighbours)
{
    Kitchen kitchen(R"(T T T T
                       K . A .
                       . . . .)");
    const Station& corner = kitchen.At("T1");
    EXPECT_TRUE(TheLattice().IsCorner(corner));
    EXPECT_FALSE(TheLattice().IsCorner(kitchen.At("T2")));
    EXPECT_TRUE(TheLattice().IsCorner(corner, {1, 0, 1}));
    EXPECT_FALSE(TheLattice().IsCorner(corner, {-1, 0, 1}));
    EXPECT_FALSE(TheLattice().IsCorner(corner, {1, 0, 2})) << "level with it counts as in front";

    LatticeManager::Stations found;
    const auto isTable = [](const Station* station) { return station->GetStationType() == StationType::Table; };
    // T1, T2 and T3 all lie within 1 of the place. With the last argument false, the hidden corner
    // T1 is left out.
    TheLattice().GetStationsInRange({1, 0, 1}, 1, found, isTable, false);
    EXPECT_EQ(KeysOf(found), "T2 T3");
}

TEST(LatticeQueries, NeighboursComeSidesFirstAndAroundOnesCornersLast)
{
    Kitchen kitchen(R"(. . . . .
                       . . K F .
                       . X T . A
                       . . . V .)");
    LatticeManager::Stations found;
    // The first call finds the sides K and X, and the second appends the corners V and F without
    // clearing the list. GetAroundStation replaces the list instead, and has an order of its own.
    TheLattice().GetNeighborStation(FPVector(2, 0, 1), found);
    TheLattice().Get4CornerStation(FPVector(2, 0, 1), found);
    EXPECT_EQ(KeysOf(found), "K1 X1 V1 F1");

    TheLattice().GetAroundStation(kitchen.At("T"), found);
    EXPECT_EQ(KeysOf(found), "X1 F1 V1 K1");
    TheLattice().GetAroundStation(FPVector(2, 0, 1), found);
    EXPECT_EQ(KeysOf(found), "X1 F1 V1 K1");

    found.clear();
    // Looks one cell north of each cell from X 1 to 3. The empty cell is kept as a null, so places
    // in the list match places in the row.
    TheLattice().GetDirStation({1, 1}, {3, 1}, FPVector::Forward, found);
    EXPECT_EQ(KeysOf(found), "- K1 F1");
}

TEST(LatticeQueries, NeighboursAreFilteredByTeam)
{
    Kitchen kitchen(R"(. K . .
                       X T V A)");
    for (const auto& [key, team] :
         {std::pair{"T", Team::TeamA}, {"K", Team::TeamA}, {"X", Team::NoTeam}, {"V", Team::TeamB}})
        kitchen.At(key).SetTeam(team);
    // Without isSameTeam the teams do not matter. With it, stations of no team are let in only by
    // the second flag.
    for (const auto& [isSameTeam, isContainNoTeam, expected] :
         {std::tuple{false, false, "K1 X1 V1"}, {true, true, "K1 X1"}, {true, false, "K1"}})
    {
        LatticeManager::Stations found;
        TheLattice().GetNeighborStation(kitchen.At("T"), found, isSameTeam, isContainNoTeam);
        EXPECT_EQ(KeysOf(found), expected);
    }
}

// The board K is two cells away and the tables T2 and T3 only one, yet K comes first because its
// kind is last in the list. Among the tables distance decides. Every answer is then filled with
// food, so the next call has to look further.
TEST(LatticeQueries, TheNearestEmptyStationIsOfTheLastKindThatHasOne)
{
    Kitchen kitchen(R"(T T X T K
                       . . A . .)");
    const ContainerType kinds[] = {ContainerType::Table, ContainerType::ChoppingBoard};
    const auto nearest = [&] { return KeyOf(TheLattice().GetNearestEmptyStation(kitchen.At("X"), kinds)); };
    for (const char* expected : {"K1", "T2", "T3", "T1"})
    {
        ASSERT_EQ(nearest(), expected);
        Kitchen::PutFood(kitchen.At(expected), {Tomato});
    }
    EXPECT_EQ(nearest(), "-");
}

// With GridUnit 5 each table fills four cells of half a unit. The answer has to be a position such
// as 1.75 and not a cell index. The choice varies from call to call, hence the loop.
TEST(LatticeQueries, AFreePlaceIsAPositionWhateverTheCellSize)
{
    Kitchen kitchen(R"(T T T .
                       T T . A
                       T T T .)",
                    {}, {{"battle_info", "id: 1001 GridUnit: 5"}});

    // The middle table's north-eastern cell has free cells to the east only.
    for (int i = 0; i < 20; ++i)
    {
        EXPECT_THAT(TheLattice().GetAroundEmptyPos(Point(1.25, 0, 1.25)),
                    testing::AnyOf(IsCloseTo(1.75, 0, 1.25), IsCloseTo(1.75, 0, 0.75)));
        EXPECT_EQ(TheLattice().GetStationAtPoint(TheLattice().GetAroundEmptyPos(kitchen.At("T5"))), nullptr);
    }
    EXPECT_EQ(kitchen.Errors(), "");

    // This cell lies among tables on every side. The place itself comes back together with an
    // error that names the cell (0, 2).
    EXPECT_THAT(TheLattice().GetAroundEmptyPos(Point(0.25, 0, 1.25)), IsCloseTo(0.25, 0, 1.25));
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("[GetAroundEmptyPos] (0, 0, 2) NoEmptyPos!!!"));
}

// If all eight places are equally likely, 200 draws miss one of them with a chance of about 2 in
// 100 billion.
TEST(LatticeQueries, AFreePlaceMayLieInEachOfTheEightDirections)
{
    Kitchen kitchen("A . . .\n. . . .\n. . . .");
    std::set<std::pair<int, int>> places;
    for (int i = 0; i < 200; ++i)
    {
        const FPVector place = TheLattice().GetAroundEmptyPos(FPVector(2, 0, 1));
        places.emplace(place.X.AsInt(), place.Z.AsInt());
    }
    EXPECT_EQ(places.size(), 8U);
}

} // namespace
} // namespace brigade
