#pragma once

#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "support/CapturedLog.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/SampleTables.h"

#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

/// The sample elements.
// clang-format off
enum Element
{
    Ash = 1,
    Tomato = 10, SlicedTomato, BoiledTomato, BakedTomato,
    Potato = 20, SlicedPotato, BoiledPotato, Chips,
    Cucumber = 30, SlicedCucumber,
    Berries = 40, SlicedBerries, BlendedBerries, FrozenBerries,
    Milk = 50, BlendedMilk = 52, FrozenMilk,
    Fish = 60, SlicedFish, FriedFish, SteamedFish,
    Rice = 70, CookedRice = 72,
    Pumpkin = 81, BoiledPumpkin,
    Dough = 90, RolledDough, BakedDough, SteamedDough,
    Firewood = 100
};
// clang-format on

/// Changes to the sample tables, each a table's name and a row as SampleTables::Set takes it.
using TableRowTexts = std::vector<std::pair<std::string, std::string>>;

/// The row of a menu whose dishes, named by their formulas, are all as likely.
TableRowTexts::value_type MenuRow(int id, const std::vector<int>& formulas);

/// What an action, such as "CUT", makes of an element, in place of the tables' own recipe if there is one.
TableRowTexts::value_type RecipeRow(int element, const std::string& action, int result);

/// What a kitchen needs before its battle begins and until it is cleared.
struct KitchenSurroundings
{
    explicit KitchenSurroundings(const TableRowTexts& rows, TablesOf whose = TablesOf::Tests);

    CapturedLog log;
    SampleTables tables;
};

/// A running battle on the sample tables, one step old and without the opening delay. samples/README.md describes
/// plans; stations are named by their keys there ("K2"), or by their character alone for the first.
///
///     Kitchen kitchen(R"(T t K P T
///                        X . A . G
///                        T T T T T)");
///     kitchen.Use("t");
///     kitchen.Use("K");
///     kitchen.Run(Seconds(3));
///     EXPECT_EQ(Kitchen::ElementsIn(kitchen.At("K")), std::vector<int>{SlicedTomato});
class Kitchen : public KitchenSurroundings, public LocalBattle
{
public:
    /// In the kitchen of a plan, under the rules of the setup's stage.
    explicit Kitchen(std::string_view plan, const RoomSetup& setup = {}, const TableRowTexts& rows = {});

    /// In any map, such as a plan's with changes.
    Kitchen(const PB_MapStationData::PB_MapStations& map, const RoomSetup& setup = {}, const TableRowTexts& rows = {},
            TablesOf whose = TablesOf::Tests);

    /// In the sample stage itself.
    explicit Kitchen(const RoomSetup& setup, const TableRowTexts& rows = {}, TablesOf whose = TablesOf::Tests);

    static PB_MapStationData::PB_MapStations MapOf(std::string_view plan);

    /// The station of a key; throws when there is none.
    Station& At(std::string_view key) const;

    template <class T>
    T& At(std::string_view key) const
    {
        return dynamic_cast<T&>(At(key));
    }

    /// Sets a chef down on the floor in front of a station, facing it.
    void StandAt(std::string_view key, int seat = 0);

    /// StandAt, then a click and one step.
    void Use(std::string_view key, int seat = 0);

    /// Walks a chef up to a station by stick commands alone, over the floor and around what stands on it; then a click
    /// and one step. Throws when the chef does not get there.
    void WalkAndUse(std::string_view key, int seat = 0);

    /// Walks a chef straight to a place by stick commands, and stops; false when it does not get there.
    bool WalkTo(FPVector place, int seat = 0);

    /// Puts a new food of these elements, in ascending order, into a holder; throws when it has no such form.
    static Food& PutFood(AbstractContainer& holder, const std::vector<int>& elements);

    /// Puts a new utensil into a holder, with a food in it unless there are no elements.
    static Utensil& PutUtensil(AbstractContainer& holder, ContainerType type, const std::vector<int>& elements = {});

    /// The elements of the innermost top content; none when that is no food.
    static std::vector<int> ElementsIn(const AbstractContainer& holder);

    /// The error lines logged so far, for `EXPECT_EQ(kitchen.Errors(), "")`.
    std::string Errors() const;

private:
    template <class Target>
    bool Walk(const Target& target, int seat);
};

} // namespace brigade
