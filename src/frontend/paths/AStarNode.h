#pragma once

#include "frontend/paths/AStarGrid.h"
#include "frontend/paths/AStarUnit.h"

#include <fmt/core.h>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

/// A cell of the restaurant's floor; closed until it is opened.
class AStarNode : public AStarCell<AStarNode>, public std::enable_shared_from_this<AStarNode>
{
public:
    std::vector<std::shared_ptr<AStarUnit>> units;

    /// The cell of the same grid that the listeners for stale links are given in place of this one.
    AStarNode* aStarNodeParam = nullptr;

    AStarNode(int x, int y)
    {
        nodeX = x;
        nodeY = y;
    }

    /// Opens or closes the cell together with its units.
    void SetPassable(bool isPassable)
    {
        const auto self = shared_from_this(); // a unit's listener may destroy the grid
        for (const auto& unit : std::vector(units))
            unit->SetIsPassable(isPassable);
        walkable = isPassable;
        NotifyLinksStale();
    }

    /// False when the cell is closed or has the unit. An impassable one closes it.
    bool AddUnit(const std::shared_ptr<AStarUnit>& unit)
    {
        if (!unit || !walkable || std::ranges::count(units, unit) > 0)
            return false;
        units.push_back(unit);
        RefreshPassCost();
        return true;
    }

    /// False when it is not there. The cell stays closed if it was.
    bool RemoveUnit(const std::shared_ptr<AStarUnit>& unit)
    {
        if (std::erase(units, unit) == 0)
            return false;
        RefreshPassCost();
        return true;
    }

    /// Closes the cell when one of its units is impassable.
    void RefreshPassCost()
    {
        if (!walkable || std::ranges::all_of(units, &AStarUnit::IsPassable))
            return;
        walkable = false;
        NotifyLinksStale();
    }

    void Destroy()
    {
        units.clear();
        aStarNodeParam = nullptr;
    }

    std::string ToString() const { return fmt::format("(X = {0}, Y = {1})", nodeX, nodeY); }

private:
    void NotifyLinksStale() { onLinksStale.Invoke(aStarNodeParam ? aStarNodeParam : this); }
};

} // namespace brigade
