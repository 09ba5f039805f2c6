#pragma once

#include <cstddef>
#include <vector>

namespace brigade
{

/// The open list of a search: a binary min-heap on the nodes' `f`. Its rules for ties decide between equal paths. Each
/// node keeps its position, from 1, in `binaryHeapNode`.
template <class Node>
class BinaryHeapUtils
{
public:
    bool IsEmpty() const { return mNodes.size() == 1; }
    void Reset() { mNodes.resize(1); }

    void InsertNode(Node& node)
    {
        mNodes.push_back(&node);
        SiftUp(node, mNodes.size() - 1);
    }

    Node& PopNode()
    {
        Node& top = *mNodes[1];
        Node& last = *mNodes.back();
        mNodes.pop_back();
        if (!IsEmpty())
            SiftDown(last, 1);
        return top;
    }

    /// Restores the order after a node's `f` has fallen. One that is not in the heap is ignored.
    void ModifyNode(Node& node)
    {
        if (node.binaryHeapNode < mNodes.size() && mNodes[node.binaryHeapNode] == &node)
            SiftUp(node, node.binaryHeapNode);
    }

private:
    void Place(Node& node, std::size_t position)
    {
        mNodes[position] = &node;
        node.binaryHeapNode = position;
    }

    void SiftUp(Node& node, std::size_t position)
    {
        for (; position > 1 && mNodes[position / 2]->f > node.f; position /= 2)
            Place(*mNodes[position / 2], position);
        Place(node, position);
    }

    void SiftDown(Node& node, std::size_t position)
    {
        for (std::size_t child = 2 * position; child < mNodes.size(); position = child, child *= 2)
        {
            if (child + 1 < mNodes.size() && mNodes[child + 1]->f < mNodes[child]->f)
                ++child;
            if (node.f <= mNodes[child]->f)
                break;
            Place(*mNodes[child], position);
        }
        Place(node, position);
    }

    std::vector<Node*> mNodes{nullptr};
};

} // namespace brigade
