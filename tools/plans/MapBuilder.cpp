/*
 * Fills a PB_MapStations message from a plan. A Layout first works out the pieces and the ground;
 * the constructor of MapBuilder then adds floors, movers, pieces, areas and path records, in that
 * order. Movers come before pieces because stations, items and trains look up theirs by key, and
 * the lookup throws if there is none. The records of pieces get their derived values first and the
 * plan's own text fields afterwards, so a plan can override what was computed.
 */
#include "plans/MapBuilder.h"

#include "plans/Layout.h"
#include "plans/MapUnits.h"
#include "plans/PathRecords.h"

#include <algorithm>
#include <cmath>
#include <google/protobuf/text_format.h>
#include <iostream>
#include <stdexcept>

namespace brigade
{

namespace
{

using namespace PB_MapStationData;
using Piece = Layout::Piece;

// Heights, in tenths.
constexpr int FloorHeight = 2;
constexpr int StationHeight = 10;
constexpr int WallHeight = 20;
constexpr int WaterLevel = -10;

/// The row stride of the lattice's cell keys, for cells of one unit.
constexpr int LatticeStride = 200;

// Adds to what the record holds: a single field in the text replaces the value set before, while
// repeated fields are appended. Text that doesn't parse is reported together with the type of the
// record.
void Merge(const std::string& fields, google::protobuf::Message& record)
{
    if (!google::protobuf::TextFormat::MergeFromString(fields, &record))
        throw std::invalid_argument("no fields of " + record.GetTypeName() + ": " + fields);
}

void Place(PB_MapPositionInfo& placement, const CellRect& cells, int angle = 0)
{
    SetCentre(*placement.mutable_position(), cells);
    // Angles are stored in tenths as well: 90 degrees become 900.
    placement.mutable_rotation()->set_y(angle * 10);
}

/// Puts the path of a piece's scene node before what the record's path says already.
template <class Record>
void SetNode(Record& record, const Piece& piece)
{
    // The node path is appended and then rotated to the front. A record with {5} and a piece at
    // {0, 3} goes through {5, 0, 3} to {0, 3, 5}. With an empty node path nothing moves.
    auto& path = *record.mutable_pathindex();
    path.Add(piece.nodePath.begin(), piece.nodePath.end());
    std::rotate(path.begin(), path.end() - std::ssize(piece.nodePath), path.end());
}

/// Gives a record the box that covers cells once it is turned by an angle.
template <class Record>
void SetBox(Record& record, const CellRect& cells, int height, int angle = 0)
{
    Place(*record.mutable_pos(), cells, angle);
    // The box is turned together with its record, so for a quarter turn width and depth change
    // places. Cells 3 wide and 1 deep need a box 1 wide and 3 deep at 90 degrees, but keep 3 by 1
    // at 180.
    const bool isSideways = angle % 180 != 0;
    SetTenths(*record.mutable_dtm()->mutable_dtmsize(), (isSideways ? cells.Depth() : cells.Width()) * TenthsPerCell,
              height, (isSideways ? cells.Width() : cells.Depth()) * TenthsPerCell);
}

// The points stay relative to the piece, whose centre is stored as the position. A path with fewer
// than two offsets doesn't move.
void SetPath(PB_MapBezierInfo& record, const Plan::Path& path, const CellRect& origin)
{
    Place(*record.mutable_pos(), origin);
    record.set_selfrotation(path.turn);
    record.set_enablemove(path.offsets.size() > 1);
    record.set_pathtype(path.isCurve ? 1 : 0);

    // A turn on the spot still needs one segment.
    const std::vector<Cell> points = record.enablemove() ? path.offsets : std::vector<Cell>{{0, 0}, {0, 1}};
    for (const Cell point : points)
        SetTenths(*record.add_points(), point.x * TenthsPerCell, 0, point.z * TenthsPerCell);

    // Lengths only share out the time of a run: the chord of a curve is close enough.
    const size_t stride = path.isCurve ? 3 : 1;
    // In a curve, each segment has two control points between its ends, so only every third point
    // is an end. Seven points make two lengths; on a straight path they make six.
    for (size_t i = stride; i < points.size(); i += stride)
    {
        const double length = std::hypot(points[i].x - points[i - stride].x, points[i].z - points[i - stride].z);
        record.add_pathlengths(static_cast<int>(std::lround(length * TenthsPerCell)));
    }
}

/// A curve has no direction where its last control point lies on its end.
bool EndsWithoutDirection(const Plan::Path& path)
{
    const size_t count = path.offsets.size();
    return path.isCurve && count > 1 && path.offsets[count - 1] == path.offsets[count - 2];
}

class MapBuilder
{
public:
    explicit MapBuilder(const Plan& plan) : mLayout(plan)
    {
        AddFloors();
        for (const Piece& piece : mLayout.Pieces())
            if (!piece.symbol->paths.empty())
                AddMover(piece);
        for (const Piece& piece : mLayout.Pieces())
            AddPiece(piece);
        for (const Plan::Area& area : plan.areas)
            AddArea(area);
        AddPathRecords(mLayout, map);
    }

