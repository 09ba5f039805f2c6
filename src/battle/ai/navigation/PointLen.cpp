/*
 * Sorts search nodes in place, cheapest first. Ranges of up to 16 nodes are sorted directly;
 * larger ones are split around a pivot and both parts sorted in turn, until the depth limit hands
 * what is left to the heap sort.
 */
#include "battle/ai/navigation/PointLen.h"

#include "core/InsertionSort.h"

namespace brigade
{
namespace
{

using Nodes = std::span<PointLen>;

bool IsCheaper(const PointLen& a, const PointLen& b)
{
    return a.estimate < b.estimate;
}

void OrderPair(PointLen& first, PointLen& second)
{
    if (IsCheaper(second, first))
        std::swap(first, second);
}

void OrderThree(PointLen& first, PointLen& second, PointLen& third)
{
    OrderPair(first, second);
    OrderPair(first, third);
    OrderPair(second, third);
}

/// Positions in the heap count from 1.
void SiftDown(Nodes heap, size_t position)
{
    const PointLen sinking = heap[position - 1];
    while (position <= heap.size() / 2)
    {
        size_t child = 2 * position;
        // As child counts from 1, index child - 1 is the left child and index child the right one,
        // which the last parent may lack.
        if (child < heap.size() && IsCheaper(heap[child - 1], heap[child]))
            ++child;
        if (!IsCheaper(sinking, heap[child - 1]))
            break;
        heap[position - 1] = heap[child - 1];
        position = child;
    }
    heap[position - 1] = sinking;
}

void HeapSort(Nodes nodes)
{
    for (size_t position = nodes.size() / 2; position >= 1; --position)
        SiftDown(nodes, position);
    for (size_t count = nodes.size(); count >= 2; --count)
    {
        std::swap(nodes.front(), nodes[count - 1]);
        SiftDown(nodes.first(count - 1), 1);
    }
}

/// Partitions around the median of the first, the middle and the last node, and tells where that ends up.
size_t Partition(Nodes nodes)
{
    const size_t last = nodes.size() - 1;
    // The first node is now no dearer than the pivot and stops the right scan; the pivot itself,
    // parked next to last, stops the left one. So neither scan needs a bounds test. With 17 nodes
    // the pivot moves from index 8 to 15.
    OrderThree(nodes.front(), nodes[last / 2], nodes[last]);
    const PointLen pivot = nodes[last / 2];
    std::swap(nodes[last / 2], nodes[last - 1]);

    size_t left = 0;
    size_t right = last - 1;
    while (left < right)
    {
        do
            ++left;
        while (IsCheaper(nodes[left], pivot));
        do
            --right;
        while (IsCheaper(pivot, nodes[right]));
        if (left < right)
            std::swap(nodes[left], nodes[right]);
    }
    std::swap(nodes[left], nodes[last - 1]);
    return left;
}

} // namespace

void SortByEstimate(std::span<PointLen> nodes, int depthLimit)
{
    constexpr size_t LongestShortList = 16;
    // For estimates 2, 2, 1 the swap of the first and third leaves the two equal nodes in reverse
    // order, so a stable sort cannot replace this branch.
    if (nodes.size() == 3)
        return OrderThree(nodes[0], nodes[1], nodes[2]);
    if (nodes.size() <= LongestShortList)
        return InsertionSort(nodes, IsCheaper);
    if (depthLimit == 0)
        return HeapSort(nodes);

    const size_t pivot = Partition(nodes);
    SortByEstimate(nodes.subspan(pivot + 1), depthLimit - 1);
    SortByEstimate(nodes.first(pivot), depthLimit - 1);
}

} // namespace brigade
