/*
 * Turns the characters of a plan into pieces with keys, rectangles and scene node paths, and works
 * out where chefs can walk. The constructor runs the steps in order: pieces are collected, sorted
 * and named, then given nodes, then the regions are found from the cells as drawn, and last the
 * carriers grow over their passengers. Carriers are found by comparing keys, so nothing that asks
 * for one can run before the keys are complete. Later queries only read the results.
 */
#include "plans/Layout.h"

#include "battle/kitchen/StationType.h"
#include "battle/types/KindTraits.h"
#include "core/Enumerators.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

namespace
{

/// By name. Walls are items in a plan.
const std::map<std::string, int> StationTypes = []
{
    auto types = EnumeratorsUpTo<StationType{KindTraits::LastType}>();
    // MapBuilder asks for a station type before an item type, so a wall left in this map would be
    // built as a station.
    types.erase("Wall");
    return types;
}();

const std::map<std::string, int> ItemTypes{{"Wall", 0},          {"Death", 2},  {"Trap", 3},
                                           {"ChallengeTrap", 3}, {"Energy", 7}, {"Fishpond", 8}};

/// Neighbouring cells of these kinds make one object.
bool Merges(const std::string& kind)
{
    // A wall of five cells in a row becomes one piece, while kinds that are not named here give
    // one piece for each cell.
    return ItemTypes.contains(kind) || kind == "Platform" || kind == "Train" || kind == "Floor" || kind == "Water";
}

} // namespace

int Layout::Piece::StationType() const
{
    const auto found = StationTypes.find(symbol->kind);
    return found == StationTypes.end() ? 0 : found->second;
}

std::optional<int> Layout::Piece::ItemType() const
{
    const auto found = ItemTypes.find(symbol->kind);
    return found == ItemTypes.end() ? std::nullopt : std::optional(found->second);
}

bool Layout::Piece::IsFixedStation() const
{
    // The fields are searched as plain text, so it is enough that playerHandle is named, whatever
    // its value. FindRegions lets only fixed stations block the floor; one that moves by its own
    // paths leaves its cell walkable.
    return StationType() != 0 && symbol->paths.empty() && symbol->carrier.empty() && !Is("Slime") &&
           symbol->fields.find("playerHandle") == std::string::npos;
}

Layout::Layout(const Plan& plan)
{
    AddPieces(plan);
    FindRegions();
    ExtendCarriers();
}

void Layout::AddPieces(const Plan& plan)
{
    // Rows are read from the top, but z grows upwards: in a plan of three rows, the first has z =
    // 2 and the last z = 0.
    std::map<char, CellSet> cells;
    for (size_t row = 0; row < plan.rows.size(); ++row)
        for (size_t column = 0; column < plan.rows[row].size(); ++column)
            cells[plan.rows[row][column]].insert({int(column), int(plan.rows.size() - 1 - row)});

    for (const auto& [character, drawn] : cells)
    {
        const auto symbol = plan.legend.find(character);
        if (symbol == plan.legend.end())
            throw std::invalid_argument(std::string("the legend lacks ") + character);
        if (Merges(symbol->second.kind))
            for (const CellRect& rect : CoverWithRects(drawn))
                mPieces.push_back({{character}, &symbol->second, rect});
        else
            for (const Cell cell : drawn)
                mPieces.push_back({{character}, &symbol->second, {cell, cell}});
    }

    // Sorts from the top row down and from left to right. No two pieces tie, because the upper
    // left cell of each belongs to it alone.
    const auto readingOrder = [](const Piece& piece) { return std::pair(-piece.cells.max.z, piece.cells.min.x); };
    std::sort(mPieces.begin(), mPieces.end(),
              [&](const Piece& one, const Piece& other) { return readingOrder(one) < readingOrder(other); });
    // Until here a key is only the character. Numbering after the sort makes the keys follow the
    // reading order: the second V becomes V2.
    std::map<std::string, int> counts;
    for (Piece& piece : mPieces)
        piece.key += std::to_string(++counts[piece.key]);
    FindNodes();
}

