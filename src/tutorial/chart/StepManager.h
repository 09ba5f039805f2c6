#pragma once

#include "tutorial/chart/GraphLoader.h"
#include "tutorial/chart/SlotTable.h"

#include <functional>

namespace brigade
{

/// The running steps of a chart. Several paths run side by side; an update advances each by one step at most.
class StepManager
{
public:
    /// Hears the log id of every step that has finished.
    using Report = std::function<void(int logId)>;

    StepManager(const GraphLoader& loader, Report report) : mLoader(loader), mReport(std::move(report)) {}

    /// Starts a step, unless it is running; its first update is the next one.
    void Run(const GraphStepBase& step);

    /// Updates the running steps, then replaces the finished ones by their successors and reports them.
    void Update(FP dt);

    /// Nothing runs from now on. A running step may call this.
    void Destroy() { mIsDestroyed = true; }

    /// Whether any step is left.
    bool IsRunning() const { return !mIsDestroyed && !mRunning.IsEmpty(); }

private:
    /// One run of a step.
    struct RuntimeStep
    {
        const GraphStepBase* Template;
        std::optional<GraphStepBase::Successors> next = {}; ///< set once it has finished
    };

    void StartNext();
    void RemoveSteps();

    const GraphLoader& mLoader;
    Report mReport;
    SlotTable<RuntimeStep> mRunning;
    std::vector<size_t> mAfterRun; ///< the slots of the steps that finished in this update
    std::vector<int> mLogIds;      ///< and what to report of them
    bool mIsDestroyed = false;
};

} // namespace brigade
