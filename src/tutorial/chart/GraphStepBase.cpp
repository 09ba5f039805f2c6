/*
 * Turns parsed nodes into steps and runs them. The node's shape picks the class, its label gives
 * the log id and the function, and AddNext fills in the successors. Update is const and keeps no
 * run state in the step: it answers the successors once the step is finished, and nullopt while it
 * goes on.
 */
#include "tutorial/chart/GraphStepBase.h"

#include "core/Debugger.h"
#include "tutorial/chart/GraphmlParser.h"

#include <fmt/format.h>

namespace brigade
{

std::unique_ptr<GraphStepBase> GraphStepBase::CreateFromGNode(const GNode& node)
{
    switch (node.Type)
    {
    case NodeType::Rectangle:
    case NodeType::Ellipse:
        return std::make_unique<GraphStepBase>(node);
    case NodeType::Hexagon:
        return std::make_unique<GraphStepWait>(node);
    case NodeType::Diamond:
        return std::make_unique<GraphStepBranch>(node);
    case NodeType::UnKnow:
        break;
    }
    Debugger::LogError("Unknown NodeType: {0}", node.ToString());
    return nullptr;
}

GraphStepBase::GraphStepBase(const GNode& node) : Id(node.Id), File(node.File), Group(node.Group)
{
    GraphmlParser::NodeText label = GraphmlParser::ParseNodeText(node.Text);
    LogId = label.logId;
    Function = std::move(label.function);
}

std::optional<GraphStepBase::Successors> GraphStepBase::Update(FP /*dt*/) const
{
    if (Function)
        Function->Call(Id);
    // The answer is a view of Next, not a copy, so the step must outlive whoever holds it.
    return Next;
}

std::string GraphStepBase::NextToString() const
{
    return fmt::to_string(fmt::join(Next, ","));
}

std::string GraphStepBase::ToString() const
{
    const std::vector<std::string> none;
    return fmt::format("{0}\t{1}\t{2}\t{3}\t{4}\t{5}", Id, LogId, NextToString(), "", Function ? "CommonInterface" : "",
                       fmt::join(Function ? Function->OriParams.Texts() : none, ","));
}

std::optional<GraphStepBase::Successors> GraphStepWait::Update(FP dt) const
{
    // Without a function, with an action instead of a condition, or after a failure, Ask is false
    // and the step goes on waiting.
    if (!Ask(dt))
        return std::nullopt;
    return Next;
}

} // namespace brigade
