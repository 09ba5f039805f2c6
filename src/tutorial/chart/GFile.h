#pragma once

#include "tutorial/chart/GraphBase.h"

namespace brigade
{

/// One chart: its top level, and the groups directly inside the top level's nodes.
class GFile
{
public:
    /// Reads the chart's "graph" element; throws a ChartError when that fails.
    GFile(const std::string& name, pugi::xml_node root);

    /// An id with a colon is looked up in the group that it begins with. Null, with a line in the log, for none.
    const GraphStepBase* GetStep(const std::string& id) const;
    const GraphStepBase* GetStart() const { return mTop.GetStart(); }

private:
    GraphBase mTop;
    std::map<std::string, GraphBase> mGroups;
};

} // namespace brigade
