#include "tutorial/chart/GFile.h"

#include "tutorial/chart/ChartError.h"
#include "tutorial/chart/GraphmlParser.h"

namespace brigade
{

GFile::GFile(const std::string& name, pugi::xml_node root) : mTop(name, name, root)
{
    const std::vector<GEdge> topEdges = GraphmlParser::GetEdges(root);
    for (const pugi::xml_node element : GraphmlParser::GetGroups(root))
    {
        // The group of the node "n0" has the id "n0:".
        std::string key = element.attribute("id").value();
        if (key.empty())
            continue;
        key.pop_back();

        const auto [group, isNew] = mGroups.try_emplace(key, key, name, element);
        if (!isNew)
            throw ChartError("two groups have the key " + key);

        // The editor writes a group's own edges at the top level, too.
        for (const GEdge& edge : topEdges)
            group->second.AddEdgeInfo(edge);
    }
}

const GraphStepBase* GFile::GetStep(const std::string& id) const
{
    const size_t colon = id.find(':');
    const auto group = colon == id.npos ? mGroups.end() : mGroups.find(id.substr(0, colon));
    return (group == mGroups.end() ? mTop : group->second).GetStep(id);
}

} // namespace brigade
