/*
 * Maps a node's shape word to its NodeType, and formats a node for the log.
 */
#include "tutorial/chart/GNode.h"

#include <algorithm>
#include <array>
#include <fmt/core.h>

namespace brigade
{

NodeType GNode::ParseNodeType(std::string_view word)
{
    constexpr std::array<std::string_view, 4> Words{"rectangle", "ellipse", "hexagon", "diamond"};
    // The words must keep the order of NodeType: "hexagon" is at 2. An unlisted word gives the end
    // position, 4, which is UnKnow.
    return static_cast<NodeType>(std::ranges::find(Words, word) - Words.begin());
}

std::string GNode::ToString() const
{
    constexpr std::array Names{"Rectangle", "Ellipse", "Hexagon", "Diamond", "UnKnow"};
    return fmt::format("id: {0},\ttype: {1},\ttext: {2}", Id, Names[static_cast<size_t>(Type)], Text);
}

} // namespace brigade
