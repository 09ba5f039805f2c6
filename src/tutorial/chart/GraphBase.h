#pragma once

#include "tutorial/chart/GraphStepBase.h"

#include <map>
#include <memory>
#include <string>

namespace pugi
{
class xml_node;
}

namespace brigade
{

/// The steps of one level of a chart: its top, or a group.
class GraphBase
{
public:
    /// Reads a "graph" element; throws a ChartError when that fails.
    GraphBase(std::string name, const std::string& fileName, pugi::xml_node content);

    /// Takes an edge whose both ends are steps of this level, and ignores any other.
    void AddEdgeInfo(const GEdge& edge);

    /// Each is null, with a line in the log, when there is no such step.
    const GraphStepBase* GetStep(const std::string& id) const;
    const GraphStepBase* GetStart() const;

private:
    void AddNodeInfo(const GNode& node);

    std::string mName; ///< of the chart, or the group's key
    std::string mStartId;
    std::map<std::string, std::unique_ptr<GraphStepBase>> mSteps;
};

} // namespace brigade
