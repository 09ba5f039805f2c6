#pragma once

#include "platform/scene/Component.h"
#include "tutorial/chart/GraphRuntime.h"

namespace brigade
{

/// For developers: runs the package's "Scripts/GraphInterpreter/Demo/Demo.graphml" without a battle.
class GraphDemo : public Component
{
public:
    /// Logs the nodes and edges of a chart and of its first group. Throws a ChartError when the text is no chart.
    static void Test(std::string_view text);

protected:
    void Awake() override;
    void Update() override { mRuntime.Update(FP::Ratio(33, 1000)); }

private:
    GraphRuntime mRuntime{[](int /*logId*/) {}};
};

} // namespace brigade
