#pragma once

#include "plans/Plan.h"

#include <optional>

namespace brigade
{

/// What stands where in a plan, and where chefs can walk.
class Layout
{
public:
    /// One object of the plan.
    struct Piece
    {
        std::string key; ///< its character and its number among those, in reading order: "V2"
        const Plan::Symbol* symbol;
        CellRect cells;
        std::vector<int> nodePath{}; ///< the child indexes from the scene's root to its node

        /// Its station type; 0 when it is no station.
        int StationType() const;

        /// Its map item type, if it is a placed item.
        std::optional<int> ItemType() const;

        /// Whether it is a station that stays where it is drawn.
        bool IsFixedStation() const;

        bool Is(std::string_view kind) const { return symbol->kind == kind; }
    };

    /// The plan must outlive this. Throws std::invalid_argument for a character that the legend lacks.
    explicit Layout(const Plan& plan);

    /// In reading order.
    const std::vector<Piece>& Pieces() const { return mPieces; }

    /// The carrier below whose node a piece's own hangs, after the carrier's model; null for most. The views move all
    /// others, but placed items only with their carrier.
    const Piece* NodeAbove(const Piece& piece) const;

    /// The cells that have a floor.
    const CellSet& Ground() const { return mGround; }

    /// The connected parts of the walkable floor.
    const std::vector<CellSet>& Regions() const { return mRegions; }

    /// The regions from which a chef can reach a cell.
    std::vector<const CellSet*> RegionsBeside(Cell cell) const;

    /// The team that alone starts in the regions beside a cell; 0 when it is none or several.
    int TeamBeside(Cell cell) const;

private:
    void AddPieces(const Plan& plan);
    void FindNodes();
    void ExtendCarriers();
    void FindRegions();

    std::vector<Piece> mPieces;
    CellSet mGround;
    std::vector<CellSet> mRegions;
};

} // namespace brigade
