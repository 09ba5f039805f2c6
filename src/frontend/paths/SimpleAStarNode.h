#pragma once

#include "frontend/paths/AStarGrid.h"
#include "frontend/paths/SimpleAStarUint.h"

#include <memory>
#include <vector>

namespace brigade
{

/// A cell that is open until a unit on it is impassable. It sums its units' pass costs, which do not weigh the links.
class SimpleAStarNode : public AStarCell<SimpleAStarNode>
{
public:
    using Unit = std::shared_ptr<SimpleAStarUint>;

    SimpleAStarNode(int x, int y);
    ~SimpleAStarNode() { Destroy(); }
    SimpleAStarNode(const SimpleAStarNode&) = delete;
    SimpleAStarNode& operator=(const SimpleAStarNode&) = delete;

    int CostMultiplier() const { return mCostMultiplier; }

    /// Tells of a new sum, and of the cell's closing.
    Signal<SimpleAStarNode*>& OnCostMultiplierChanged() { return onLinksStale; }

    /// Follows the unit's changes from now on. False when the cell is closed or has it.
    bool AddUnit(const Unit& unit);

    /// Leaves the sum as it is. False when the unit is not there.
    bool RemoveUnit(const Unit& unit);

    int GetUnitNum() const { return static_cast<int>(mUnits.size()); }
    Unit GetUnit(int index) const { return index >= 0 && index < GetUnitNum() ? mUnits[index].unit : nullptr; }

    /// -1 when it is not there.
    int GetUnitIndex(const Unit& unit) const;

    /// Removes all units.
    void Destroy();

private:
    struct Occupant
    {
        Unit unit;
        int passableListener, costListener;
    };

    void RefreshPassCost();

    std::vector<Occupant> mUnits;
    int mCostMultiplier = 0;
};

} // namespace brigade
