/*
 * Keeps the units that stand on a cell and derives from them whether it is walkable and what its
 * cost multiplier is. A unit's change events lead to RefreshPassCost, which asks the grid for new
 * links when the outcome differs.
 */
#include "frontend/paths/SimpleAStarNode.h"

namespace brigade
{

SimpleAStarNode::SimpleAStarNode(int x, int y)
{
    nodeX = x;
    nodeY = y;
    walkable = true;
}

int SimpleAStarNode::GetUnitIndex(const Unit& unit) const
{
    const auto found = std::ranges::find(mUnits, unit, &Occupant::unit);
    return found == mUnits.end() ? -1 : static_cast<int>(found - mUnits.begin());
}

bool SimpleAStarNode::AddUnit(const Unit& unit)
{
    if (!unit || !walkable || GetUnitIndex(unit) >= 0)
        return false;
    const auto refresh = [this] { RefreshPassCost(); };
    // The listeners capture this cell, so their handles are kept for RemoveUnit to detach them.
    mUnits.push_back(
        {unit, unit->OnIsPassableChangedEvent.AddListener(refresh), unit->OnPassCostChangedEvent.AddListener(refresh)});
    RefreshPassCost();
    return true;
}

bool SimpleAStarNode::RemoveUnit(const Unit& unit)
{
    const int index = GetUnitIndex(unit);
    if (index < 0)
        return false;
    unit->OnIsPassableChangedEvent.RemoveListener(mUnits[index].passableListener);
    unit->OnPassCostChangedEvent.RemoveListener(mUnits[index].costListener);
    mUnits.erase(mUnits.begin() + index);
    return true;
}

void SimpleAStarNode::Destroy()
{
    // Removing units one by one, rather than clearing the list, also detaches their listeners.
    while (RemoveUnit(GetUnit(0)))
    {
    }
}

void SimpleAStarNode::RefreshPassCost()
{
    // The multiplier is summed anew from 0, so units costing 2 and 3 give 5. The old sum shows
    // whether the links need refreshing.
    const int before = std::exchange(mCostMultiplier, 0);
    for (const Occupant& occupant : mUnits)
    {
        if (!occupant.unit->GetIsPassable())
        {
            if (std::exchange(walkable, false))
                onLinksStale.Invoke(this);
            return;
        }
        mCostMultiplier += occupant.unit->GetPassCost();
    }
    if (mCostMultiplier != before)
        onLinksStale.Invoke(this);
}

} // namespace brigade
