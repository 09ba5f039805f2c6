/*
 * Reads a chart in two layers. LoadGraph, GetNodes and GetEdges walk the pugixml tree and fill
 * GNode and GEdge; ParseNodeText then takes a node's label line by line and lets ParseFunction
 * resolve a call through InterfaceTrans. The methods are static and share no state. A missing
 * attribute, a bad number or unmatched parentheses ends the reading with a ChartError, while an
 * unknown function only leaves the label without one.
 */
#include "tutorial/chart/GraphmlParser.h"

#include "battle/tables/CellText.h"
#include "core/TrimSpace.h"
#include "tutorial/chart/ChartError.h"
#include "tutorial/chart/InterfaceTrans.h"

#include <fmt/core.h>
#include <utility>

namespace brigade
{

namespace
{

std::string RequiredAttribute(pugi::xml_node element, const char* name)
{
    const pugi::xml_attribute attribute = element.attribute(name);
    if (!attribute)
        throw ChartError(fmt::format("an element \"{0}\" lacks its \"{1}\"", element.name(), name));
    return attribute.value();
}

/// All text inside an element.
std::string TextContent(pugi::xml_node element)
{
    struct Collector : pugi::xml_tree_walker
    {
        std::string text;

        bool for_each(pugi::xml_node& node) override
        {
            text += node.value();
            return true;
        }
    } collector;
    // The walker visits descendants at every depth; elements have an empty value, so only text
    // adds to the result. A null element has nothing to visit and gives an empty text, as for an
    // edge without a label.
    element.traverse(collector);
    return collector.text;
}

int RequiredInt(std::string_view text)
{
    const std::optional<int> value = ChartArguments::ParseInt(text);
    if (!value)
        throw ChartError(fmt::format("\"{0}\" is not an integer", text));
    return *value;
}

} // namespace

pugi::xml_node GraphmlParser::LoadGraph(pugi::xml_document& document, std::string_view text)
{
    if (const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size()); !result)
        throw ChartError(fmt::format("{0} at byte {1}", result.description(), result.offset));
    const pugi::xml_node graph = FindNode(document, "graphml/graph");
    if (!graph)
        throw ChartError("there is no graphml/graph");
    // The node is a handle into the document, so the caller must keep the document alive while
    // using it.
    return graph;
}

std::vector<pugi::xml_node> GraphmlParser::FindNodes(pugi::xml_node root, std::string_view path)
{
    std::vector<pugi::xml_node> found{root};
    // Each segment replaces the found elements by their matching children: "graphml/graph" goes
    // from the document to graphml, then to graph. The exchange empties the list before the next
    // level is collected, and an unmatched segment leaves it empty.
    for (const CellText segment : CellText(path).Split('/'))
        for (const pugi::xml_node parent : std::exchange(found, {}))
            for (const pugi::xml_node child : parent)
                if (child.name() == segment.Text())
                    found.push_back(child);
    return found;
}

pugi::xml_node GraphmlParser::FindNode(pugi::xml_node root, std::string_view path)
{
    const std::vector<pugi::xml_node> found = FindNodes(root, path);
    return found.empty() ? pugi::xml_node() : found.front();
}

pugi::xml_node GraphmlParser::FindFistNodeInChild(pugi::xml_node root, std::string_view name)
{
    // All children of an element are compared before any is entered. The stack then enters the
    // last one pushed, so with several matches deeper down, the one in the last child's subtree
    // wins.
    for (std::vector<pugi::xml_node> stack{root}; !stack.empty();)
    {
        const pugi::xml_node parent = stack.back();
        stack.pop_back();
        for (const pugi::xml_node child : parent)
        {
            if (child.name() == name)
                return child;
            stack.push_back(child);
        }
    }
    return {};
}

