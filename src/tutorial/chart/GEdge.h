#pragma once

#include <fmt/core.h>
#include <string>
#include <string_view>

namespace brigade
{

/// The arrow head of an edge; only diagnostics show it.
enum class EdgeType : int
{
    Standard = 0,
    WhiteDelta = 1
};

/// An edge of a chart as it is drawn.
struct GEdge
{
    EdgeType Type = EdgeType::Standard;
    std::string Id;
    std::string Source; ///< a node's id
    std::string Target;
    std::string Text; ///< the label, not trimmed

    static EdgeType ParseEdgeType(std::string_view word)
    {
        return word == "white_delta" ? EdgeType::WhiteDelta : EdgeType::Standard;
    }

    std::string ToString() const
    {
        return fmt::format("id: {0},\t{1} => {2},\ttype: {3},\ttext: {4}", Id, Source, Target,
                           Type == EdgeType::WhiteDelta ? "WhiteDelta" : "Standard", Text);
    }
};

} // namespace brigade