    PB_MapStations map;

private:
    void AddFloors()
    {
        // Floors come from the ground and not from the pieces, so there is floor under stations
        // and walls too. The list of items is still empty here, which makes the keys start at
        // floor1.
        for (const CellRect& rect : CoverWithRects(mLayout.Ground()))
        {
            PB_MapItem& floor = *map.add_items();
            floor.set_key("floor" + std::to_string(map.items_size()));
            floor.set_itemtype(1);
            SetBox(floor, rect, FloorHeight);
        }

        // Whoever steps off the floor drowns.
        PB_MapItem& water = *map.add_items();
        Merge("key: 'water' itemType: 2 deathTriggerType: 1", water);
        SetBox(water, {}, FloorHeight);
        // SetBox has already placed the water, so only its height is changed here.
        water.mutable_pos()->mutable_position()->set_y(WaterLevel);
    }

    void AddMover(const Piece& piece)
    {
        PB_MapMoveDataList& mover = *map.add_movedatalist();
        mover.set_key(piece.key);
        mover.set_name(piece.key);
        SetNode(mover, piece);
        mover.set_movetype(piece.Is("Platform") ? 1 : piece.Is("RebornPoint") ? 2 : 0);
        SetBox(mover, piece.cells, piece.Is("Platform") ? FloorHeight : StationHeight);
        for (const Plan::Path& path : piece.symbol->paths)
            SetPath(*mover.add_path(), path, piece.cells);
        // These fields are the only source of rotate, so the warning below has to come after they
        // are merged.
        Merge(piece.symbol->moverFields, mover);
        if (mover.rotate() && std::ranges::any_of(piece.symbol->paths, EndsWithoutDirection))
            std::cerr << piece.key << " will face west at the end of a curve whose last two points are equal\n";
    }

    // Also serves as a check of the plan: a carrier without paths has no mover, so whatever names
    // it as its carrier ends up in the exception.
    PB_MapMoveDataList& MoverOf(const std::string& key)
    {
        for (PB_MapMoveDataList& mover : *map.mutable_movedatalist())
            if (mover.key() == key)
                return mover;
        throw std::invalid_argument("no mover " + key);
    }

    // The order of the tests matters, as a station type wins over an item type. Platforms and
    // reborn points need nothing more, since AddMover has handled their paths, and floor cells are
    // covered by AddFloors. Any kind that is left is an error in the plan. A chef's kind has
    // exactly one letter after "Chef", from which the team is read.
    void AddPiece(const Piece& piece)
    {
        const std::string& kind = piece.symbol->kind;
        if (piece.StationType() != 0)
            AddStation(piece);
        else if (piece.ItemType())
            AddItem(piece);
        else if (kind.size() == 5 && kind.starts_with("Chef"))
            AddChef(piece);
        else if (kind == "Npc")
            AddNpc(piece);
        else if (kind == "Train")
            AddTrain(piece);
        else if (kind != "Floor" && kind != "Water" && kind != "Platform" && kind != "RebornPoint")
            throw std::invalid_argument("unknown kind " + kind);
    }

    void AddStation(const Piece& piece)
    {
        const Plan::Symbol& symbol = *piece.symbol;
        // A station with paths of its own belongs to its own mover, even if it names a carrier
        // too. Otherwise it becomes a child of its carrier's mover, or a station of the map if it
        // has neither.
        PB_MapStation& station = !symbol.paths.empty()     ? *MoverOf(piece.key).mutable_selfstation()
                                 : !symbol.carrier.empty() ? *MoverOf(symbol.carrier).add_children()
                                                           : *map.add_stations();
        station.set_key(piece.key);
        SetNode(station, piece);
        station.set_stationtype(piece.StationType());
        // Counts in reading order, separately for each pair of kind and prefix: the first two of a
        // kind with the prefix "A" become A1 and A2.
        station.set_stationid(symbol.idPrefix + std::to_string(++mCounts[symbol.kind + symbol.idPrefix]));
        station.set_team(mLayout.TeamBeside(piece.cells.min));
        SetBox(station, piece.cells, StationHeight, symbol.angle);
        station.mutable_attachpoint()->mutable_position()->set_y(StationHeight);
        Merge(symbol.fields, station);
    }