std::vector<GNode> GraphmlParser::GetNodes(const std::string& fileName, pugi::xml_node root)
{
    std::vector<GNode> nodes;
    for (const pugi::xml_node element : root.children("node"))
    {
        const std::string id = RequiredAttribute(element, "id");
        const pugi::xml_node shape = FindFistNodeInChild(element, "y:Shape");
        // A node without a shape is left out, not refused.
        if (!shape)
            continue;
        // The text before the first "::" is the group: "n3::n12" belongs to "n3", and a plain
        // "n12" to none.
        const size_t separator = id.find("::");
        nodes.push_back({.File = fileName,
                         .Group = separator == id.npos ? "" : id.substr(0, separator),
                         .Type = GNode::ParseNodeType(RequiredAttribute(shape, "type")),
                         .Id = id,
                         .Text = TextContent(FindFistNodeInChild(element, "y:NodeLabel"))});
    }
    return nodes;
}

std::vector<GEdge> GraphmlParser::GetEdges(pugi::xml_node root)
{
    std::vector<GEdge> edges;
    for (const pugi::xml_node element : root.children("edge"))
    {
        GEdge& edge = edges.emplace_back();
        edge.Id = RequiredAttribute(element, "id");
        edge.Source = RequiredAttribute(element, "source");
        edge.Target = RequiredAttribute(element, "target");
        edge.Text = TextContent(FindFistNodeInChild(element, "y:EdgeLabel"));

        const pugi::xml_node arrows = FindFistNodeInChild(element, "y:Arrows");
        // Unlike the label, the arrows are required, because the edge's type is read from them.
        if (!arrows)
            throw ChartError(fmt::format("the edge {0} has no y:Arrows", edge.Id));
        edge.Type = GEdge::ParseEdgeType(RequiredAttribute(arrows, "target"));
    }
    return edges;
}

GraphmlParser::NodeText GraphmlParser::ParseNodeText(std::string_view text)
{
    NodeText result;
    for (const CellText untrimmed : CellText(text).Split('\n'))
    {
        const std::string_view line = TrimSpace(untrimmed.Text());
        // The first colon parts the group from the call, so later colons stay in the arguments:
        // "A:B(c:d)" gives "A" and "B(c:d)". Lines with no colon, or with nothing before it, are
        // skipped as plain text.
        const size_t colon = line.find(':');
        if (line.starts_with(CommentKey) || colon == 0 || colon == line.npos)
            continue;
        // This must be tested before the general case, since "LogId:5" also has a colon and would
        // otherwise be looked up as a function of the group "LogId".
        if (line.starts_with(LogKey))
            result.logId = RequiredInt(line.substr(LogKey.size()));
        else
            result.function = ParseFunction(TrimSpace(line.substr(0, colon)), line.substr(colon + 1));
    }
    return result;
}

std::optional<InvokeEntity> GraphmlParser::ParseFunction(std::string_view group, std::string_view text)
{
    std::string_view arguments;
    const size_t open = text.find('(');
    if (open != text.npos)
    {
        // The first closing parenthesis ends the arguments, so they cannot contain one themselves.
        // In "Name(1,2)" the parentheses are at 4 and 8, which leaves the 3 characters "1,2".
        const size_t close = text.find(')');
        if (close == text.npos || close < open)
            throw ChartError(fmt::format("the parentheses of \"{0}\" do not match", text));
        arguments = TrimSpace(text.substr(open + 1, close - open - 1));
    }

    // Without a parenthesis `open` is npos, and the substr takes the whole text as the name.
    const CommonInterface* const method = InterfaceTrans::GetFunction(group, TrimSpace(text.substr(0, open)));
    if (!method)
        return std::nullopt;
    return InvokeEntity(*method, ChartArguments::Split(arguments));
}

int GraphmlParser::TutorialId(std::string_view id)
{
    // An id that is already a number other than 0 is kept as it is.
    if (const int whole = ChartArguments::ParseInt(id).value_or(0); whole != 0)
        return whole;
    int value = 0;
    // Each level takes four decimal digits: "n3::n12" gives 3, then 3 * 10000 + 12 = 30012. The
    // empty piece between the two colons has to be dropped, or it would count as a level. Numbers
    // stay distinct only while each level is below 10000.
    for (const CellText level : CellText(id).SplitNonEmpty(':'))
        value = value * 10000 + RequiredInt(RemoveChars(level.Text()));
    return value;
}

std::string GraphmlParser::RemoveChars(std::string_view text)
{
    std::string digits(text);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return digits;
}

} // namespace brigade
