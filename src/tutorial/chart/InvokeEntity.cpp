/*
 * Runs a step's function and stops its standard exceptions here, so that one failing function does
 * not break off the update of the other steps. Call and Try share one flag through Report.
 */
#include "tutorial/chart/InvokeEntity.h"

#include "core/Debugger.h"

#include <utility>

namespace brigade
{

void InvokeEntity::Call(const std::string& stepId) const
{
    try
    {
        if (Method->action)
            Method->action(stepId, OriParams);
    }
    catch (const std::exception& error)
    {
        Report(stepId, error);
    }
}

bool InvokeEntity::Try(const std::string& stepId, FP dt) const
{
    try
    {
        return Method->condition && Method->condition(stepId, dt, OriParams);
    }
    catch (const std::exception& error)
    {
        Report(stepId, error);
        return false;
    }
}

void InvokeEntity::Report(const std::string& stepId, const std::exception& error) const
{
    // The flag is never cleared, so a later failure stays silent even when its error differs.
    if (!std::exchange(mHasReported, true))
        Debugger::LogError("Chart step {0}, {1}:{2}: {3}", stepId, Method->Group, Method->Name, error.what());
}

} // namespace brigade
