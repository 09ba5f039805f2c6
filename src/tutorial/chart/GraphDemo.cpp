/*
 * Runs a packaged sample chart through the runtime, and can dump the XML of a chart text to the
 * log. The runtime is started only if the file could be read.
 */
#include "tutorial/chart/GraphDemo.h"

#include "core/Debugger.h"
#include "platform/io/Files.h"
#include "tutorial/chart/GraphmlParser.h"

#include <sstream>

namespace brigade
{

void GraphDemo::Awake()
{
    const std::string path = Files::PackagedFolder() + "/Scripts/GraphInterpreter/Demo/Demo.graphml";
    Debugger::Log(path);
    if (const std::optional<std::string> text = Files::Read(path))
        mRuntime.Start("Demo", *text);
}

void GraphDemo::Test(std::string_view text)
{
    const auto dump = [](std::string_view heading, const std::vector<pugi::xml_node>& elements)
    {
        Debugger::Log(heading);
        for (const pugi::xml_node element : elements)
        {
            std::ostringstream inner;
            // Prints the children without the element's own tag; the raw format adds no
            // indentation or line breaks.
            for (const pugi::xml_node child : element)
                child.print(inner, "", pugi::format_raw);
            Debugger::Log(inner.str());
        }
        Debugger::Log("End..");
    };

    // The document owns the XML, and the nodes below are mere handles into it, so it must outlive
    // all the dumps.
    pugi::xml_document document;
    const pugi::xml_node graph = GraphmlParser::LoadGraph(document, text);
    const pugi::xml_node group = GraphmlParser::FindNode(graph, "node/graph");
    dump("Start..1", {graph});
    dump("Start..2", GraphmlParser::FindNodes(graph, "node"));
    dump("Start..3", GraphmlParser::FindNodes(graph, "edge"));
    dump("Start..4", {group});
    dump("Start..5", GraphmlParser::FindNodes(group, "node"));
    dump("Start..6", GraphmlParser::FindNodes(group, "edge"));
}

} // namespace brigade
