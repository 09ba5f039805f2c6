/*
 * Builds one level of a chart from its XML and finds its steps by node id. All nodes become steps
 * before the first edge is added, because an edge is stored in its source step and dropped when
 * either end is unknown. The map owns the steps, and callers only borrow the pointers.
 */
#include "tutorial/chart/GraphBase.h"

#include "core/Debugger.h"
#include "tutorial/chart/ChartError.h"
#include "tutorial/chart/GraphmlParser.h"

namespace brigade
{

GraphBase::GraphBase(std::string name, const std::string& fileName, pugi::xml_node content) : mName(std::move(name))
{
    for (const GNode& node : GraphmlParser::GetNodes(fileName, content))
        AddNodeInfo(node);
    for (const GEdge& edge : GraphmlParser::GetEdges(content))
        AddEdgeInfo(edge);
}

void GraphBase::AddNodeInfo(const GNode& node)
{
    // The label must match exactly, so "Start" with a blank after it is no start. The first start
    // wins; a later one is logged but still becomes a step.
    if (node.Type == NodeType::Ellipse && node.Text == "Start")
    {
        if (mStartId.empty())
            mStartId = node.Id;
        else
        {
            Debugger::Log("id: {0}, {1}.", mStartId, node.Id);
            Debugger::LogError("gragh has more than one start node!");
        }
    }

    std::unique_ptr<GraphStepBase> step = GraphStepBase::CreateFromGNode(node);
    if (!step)
        Debugger::LogError(node);
    else if (!mSteps.emplace(node.Id, std::move(step)).second)
        throw ChartError("two nodes have the id " + node.Id);
}

void GraphBase::AddEdgeInfo(const GEdge& edge)
{
    // A miss is normal and not logged, since GFile offers every top-level edge to each group.
    if (const auto source = mSteps.find(edge.Source); source != mSteps.end() && mSteps.contains(edge.Target))
        source->second->AddNext(edge);
}

const GraphStepBase* GraphBase::GetStep(const std::string& id) const
{
    if (const auto found = mSteps.find(id); !id.empty() && found != mSteps.end())
        return found->second.get();
    Debugger::Log("Not Find Node in: {0}, id: {1}", mName, id);
    return nullptr;
}

const GraphStepBase* GraphBase::GetStart() const
{
    if (!mStartId.empty())
        return GetStep(mStartId);
    Debugger::Log("Not Find Start Node in: {0}", mName);
    return nullptr;
}

} // namespace brigade
