#include "plans/PathRecords.h"

#include "plans/MapUnits.h"

#include <algorithm>

namespace brigade
{

namespace
{

using namespace PB_MapStationData;

enum PathType
{
    Block = 0,
    TableArea = 1,
    Exchange = 2,
    Link = 3
};

PB_MapPathDataList& AddRecord(PB_MapStations& map, PathType type)
{
    PB_MapPathDataList& record = *map.add_mappathlist();
    record.set_pathtype(type);
    return record;
}

/// A rectangle that follows an object of the map.
PB_MapPathDataList& AddRecord(PB_MapStations& map, PathType type, const Layout::Piece& piece)
{
    PB_MapPathDataList& record = AddRecord(map, type);
    record.set_key(piece.key);
    record.set_polyx(piece.cells.Width() * TenthsPerCell);
    record.set_polyy(piece.cells.Depth() * TenthsPerCell);
    return record;
}

/// Whether an outline runs round a cell.
bool Surrounds(const std::vector<Cell>& outline, Cell cell)
{
    bool isInside = false;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const auto [low, high] = std::minmax(outline[i].z, outline[(i + 1) % outline.size()].z);
        if (outline[i].x <= cell.x && low <= cell.z && cell.z < high)
            isInside = !isInside;
    }
    return isInside;
}

void AddRegion(const Layout& layout, const CellSet& region, PB_MapStations& map)
{
    AddOutline(*AddRecord(map, Block).mutable_points_1(), region);
    AddOutline(*AddRecord(map, TableArea).mutable_points_1(), BoundsOf(region).Grown());

    // An island's stations are obstacles; whatever else it consists of is fenced off.
    CellSet holes = HolesOf(region);
    for (const Layout::Piece& piece : layout.Pieces())
        if (piece.IsFixedStation() && holes.erase(piece.cells.min))
            AddRecord(map, Block, piece);

    // The floor is what an odd number of outlines surrounds. So a hole gets none when it lies in another hole, or when
    // it meets the outside at a corner and the region's own outline leaves it out.
    std::vector<std::vector<Cell>> outlines{OutlineOf(region)};
    for (const CellSet& hole : ConnectedComponents(holes))
    {
        const auto surroundsHole = [&](const auto& outline) { return Surrounds(outline, *hole.begin()); };
        if (std::ranges::count_if(outlines, surroundsHole) % 2 == 0)
            continue;
        outlines.push_back(OutlineOf(hole));
        AddOutline(*AddRecord(map, Block).mutable_points_1(), hole);
    }
}

/// Whether two axis-parallel edges lie on one line and share more than a point.
bool Overlap(Cell a0, Cell a1, Cell b0, Cell b1)
{
    const auto shared = [&](int Cell::*axis)
    {
        return std::min(std::max(a0.*axis, a1.*axis), std::max(b0.*axis, b1.*axis)) -
               std::max(std::min(a0.*axis, a1.*axis), std::min(b0.*axis, b1.*axis));
    };
    return std::min(shared(&Cell::x), shared(&Cell::z)) == 0 && std::max(shared(&Cell::x), shared(&Cell::z)) > 0;
}

/// The places at which a platform stops.
std::vector<CellRect> StopsOf(const Layout::Piece& platform)
{
    std::vector<CellRect> stops{platform.cells};
    for (const Plan::Path& path : platform.symbol->paths)
        stops.push_back(platform.cells.Moved(path.offsets.back()));
    return stops;
}

bool Touches(const CellRect& rect, Cell start, Cell end)
{
    const Cell top = rect.max + Cell{1, 1};
    const std::array<Cell, 5> corners{rect.min, {top.x, rect.min.z}, top, {rect.min.x, top.z}, rect.min};
    for (size_t i = 0; i < 4; ++i)
        if (Overlap(corners[i], corners[i + 1], start, end))
            return true;
    return false;
}

void AddLink(const Layout& layout, const Layout::Piece& platform, PB_MapStations& map)
{
    PB_MapPathDataList& link = AddRecord(map, Link, platform);
    for (const Layout::Piece& piece : layout.Pieces())
        if (piece.symbol->carrier == platform.key && piece.StationType() != 0)
            link.add_stations(piece.key);

    const auto stops = StopsOf(platform);
    for (const CellSet& region : layout.Regions())
    {
        const auto corners = OutlineOf(region);
        for (size_t i = 0; i < corners.size(); ++i)
        {
            const Cell start = corners[i];
            const Cell end = corners[(i + 1) % corners.size()];
            if (std::none_of(stops.begin(), stops.end(), [&](const CellRect& at) { return Touches(at, start, end); }))
                continue;
            PB_MapLinkLine& line = *link.add_linkpolylines();
            SetCorner(*line.mutable_start(), start);
            SetCorner(*line.mutable_end(), end);
        }
    }
}

bool IsExchangeTable(const Layout& layout, const Layout::Piece& piece)
{
    return (piece.Is("Table") || piece.Is("ChoppingBoard")) && piece.IsFixedStation() &&
           layout.RegionsBeside(piece.cells.min).size() > 1 && layout.TeamBeside(piece.cells.min) != 0;
}

} // namespace

void AddPathRecords(const Layout& layout, PB_MapStations& map)
{
    for (const CellSet& region : layout.Regions())
        AddRegion(layout, region, map);
    for (const Layout::Piece& piece : layout.Pieces())
    {
        if (IsExchangeTable(layout, piece))
            AddOutline(*AddRecord(map, Exchange).mutable_points_1(), piece.cells);
        // A computer chef would wait for ever for a platform that only moves when it is triggered.
        if (piece.Is("Platform") && piece.symbol->moverFields.find("configType") == std::string::npos)
            AddLink(layout, piece, map);
    }
}

} // namespace brigade
