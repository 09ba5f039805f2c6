#pragma once

#include "tutorial/chart/StepManager.h"

namespace brigade
{

/// The interpreter of one chart.
class GraphRuntime
{
public:
    explicit GraphRuntime(StepManager::Report report) : mSteps(mLoader, std::move(report)) {}
    GraphRuntime(const GraphRuntime&) = delete;
    GraphRuntime& operator=(const GraphRuntime&) = delete;

    /// Loads a chart and makes its start node the running step. False, with an error line, for a bad chart.
    bool Start(const std::string& name, std::string_view text);

    /// `dt` is in seconds.
    void Update(FP dt) { mSteps.Update(dt); }

    /// Ends the run. A running action may call this, as long as the object outlives the update.
    void Destroy() { mSteps.Destroy(); }

    /// Whether any step is left.
    bool IsRunning() const { return mSteps.IsRunning(); }

private:
    GraphLoader mLoader;
    StepManager mSteps;
};

} // namespace brigade
