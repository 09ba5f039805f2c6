#pragma once

#include "physics/AABB.h"

#include <cstdint>
#include <vector>

namespace brigade::physics
{

struct FixtureProxy;

/// Boxes in a balanced binary tree, fast to search. The boxes are fatter than what lies in them, so that small moves
/// change nothing. Ids are reused in a fixed order: they decide which fixture of a contact comes first.
class DynamicTree
{
public:
    static constexpr int NullNode = -1;

    DynamicTree();

    /// Adds a box with the usual margin and returns its id.
    int CreateProxy(const AABB& box, FixtureProxy* userData);
    void DestroyProxy(int id);
    /// Returns whether the box had left its fat one and got a new one, stretched in the direction of the way.
    bool MoveProxy(int id, const AABB& box, FPVector2 displacement);
    FixtureProxy* GetUserData(int id) const { return mNodes[id].UserData; }
    const AABB& GetFatAABB(int id) const { return mNodes[id].Box; }

    /// Reports the id of every fat box that overlaps the given one, until the callback returns false.
    template <typename Callback>
    void Query(Callback&& callback, const AABB& box) const;

    /// Throws std::logic_error when the tree is not what it should be.
    void Validate() const;
    int GetHeight() const { return mRoot == NullNode ? 0 : mNodes[mRoot].Height; }
    /// The largest difference in height between two siblings.
    int GetMaxBalance() const;
    /// The perimeters of all boxes by that of the root: lower is better.
    FP GetAreaRatio() const;
    /// Builds the tree anew in a slow way that gives the best one.
    void RebuildBottomUp();
    void ShiftOrigin(FPVector2 newOrigin);

private:
    struct TreeNode
    {
        AABB Box;
        FixtureProxy* UserData = nullptr;
        int32_t Parent = NullNode; ///< of a free node: the next free one
        int32_t Child1 = NullNode;
        int32_t Child2 = NullNode;
        int32_t Height = -1; ///< 0 for a leaf, -1 for a free node

        bool IsLeaf() const { return Child1 == NullNode; }
    };

    int AllocateNode();
    void FreeNode(int id);
    void GrowPool(int capacity);
    void InsertLeaf(int leaf);
    void RemoveLeaf(int leaf);
    int FindSibling(const AABB& box) const;
    /// Balances, and fits heights and boxes, from a node up to the root.
    void RefitFrom(int id);
    void Refit(int id);
    /// Brings up the higher child of a node when the other one is more than one level lower; returns the top.
    int Balance(int id);

    std::vector<TreeNode> mNodes;
    int mRoot = NullNode;
    int mFreeList = NullNode;
};

template <typename Callback>
void DynamicTree::Query(Callback&& callback, const AABB& box) const
{
    // Walks the tree by its links: no stack that could be too small.
    int id = mRoot;
    while (id != NullNode)
    {
        const TreeNode& node = mNodes[id];
        const bool overlaps = node.Box.LowerBound.X <= box.UpperBound.X && box.LowerBound.X <= node.Box.UpperBound.X &&
                              node.Box.LowerBound.Y <= box.UpperBound.Y && box.LowerBound.Y <= node.Box.UpperBound.Y;
        if (overlaps && !node.IsLeaf())
        {
            id = node.Child1;
            continue;
        }
        if (overlaps && !callback(id))
            return;

        // This branch is done: on to the nearest second child that is still to come.
        int parent = node.Parent;
        while (parent != NullNode && mNodes[parent].Child2 == id)
        {
            id = parent;
            parent = mNodes[id].Parent;
        }
        id = parent == NullNode ? NullNode : mNodes[parent].Child2;
    }
}

} // namespace brigade::physics