    void AddItem(const Piece& piece)
    {
        const Plan::Symbol& symbol = *piece.symbol;
        // The carrier is tested first, so a carried ChallengeTrap goes to its mover and not to the
        // challenge items.
        PB_MapItem& item = !symbol.carrier.empty()     ? *MoverOf(symbol.carrier).add_childitems()
                           : piece.Is("ChallengeTrap") ? *map.add_challengeitems()
                                                       : *map.add_items();
        item.set_key(piece.key);
        SetNode(item, piece);
        item.set_itemtype(*piece.ItemType());
        SetBox(item, piece.cells, piece.Is("Wall") || piece.Is("Energy") ? WallHeight : FloorHeight, symbol.angle);
        Merge(symbol.fields, item);
    }

    void AddChef(const Piece& piece)
    {
        PB_MapPlayer& chef = *map.add_players();
        chef.set_key(piece.key);
        // Must number the teams as Layout::TeamBeside does, or stations would be given to the
        // wrong chefs.
        chef.set_team(piece.symbol->kind.back() - 'A' + 1);
        Place(*chef.mutable_pos(), piece.cells);
        Merge(piece.symbol->fields, chef);
    }

    void AddNpc(const Piece& piece)
    {
        PB_MapNpc& npc = *map.add_npcs();
        // The record is already in the list when its size is read, so the ids start at 1.
        npc.set_npcid(map.npcs_size());
        SetNode(*npc.mutable_npc(), piece);
        Place(*npc.mutable_npc()->mutable_pos(), piece.cells);
        Merge(piece.symbol->fields, npc);
    }

    void AddTrain(const Piece& piece)
    {
        PB_MapTrain& train = *map.add_train();
        // The key is the same as the piece's own. Getting it from the mover makes a train without
        // paths fail here.
        train.set_key(MoverOf(piece.key).key());
        Merge(piece.symbol->fields, train);
        SetNode(train, piece);

        // Once items hang below the train, its model is child 0 of its node, and the parts lie one
        // level deeper. A wheel at {2} of a train at {0, 6} then gets {0, 6, 0, 2}, and {0, 6, 2}
        // without such items. The test compares addresses, so piece must be the layout's own
        // element and not a copy.
        Piece model = piece;
        if (std::ranges::any_of(mLayout.Pieces(),
                                [&](const Piece& other) { return mLayout.NodeAbove(other) == &piece; }))
            model.nodePath.push_back(0);
        // Wheels and lights come from the merged fields, with paths that start at the model. They
        // can be completed only after the merge.
        for (auto* const parts : {train.mutable_wheels(), train.mutable_lights()})
            for (PB_MapSceneObject& part : *parts)
                SetNode(part, model);
    }

    // Work areas keep just their outline, events keep the outline and the centre of each cell, and
    // slime keeps one lattice key for each cell: (3, 2) becomes 3 + 2 * 200 = 403.
    void AddArea(const Plan::Area& area)
    {
        if (area.kind == "work")
        {
            PB_MapWorkAreaInfo& record = *map.add_workareas();
            record.set_areamask(area.number);
            AddOutline(*record.mutable_edgepoints(), area.cells);
        }
        else if (area.kind == "events")
        {
            PB_MapEventDataList& record = *map.add_mapeventlist();
            record.set_key("events" + std::to_string(area.number));
            record.set_group(area.number);
            Place(*record.mutable_position(), {});
            AddOutline(*record.mutable_points_1(), area.cells);
            for (const Cell cell : area.cells.Cells())
                SetCentre(*record.add_eventpoints(), {cell, cell});
        }
        else if (area.kind == "slime")
            for (const Cell cell : area.cells.Cells())
                map.mutable_slime()->add_gridids(cell.x + cell.z * LatticeStride);
    }

    // Its pieces point into the plan's legend, so the plan has to live as long as the builder.
    Layout mLayout;
    std::map<std::string, int> mCounts; ///< stations so far, by kind and id prefix
};

} // namespace

// Throws std::invalid_argument if the legend lacks a character, a kind is unknown, fields don't
// parse or a mover is missing. No partly filled map is returned.
PB_MapStations BuildMap(const Plan& plan)
{
    return MapBuilder(plan).map;
}

} // namespace brigade