// Takes two passes, because a carried item copies its carrier's path, which has to be there first
// even if the carrier comes later in the order.
void Layout::FindNodes()
{
    int counts[2] = {};
    for (Piece& piece : mPieces)
    {
        if (NodeAbove(piece))
            continue;
        const int group = piece.Is("ChallengeTrap") ? 1 : 0; // only endless battles show the second group
        piece.nodePath = {group, counts[group]++};
    }

    std::map<const Piece*, int> below;
    for (Piece& piece : mPieces)
        if (const Piece* const carrier = NodeAbove(piece))
        {
            piece.nodePath = carrier->nodePath;
            // Counting starts at 1, as child 0 is the carrier's model. Below a carrier at {0, 4},
            // the first item gets {0, 4, 1} and the second {0, 4, 2}.
            piece.nodePath.push_back(++below[carrier]);
        }
}

const Layout::Piece* Layout::NodeAbove(const Piece& piece) const
{
    // Any other station needs the bind points of its model at its own node.
    const auto carries = [&](const Piece& other)
    { return other.key == piece.symbol->carrier && (other.StationType() == 0 || other.Is("StationGroup")); };
    const auto found = std::ranges::find_if(mPieces, carries);
    // Only placed items can hang below a carrier. The pointer leads into mPieces, so it must not
    // outlive the layout, and it can be compared with the address of a piece.
    return piece.ItemType() && found != mPieces.end() ? &*found : nullptr;
}

void Layout::FindRegions()
{
    const auto ridesPlatform = [&](const Piece& piece)
    {
        return std::any_of(mPieces.begin(), mPieces.end(),
                           [&](const Piece& other)
                           { return other.key == piece.symbol->carrier && other.Is("Platform"); });
    };

    CellSet walkable;
    for (const Piece& piece : mPieces)
    {
        if (piece.Is("Water") || piece.Is("Platform") || piece.Is("Fishpond") || ridesPlatform(piece))
            continue;
        // A blocking piece still has floor beneath it, so its cells count as ground but not as
        // walkable. A row of fixed stations from wall to wall therefore splits a room into two
        // regions.
        const bool blocks = piece.IsFixedStation() || piece.Is("Wall") || piece.Is("Death") || piece.Is("Train") ||
                            piece.Is("Energy") || !piece.symbol->carrier.empty();
        for (const Cell cell : piece.cells.Cells())
        {
            mGround.insert(cell);
            if (!blocks)
                walkable.insert(cell);
        }
    }
    mRegions = ConnectedComponents(walkable);
}

// The corners of both rectangles are enough to find their common bounds: a platform from (2, 1) to
// (4, 1) with a passenger at (5, 1) grows to (5, 1). Keys and order stay as they were for the
// drawn cells.
void Layout::ExtendCarriers()
{
    // A passenger is drawn in place of the part of the platform or train that it stands on.
    for (Piece& carrier : mPieces)
        for (const Piece& piece : mPieces)
            if (piece.symbol->carrier == carrier.key && Merges(carrier.symbol->kind))
                carrier.cells = BoundsOf({carrier.cells.min, carrier.cells.max, piece.cells.min, piece.cells.max});
}

// The cell itself need not be walkable: a station between two rooms has both beside it. Diagonal
// neighbours don't count. The pointers lead into mRegions and are valid as long as the layout is.
std::vector<const CellSet*> Layout::RegionsBeside(Cell cell) const
{
    std::vector<const CellSet*> regions;
    for (const CellSet& region : mRegions)
        if (std::any_of(Sides.begin(), Sides.end(), [&](Cell side) { return region.contains(cell + side); }))
            regions.push_back(&region);
    return regions;
}

int Layout::TeamBeside(Cell cell) const
{
    std::set<int> teams;
    for (const CellSet* region : RegionsBeside(cell))
        for (const Piece& piece : mPieces)
            if (piece.symbol->kind.starts_with("Chef") && region->contains(piece.cells.min))
                teams.insert(piece.symbol->kind.back() - 'A' + 1);
    return teams.size() == 1 ? *teams.begin() : 0;
}

} // namespace brigade
