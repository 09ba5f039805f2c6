#pragma once

#include "physics/common/AABB.h"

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
    /// Reports the id of every fat box on the way of a ray, in no order, with the ray as far as it still matters. The
    /// callback says how much of the way is left to look at: 0 ends the search, less than before shortens the ray.
    template <typename Callback>
    void RayCast(Callback&& callback, RayCastInput ray) const;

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

    /// Reports the id of every leaf to which tests of the boxes lead, until the callback returns false.
    template <typename Test, typename Callback>
    void Walk(Test&& test, Callback&& callback) const;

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

template <typename Test, typename Callback>
void DynamicTree::Walk(Test&& test, Callback&& callback) const
{
    // Goes by the links of the tree: no stack that could be too small.
    int id = mRoot;
    while (id != NullNode)
    {
        const TreeNode& node = mNodes[id];
        const bool isOnTheWay = test(node.Box);
        if (isOnTheWay && !node.IsLeaf())
        {
            id = node.Child1;
            continue;
        }
        if (isOnTheWay && !callback(id))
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

template <typename Callback>
void DynamicTree::Query(Callback&& callback, const AABB& box) const
{
    Walk([&box](const AABB& other) { return other.Overlaps(box); }, callback);
}

template <typename Callback>
void DynamicTree::RayCast(Callback&& callback, RayCastInput ray) const
{
    const FPVector2 way = ray.P2 - ray.P1;
    const auto boxAround = [&]
    {
        const FPVector2 end = ray.P1 + ray.MaxFraction * way;
        return AABB{FPVector2::Min(ray.P1, end), FPVector2::Max(ray.P1, end)};
    };
    AABB around = boxAround();
    Walk(
        [&](const AABB& box)
        {
            // The line of the ray must not pass the box on one side.
            const FPVector2 extents = box.GetExtents();
            return box.Overlaps(around) && FP::Abs(way.Cross(box.GetCenter() - ray.P1)) <=
                                               FP::Abs(way.X) * extents.Y + FP::Abs(way.Y) * extents.X;
        },
        [&](int id)
        {
            const FP left = callback(id, ray);
            if (left > 0 && left < ray.MaxFraction)
            {
                ray.MaxFraction = left;
                around = boxAround();
            }
            return left != 0;
        });
}

} // namespace brigade::physics
