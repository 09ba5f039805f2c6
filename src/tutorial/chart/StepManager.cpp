#include "tutorial/chart/StepManager.h"

namespace brigade
{

void StepManager::Run(const GraphStepBase& step)
{
    // One that has finished in this update starts anew, whether or not it has left its slot yet.
    if (!mRunning.Find([&](const RuntimeStep& running) { return running.Template == &step && !running.next; }))
        mRunning.Add({&step});
}

void StepManager::Update(FP dt)
{
    mAfterRun.clear();
    for (size_t slot = 0; slot < mRunning.SlotCount() && !mIsDestroyed; ++slot)
    {
        RuntimeStep* const step = mRunning.At(slot);
        if (step && (step->next = step->Template->Update(dt)))
            mAfterRun.push_back(slot);
    }
    if (mIsDestroyed)
        return;
    StartNext();
    RemoveSteps();
}

void StepManager::StartNext()
{
    for (const size_t slot : mAfterRun)
    {
        // It leaves first, so that its first successor takes its place, and so that it can follow itself.
        const RuntimeStep finished = mRunning.Take(slot);
        for (const std::string& id : *finished.next)
            if (const GraphStepBase* const successor = mLoader.GetNext(finished.Template->File, id))
                Run(*successor);
        mLogIds.push_back(finished.Template->LogId);
    }
}

void StepManager::RemoveSteps()
{
    for (const int logId : mLogIds)
        mReport(logId);
    mLogIds.clear();
}

} // namespace brigade
