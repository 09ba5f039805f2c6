#pragma once

#include "tutorial/chart/GEdge.h"
#include "tutorial/chart/GNode.h"
#include "tutorial/chart/InvokeEntity.h"

#include <optional>
#include <pugixml.hpp>
#include <vector>

namespace brigade
{

/// Reads GraphML as the diagram editor writes it, and the instructions in the nodes' labels. Elements go by their names
/// as written, prefix included. What cannot be read throws a ChartError.
class GraphmlParser
{
public:
    static constexpr std::string_view LogKey = "LogId:";
    static constexpr std::string_view CommentKey = "R:";

    /// What a label says.
    struct NodeText
    {
        int logId = -1;
        std::optional<InvokeEntity> function;
    };

    /// Loads a text into the document, and answers the chart's top level.
    static pugi::xml_node LoadGraph(pugi::xml_document& document, std::string_view text);

    /// All elements at a path of children's names, such as "node/graph".
    static std::vector<pugi::xml_node> FindNodes(pugi::xml_node root, std::string_view path);

    /// The first of them, or a null element.
    static pugi::xml_node FindNode(pugi::xml_node root, std::string_view path);

    /// A descendant of that name: an element's children come before its grandchildren, and the last child's first.
    static pugi::xml_node FindFistNodeInChild(pugi::xml_node root, std::string_view name);

    static std::vector<pugi::xml_node> GetGroups(pugi::xml_node root) { return FindNodes(root, "node/graph"); }

    /// The nodes of one level that have a shape. A group is one too, with the label and shape of a node inside it.
    static std::vector<GNode> GetNodes(const std::string& fileName, pugi::xml_node root);
    static std::vector<GEdge> GetEdges(pugi::xml_node root);

    /// Of several log ids or functions the last holds, even a function that does not exist.
    static NodeText ParseNodeText(std::string_view text);

    /// Reads "Name(arguments)" or "Name"; nothing, and an error line, when the group has no such function.
    static std::optional<InvokeEntity> ParseFunction(std::string_view group, std::string_view text);

    /// A number for a node's id: 30012 for "n3::n12".
    static int TutorialId(std::string_view id);

    /// The digits of a text.
    static std::string RemoveChars(std::string_view text);
};

} // namespace brigade
