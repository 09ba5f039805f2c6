/*
 * Finds cells by their coordinates to open them, close them or put units on them, and turns the
 * base grid's backward search into paths that run from start to end. Edits outside the grid have
 * no effect beyond the log entry.
 */
#include "frontend/paths/AStarUtils.h"

#include "core/Debugger.h"

namespace brigade
{

AStarNode* AStarUtils::GetNodeOrLog(int nodeX, int nodeY) const
{
    AStarNode* const node = GetNode(nodeX, nodeY);
    if (!node)
        Debugger::LogError("set node passable, the node node not found, nodeX = {0}, nodeY = {1}", nodeX, nodeY);
    return node;
}

void AStarUtils::SetNodePassable(int nodeX, int nodeY, bool passable)
{
    if (AStarNode* const node = GetNodeOrLog(nodeX, nodeY))
        node->SetPassable(passable);
}

std::shared_ptr<AStarUnit> AStarUtils::AddUnit(int nodeX, int nodeY, bool isPassable)
{
    AStarNode* const node = GetNodeOrLog(nodeX, nodeY);
    if (!node)
        return nullptr;
    auto unit = std::make_shared<AStarUnit>();
    // Has to come before the unit joins the cell: units begin impassable, and AddUnit closes a
    // cell that receives an impassable one.
    unit->SetIsPassable(isPassable);
    node->AddUnit(unit);
    return unit;
}

void AStarUtils::RemoveUnit(int nodeX, int nodeY, const std::shared_ptr<AStarUnit>& unit)
{
    if (AStarNode* const node = GetNodeOrLog(nodeX, nodeY))
        node->RemoveUnit(unit);
}

AStarUtils::Path AStarUtils::FindPath(AStarNode* startNode, AStarNode* endNode)
{
    Path path = SearchBackwards(startNode, endNode);
    if (startNode == endNode)
        path.clear();
    std::ranges::reverse(path);
    return path;
}

std::optional<AStarUtils::Path> AStarUtils::FindPath(int beginX, int beginY, int endX, int endY)
{
    AStarNode* const end = GetNode(endX, endY);
    if (!end || !end->walkable)
        return std::nullopt;
    // A start outside the grid is null here and gives an empty path, not nullopt.
    return FindPath(GetNode(beginX, beginY), end);
}

AStarUtils::Path AStarUtils::WalkableRange(AStarNode* startNode, int costLimit)
{
    // The target is the last element of its path, and its estimate is 0, so the limit applies to
    // the true cost: 30 allows three straight steps.
    return CollectRange(startNode, costLimit, [&](AStarNode& target) { return FindPath(startNode, &target); });
}

void AStarUtils::Clear()
{
    // A copy, since a script's listener may destroy the grid.
    for (const auto& node : std::vector(mNodes))
        if (node->walkable)
            node->SetPassable(false);
}

} // namespace brigade
