#pragma once

#include <fmt/core.h>
#include <string>
#include <string_view>

/// GraphML as the diagram editor writes it.
namespace brigade::chart
{

inline std::string Node(std::string_view id, std::string_view shape, std::string_view label)
{
    return fmt::format(R"(<node id="{0}"><data><y:ShapeNode><y:NodeLabel>{2}<y:LabelModel>
        </y:LabelModel></y:NodeLabel><y:Shape type="{1}"/></y:ShapeNode></data></node>)",
                       id, shape, label);
}

inline std::string Edge(std::string_view source, std::string_view target, std::string_view label = "")
{
    return fmt::format(R"(<edge id="e" source="{0}" target="{1}"><data><y:PolyLineEdge><y:Arrows target="standard"/>
        <y:EdgeLabel>{2}</y:EdgeLabel></y:PolyLineEdge></data></edge>)",
                       source, target, label);
}

inline std::string Group(std::string_view id, std::string_view content)
{
    return fmt::format(R"(<node id="{0}"><graph id="{0}:">{1}</graph></node>)", id, content);
}

/// A whole chart, with the start node "s".
inline std::string Chart(std::string_view content)
{
    return fmt::format("<graphml><graph>{0}{1}</graph></graphml>", Node("s", "ellipse", "Start"), content);
}

/// A chart whose labels follow each other: conditions as waits, the others as actions.
inline std::string Chain(std::initializer_list<std::string_view> labels)
{
    std::string content;
    std::string last = "s";
    for (const std::string_view label : labels)
    {
        const std::string id = last + "n";
        content += Node(id, label.starts_with("Condition") ? "hexagon" : "rectangle", label) + Edge(last, id);
        last = id;
    }
    return Chart(content);
}

} // namespace brigade::chart
