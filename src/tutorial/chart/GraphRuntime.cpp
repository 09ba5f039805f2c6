/*
 * Loads a chart and hands its start step to the step manager; the step is only queued here and
 * first runs in the next update.
 */
#include "tutorial/chart/GraphRuntime.h"

#include "core/Debugger.h"

namespace brigade
{

bool GraphRuntime::Start(const std::string& name, std::string_view text)
{
    if (!mLoader.LoadFile(name, text))
        return false;
    const GraphStepBase* const start = mLoader.GetStart(name);
    if (!start)
    {
        Debugger::LogError("The chart {0} is refused: it has no start", name);
        return false;
    }
    mSteps.Run(*start);
    return true;
}

} // namespace brigade
