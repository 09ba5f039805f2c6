/*
 * Writes the scene of a plan as JSON text. BuildSceneRoot makes a SceneBuilder, whose constructor
 * lays out the plan and collects the cells that stay without tiles or walls. Root then starts a
 * Node for each piece that has no node above it, and Node calls itself for the pieces that ride on
 * it. Floors adds the ground apart from the pieces, grouped by team and shade.
 */
#include "plans/SceneBuilder.h"

#include "plans/Layout.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sstream>

namespace brigade
{

namespace
{

using Piece = Layout::Piece;
using Entries = std::vector<std::string>;

std::string ListOf(const Entries& entries)
{
    return fmt::format("[\n{}]", fmt::join(entries, ",\n"));
}

// The doubled braces are fmt's way to write single ones.
std::string ModelAt(const std::string& model, double x, double z)
{
    return fmt::format(R"({{"model": "{}", "position": [{}, 0, {}]}})", model, x, z);
}

std::string ElementOf(const Plan::Symbol& symbol)
{
    // Words are split at blanks, so "elementId: Tomato" gives "Tomato". Without that word the loop
    // ends on a failed stream, the last read fails too, and the result is empty.
    std::istringstream words(symbol.fields);
    std::string word;
    while (words >> word && word != "elementId:")
        continue;
    return words >> word ? word : "";
}

/// The cell in which the guest of a customer table sits.
Cell SeatOf(const Piece& table)
{
    // Indexed by quarter turns, which works as ReadSymbol sets only 0, 90, 180 or 270. A table at
    // 90 has its guest one cell lower in x.
    constexpr Cell Behind[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
    return table.cells.min + Behind[table.symbol->angle / 90];
}

class SceneBuilder
{
public:
    explicit SceneBuilder(const Plan& plan) : mPlan(plan), mLayout(plan)
    {
        for (const Plan::Area& area : plan.areas)
            if (area.kind == "bare")
                for (const Cell cell : area.cells.Cells())
                    mBare.insert(cell);
        for (const Piece& piece : mLayout.Pieces())
            if (piece.Is("CustomerTable"))
                mSeats.insert(SeatOf(piece));
    }

    std::string Root() const
    {
        // The first step of a node path picks the group: 0 for "Map", 1 for "ChallengeRoot". The
        // children below must keep that order, and "Floor" comes after them so as not to shift it.
        Entries groups[2];
        for (const Piece& piece : mLayout.Pieces())
            if (!mLayout.NodeAbove(piece))
                groups[piece.nodePath.front()].push_back(Node(piece, 0, 0));
        return fmt::format(R"({{"name": "SceneRoot", "children": [
{{"name": "Map", "children": {}}},
{{"name": "ChallengeRoot", "children": {}}},
{{"name": "Floor", "castShadows": false, "children": {}}}]}})",
                           ListOf(groups[0]), ListOf(groups[1]), ListOf(Floors()));
    }

private:
    /// The model that the plan gives a character; empty for none.
    std::string LookOf(char character) const
    {
        const auto look = mPlan.looks.find(character);
        return look == mPlan.looks.end() ? "" : look->second;
    }

    std::string ModelOf(const Piece& piece) const
    {
        // A slime's view brings its own model.
        const std::string look = LookOf(piece.key.front());
        // A look from the plan goes before the station's own model. Floor pieces get neither, and
        // a piece that is no station has nothing but its look.
        if (!look.empty() || piece.StationType() == 0 || piece.Is("Slime"))
            return piece.Is("Floor") ? "" : look;

        // A food box has a model for each element: with "elementId: Tomato" it is
        // "FoodBoxTomato.model".
        return fmt::format("Station/@stations/{}{}.model", piece.symbol->kind,
                           piece.Is("FoodBox") ? ElementOf(*piece.symbol) : "");
    }

    /// At a place relative to that of the node above.
    std::string Node(const Piece& piece, double aboveX, double aboveZ) const
    {
        // The centre of the piece, which may lie between cells: 2 to 5 gives 3.5.
        const double x = (piece.cells.min.x + piece.cells.max.x) / 2.0;
        const double z = (piece.cells.min.z + piece.cells.max.z) / 2.0;
        const std::string model = ModelOf(piece);
        std::string content;
        if (piece.Is("Wall") && !model.empty())
        {
            // A wall repeats its model in each cell, relative to its centre: cells 2 to 4 get -1,
            // 0 and 1. If all are left out, the node is still written, so its siblings keep their
            // places.
            Entries shapes;
            for (const Cell cell : piece.cells.Cells())
                if (!mBare.contains(cell) && !mSeats.contains(cell))
                    shapes.push_back(ModelAt(model, cell.x - x, cell.z - z));
            content = shapes.empty() ? "" : R"(, "shapes": )" + ListOf(shapes);
        }
        else if (!model.empty())
            content = fmt::format(R"(, "model": "{}")", model);

        Entries passengers;
        // Nodes are matched by address, so this must loop over references to the layout's own
        // pieces. The centre is passed on because positions are relative: a passenger at 5 on a
        // platform at 3.5 gets 1.5.
        for (const Piece& other : mLayout.Pieces())
            if (mLayout.NodeAbove(other) == &piece)
                passengers.push_back(Node(other, x, z));
        // The piece's own model moves into a first child, so the passengers count from 1.
        if (!passengers.empty())
            content = fmt::format(R"(, "children": [{{"name": "Model"{}}},{}])", content, fmt::join(passengers, ","));
        return fmt::format(R"({{"name": "{}", "position": [{}, 0, {}], "rotation": [0, {}, 0]{}}})", piece.symbol->kind,
                           x - aboveX, z - aboveZ, piece.symbol->angle, content);
    }

    /// A chequer of two meshes for each team.
    Entries Floors() const
    {
        // One entry for each pair of team and material, so tiles that share a paint end up in one
        // floor. An odd negative sum has the remainder -1, which also counts as dark.
        std::map<std::pair<int, std::string>, Entries> tiles;
        for (const Cell cell : mLayout.Ground())
            if (!mBare.contains(cell))
                tiles[{mLayout.TeamBeside(cell), (cell.x + cell.z) % 2 == 0 ? "LightTile" : "DarkTile"}].push_back(
                    ModelAt(LookOf('.'), cell.x, cell.z));

        Entries floors;
        for (const auto& [paint, shapes] : tiles)
            floors.push_back(fmt::format(R"({{"TeamPaint": {{"team": {}, "material": "{}"}}, "shapes": {}}})",
                                         paint.first, paint.second, ListOf(shapes)));
        return floors;
    }

    // Only a reference, so the plan must outlive the builder.
    const Plan& mPlan;
    Layout mLayout;
    CellSet mBare;  ///< without tiles and walls
    CellSet mSeats; ///< of the guests, who sit in place of a wall
};

} // namespace

std::string BuildSceneRoot(const Plan& plan)
{
    return SceneBuilder(plan).Root();
}

} // namespace brigade
