#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// The shape of a node, which says what kind of step it is.
enum class NodeType : int
{
    Rectangle = 0, ///< an action
    Ellipse = 1,   ///< the start, or an action
    Hexagon = 2,   ///< a wait
    Diamond = 3,   ///< a branch
    UnKnow = 4
};

/// A node of a chart as it is drawn.
struct GNode
{
    std::string File;  ///< the name of its chart
    std::string Group; ///< its id up to the first "::"; empty at the top level
    NodeType Type = NodeType::UnKnow;
    std::string Id;
    std::string Text; ///< the label, not trimmed

    static NodeType ParseNodeType(std::string_view word);
    std::string ToString() const;
};

} // namespace brigade
