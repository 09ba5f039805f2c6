/*
 * Keeps boxes in the leaves of a binary tree whose inner nodes enclose their two children, so that
 * a query can skip whole branches. All nodes live in one vector and refer to each other by index;
 * unused ones form a free list through their Parent field. Inserting or removing a leaf changes a
 * few links, then RefitFrom repairs balance, boxes and heights up to the root. A leaf keeps its
 * index as long as its proxy exists, even when it is moved or the tree is rebuilt.
 */
#include "physics/collision/DynamicTree.h"

#include "physics/common/PhysicsSettings.h"

#include <algorithm>
#include <stdexcept>

namespace brigade::physics
{

DynamicTree::DynamicTree()
{
    // The pool must not start empty, because AllocateNode grows it by doubling.
    GrowPool(16);
}

int DynamicTree::CreateProxy(const AABB& box, FixtureProxy* userData)
{
    const int leaf = AllocateNode();
    const FPVector2 margin(PhysicsSettings::AABBExtension);
    mNodes[leaf].box = {box.LowerBound - margin, box.UpperBound + margin};
    mNodes[leaf].UserData = userData;
    // Must be set before the insertion: a fresh node has height -1, which marks it as free and
    // would falsify the parent's height.
    mNodes[leaf].Height = 0;
    InsertLeaf(leaf);
    return leaf;
}

// The leaf is unlinked first, since FreeNode wipes the Parent link that RemoveLeaf follows.
void DynamicTree::DestroyProxy(int id)
{
    RemoveLeaf(id);
    FreeNode(id);
}

// The leaf is taken out and put back under the same id. The parent freed on the way out is the one
// allocated on the way in, so a move never grows the pool.
bool DynamicTree::MoveProxy(int id, const AABB& box, FPVector2 displacement)
{
    if (mNodes[id].box.Contains(box))
        return false;

    RemoveLeaf(id);
    const FPVector2 margin(PhysicsSettings::AABBExtension);
    const FPVector2 ahead = PhysicsSettings::AABBMultiplier * displacement;
    // Only the side ahead is stretched: a scaled displacement of (3, -2) adds -2 to the lower y
    // and 3 to the upper x.
    mNodes[id].box = {box.LowerBound - margin + FPVector2::Min(ahead, FPVector2::Zero),
                      box.UpperBound + margin + FPVector2::Max(ahead, FPVector2::Zero)};
    InsertLeaf(id);
    return true;
}

// May resize the vector, which invalidates references to nodes; callers must hold ids across this
// call.
int DynamicTree::AllocateNode()
{
    if (mFreeList == NullNode)
        GrowPool(static_cast<int>(mNodes.size()) * 2);
    const int id = mFreeList;
    // The next free id has to be read before the reset wipes it.
    mFreeList = mNodes[id].Parent;
    mNodes[id] = {};
    return id;
}

// The list is last in, first out, so the id freed last is the next one handed out.
void DynamicTree::FreeNode(int id)
{
    mNodes[id] = {};
    mNodes[id].Parent = mFreeList;
    mFreeList = id;
}

void DynamicTree::GrowPool(int capacity)
{
    const int old = static_cast<int>(mNodes.size());
    mNodes.resize(capacity);
    // Counts down so that the lowest new id ends up on top: growing from 16 to 32 hands out 16
    // next.
    for (int id = capacity; id-- > old;)
        FreeNode(id);
}

// Descends from the root to the cheaper child until stopping is cheaper or a leaf is reached. The
// tree must not be empty.
int DynamicTree::FindSibling(const AABB& box) const
{
    int id = mRoot;
    while (!mNodes[id].IsLeaf())
    {
        // The surface area heuristic: a leaf beside this node costs a new parent around both; one further down costs
        // what it adds to this node and to the child.
        const FP combined = AABB::Combine(mNodes[id].box, box).GetPerimeter();
        const FP costHere = 2 * combined;
        const FP inherited = 2 * (combined - mNodes[id].box.GetPerimeter());
        // An inner child costs only its growth, a leaf child the whole new parent around it. With
        // a node of perimeter 20 that grows to 24, stopping costs 48 and the inherited part is 8;
        // a leaf whose combined box measures 18 costs 26, an inner child growing from 12 to 18
        // costs 14.
        const auto costBelow = [&](int child)
        {
            const FP around = AABB::Combine(mNodes[child].box, box).GetPerimeter();
            return inherited + (mNodes[child].IsLeaf() ? around : around - mNodes[child].box.GetPerimeter());
        };
        const FP cost1 = costBelow(mNodes[id].Child1);
        const FP cost2 = costBelow(mNodes[id].Child2);
        if (costHere < cost1 && costHere < cost2)
            break;
        id = cost1 < cost2 ? mNodes[id].Child1 : mNodes[id].Child2;
    }
    return id;
}

// Puts a new inner node in the sibling's place, with the sibling and the leaf as its children.
void DynamicTree::InsertLeaf(int leaf)
{
    if (mRoot == NullNode)
    {
        mRoot = leaf;
        mNodes[leaf].Parent = NullNode;
        return;
    }

    const int sibling = FindSibling(mNodes[leaf].box);
    const int parent = AllocateNode();
    // Read before the sibling is linked to its new parent, and after the allocation, which may
    // have moved the nodes.
    const int grandparent = mNodes[sibling].Parent;
    mNodes[parent].Parent = grandparent;
    mNodes[parent].Child1 = sibling;
    mNodes[parent].Child2 = leaf;
    mNodes[sibling].Parent = parent;
    mNodes[leaf].Parent = parent;
    if (grandparent == NullNode)
        mRoot = parent;
    else
        (mNodes[grandparent].Child1 == sibling ? mNodes[grandparent].Child1 : mNodes[grandparent].Child2) = parent;
    RefitFrom(parent);
}

void DynamicTree::RemoveLeaf(int leaf)
{
    if (leaf == mRoot)
    {
        mRoot = NullNode;
        return;
    }

    // The sibling takes the parent's place.
    const int parent = mNodes[leaf].Parent;
    const int grandparent = mNodes[parent].Parent;
    const int sibling = mNodes[parent].Child1 == leaf ? mNodes[parent].Child2 : mNodes[parent].Child1;
    // Comes after the reads above, because it clears the parent's links.
    FreeNode(parent);
    mNodes[sibling].Parent = grandparent;
    if (grandparent == NullNode)
    {
        mRoot = sibling;
        return;
    }
    (mNodes[grandparent].Child1 == parent ? mNodes[grandparent].Child1 : mNodes[grandparent].Child2) = sibling;
    RefitFrom(grandparent);
}

// Works upwards because each step relies on finished heights below it. Balance may put another
// node on top, and that one is refitted and followed further.
void DynamicTree::RefitFrom(int id)
{
    while (id != NullNode)
    {
        id = Balance(id);
        Refit(id);
        id = mNodes[id].Parent;
    }
}

void DynamicTree::Refit(int id)
{
    TreeNode& node = mNodes[id];
    const TreeNode& child1 = mNodes[node.Child1];
    const TreeNode& child2 = mNodes[node.Child2];
    node.box = AABB::Combine(child1.box, child2.box);
    node.Height = 1 + std::max(child1.Height, child2.Height);
}

// For children of heights 1 and 3, the latter with children of 2 and 1, the old top ends with 1
// and 1 and has height 2. The risen node then has height 3, where the subtree had 4 before. A
// child that rises has height 2 or more, so it has children of its own.
int DynamicTree::Balance(int id)
{
    TreeNode& top = mNodes[id];
    const int difference = mNodes[top.Child2].Height - mNodes[top.Child1].Height;
    if (std::abs(difference) <= 1)
        return id;

    // The higher child rises to the top and keeps its own higher child; the other one goes to the old top.
    int32_t& emptied = difference > 0 ? top.Child2 : top.Child1;
    // Copied, because emptied refers to the link itself, which is overwritten below.
    const int risenId = emptied;
    TreeNode& risen = mNodes[risenId];
    const bool firstIsHigher = mNodes[risen.Child1].Height > mNodes[risen.Child2].Height;
    const int kept = firstIsHigher ? risen.Child1 : risen.Child2;
    const int given = firstIsHigher ? risen.Child2 : risen.Child1;

    risen.Parent = top.Parent;
    risen.Child1 = id;
    risen.Child2 = kept;
    emptied = given;
    mNodes[given].Parent = id;
    top.Parent = risenId;
    if (risen.Parent == NullNode)
        mRoot = risenId;
    else
        (mNodes[risen.Parent].Child1 == id ? mNodes[risen.Parent].Child1 : mNodes[risen.Parent].Child2) = risenId;
    // The old top is now a child of the risen node, so it is refitted first; the risen node is
    // left to the caller.
    Refit(id);
    return risenId;
}

// Checks links in both directions, heights and enclosing boxes of the nodes in use, then that the
// free list accounts for the rest. Five leaves take 9 nodes, which leaves 7 of a pool of 16.
void DynamicTree::Validate() const
{
    const auto require = [](bool isTrue)
    {
        if (!isTrue)
            throw std::logic_error("the box tree is broken");
    };

    size_t inTree = 0;
    for (size_t i = 0; i < mNodes.size(); ++i)
    {
        const TreeNode& node = mNodes[i];
        if (node.Height < 0)
            continue;
        ++inTree;
        const int id = static_cast<int>(i);
        require(node.Parent == NullNode ? id == mRoot
                                        : mNodes[node.Parent].Child1 == id || mNodes[node.Parent].Child2 == id);
        if (node.IsLeaf())
        {
            require(node.Height == 0 && node.UserData);
            continue;
        }
        const TreeNode& child1 = mNodes[node.Child1];
        const TreeNode& child2 = mNodes[node.Child2];
        require(child1.Parent == id && child2.Parent == id);
        require(node.Height == 1 + std::max(child1.Height, child2.Height));
        require(node.box.Contains(child1.box) && node.box.Contains(child2.box));
    }

    size_t free = 0;
    for (int id = mFreeList; id != NullNode; id = mNodes[id].Parent)
        ++free;
    require(inTree + free == mNodes.size());
}

int DynamicTree::GetMaxBalance() const
{
    int balance = 0;
    // Nodes of height 1 are skipped: both children are leaves, so they differ by 0.
    for (const TreeNode& node : mNodes)
        if (node.Height > 1)
            balance = std::max(balance, std::abs(mNodes[node.Child2].Height - mNodes[node.Child1].Height));
    return balance;
}

// The root and the leaves count too, so a single leaf gives 1; an empty tree gives 0.
FP DynamicTree::GetAreaRatio() const
{
    if (mRoot == NullNode)
        return 0;
    FP total = 0;
    for (const TreeNode& node : mNodes)
        if (node.Height >= 0)
            total += node.box.GetPerimeter();
    return total / mNodes[mRoot].box.GetPerimeter();
}

// Frees the inner nodes and keeps the leaves, so proxy ids stay valid. The merging needs one
// parent fewer than there are leaves, which the freed nodes cover. It does not rotate, so sibling
// heights may differ by more than one.
void DynamicTree::RebuildBottomUp()
{
    std::vector<int> tops;
    for (size_t i = 0; i < mNodes.size(); ++i)
    {
        if (mNodes[i].Height == 0)
            tops.push_back(static_cast<int>(i));
        else if (mNodes[i].Height > 0)
            FreeNode(static_cast<int>(i));
    }

    // Greedily merges the cheapest pair until one node is left.
    while (tops.size() > 1)
    {
        FP smallest = FP::MaxValue;
        size_t best1 = 0;
        size_t best2 = 1;
        for (size_t i = 0; i < tops.size(); ++i)
            for (size_t j = i + 1; j < tops.size(); ++j)
            {
                const FP perimeter = AABB::Combine(mNodes[tops[i]].box, mNodes[tops[j]].box).GetPerimeter();
                if (perimeter < smallest)
                {
                    smallest = perimeter;
                    best1 = i;
                    best2 = j;
                }
            }

        const int parent = AllocateNode();
        mNodes[parent].Child1 = tops[best1];
        mNodes[parent].Child2 = tops[best2];
        mNodes[tops[best1]].Parent = mNodes[tops[best2]].Parent = parent;
        Refit(parent);
        // best2 is greater than best1, so erasing it does not shift the slot that now holds the
        // parent.
        tops[best1] = parent;
        tops.erase(tops.begin() + static_cast<std::ptrdiff_t>(best2));
    }
    mRoot = tops.empty() ? NullNode : tops[0];
    if (mRoot != NullNode)
        mNodes[mRoot].Parent = NullNode;
}

// All boxes move alike, so nesting and perimeters hold and nothing needs a refit.
void DynamicTree::ShiftOrigin(FPVector2 newOrigin)
{
    for (TreeNode& node : mNodes)
        node.box.Shift(-newOrigin);
}

} // namespace brigade::physics
