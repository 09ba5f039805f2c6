#pragma once

#include "physics/common/AABB.h"

#include <cstdint>
#include <vector>

namespace brigade::physics
{

struct FixtureProxy;

/// A balanced bounding volume hierarchy of fat AABBs, so that small moves change nothing. Ids are reused in a
/// deterministic order: they decide which fixture of a contact comes first.
class DynamicTree
{
public:
    static constexpr int NullNode = -1;

    DynamicTree();

    /// Adds a box with the usual margin and returns its id.
    int CreateProxy(const AABB& box, FixtureProxy* userData);
    void DestroyProxy(int id);
    /// Returns whether the box had left its fat AABB and got a new one, extended along the displacement.
    bool MoveProxy(int id, const AABB& box, FPVector2 displacement);
    FixtureProxy* GetUserData(int id) const { return mNodes[id].UserData; }
    const AABB& GetFatAABB(int id) const { return mNodes[id].box; }

    /// Reports the id of every fat box that overlaps the given one, until the callback returns false.
    template <typename Callback>
    void Query(Callback&& callback, const AABB& box) const;
    /// Reports the id of every fat AABB that a ray crosses, in no order. The callback returns the new maximum fraction:
    /// 0 ends the query, a smaller one clips the ray.
    template <typename Callback>
    void RayCast(Callback&& callback, RayCastInput ray) const;

    /// Throws std::logic_error when an invariant is broken.
    void Validate() const;
    int GetHeight() const { return mRoot == NullNode ? 0 : mNodes[mRoot].Height; }
    /// The largest difference in height between two siblings.
    int GetMaxBalance() const;
    /// The sum of all perimeters divided by the root's: lower is better.
    FP GetAreaRatio() const;
    /// Rebuilds an optimal tree; slow.
    void RebuildBottomUp();
    void ShiftOrigin(FPVector2 newOrigin);

private:
    struct TreeNode
    {
        AABB box;
        FixtureProxy* UserData = nullptr;
        int32_t Parent = NullNode; ///< for a free node: the next in the free list
        int32_t Child1 = NullNode;
        int32_t Child2 = NullNode;
        int32_t Height = -1; ///< 0 for a leaf, -1 for a free node

        bool IsLeaf() const { return Child1 == NullNode; }
    };

    /// Traverses the nodes that pass the test and reports their leaves, until the callback returns false.
    template <typename Test, typename Callback>
    void Walk(Test&& test, Callback&& callback) const;

    int AllocateNode();
    void FreeNode(int id);
    void GrowPool(int capacity);
    void InsertLeaf(int leaf);
    void RemoveLeaf(int leaf);
    int FindSibling(const AABB& box) const;
    /// Rebalances and refits from a node up to the root.
    void RefitFrom(int id);
    void Refit(int id);
    /// An AVL rotation where the children's heights differ by more than one; returns the subtree's new root.
    int Balance(int id);

    std::vector<TreeNode> mNodes;
    int mRoot = NullNode;
    int mFreeList = NullNode;
};

template <typename Test, typename Callback>
void DynamicTree::Walk(Test&& test, Callback&& callback) const
{
    // A stackless traversal by the parent links.
    int id = mRoot;
    while (id != NullNode)
    {
        const TreeNode& node = mNodes[id];
        const bool isHit = test(node.box);
        if (isHit && !node.IsLeaf())
        {
            id = node.Child1;
            continue;
        }
        if (isHit && !callback(id))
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
    const FPVector2 translation = ray.P2 - ray.P1;
    const auto boxAround = [&]
    {
        const FPVector2 end = ray.P1 + ray.MaxFraction * translation;
        return AABB{FPVector2::Min(ray.P1, end), FPVector2::Max(ray.P1, end)};
    };
    AABB around = boxAround();
    Walk(
        [&](const AABB& box)
        {
            // The separating axis test against the ray's normal.
            const FPVector2 extents = box.GetExtents();
            return box.Overlaps(around) && FP::Abs(translation.Cross(box.GetCenter() - ray.P1)) <=
                                               FP::Abs(translation.X) * extents.Y + FP::Abs(translation.Y) * extents.X;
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
