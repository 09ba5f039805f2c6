/*
 * Starts, steps and ends the chart of a tutorial battle. StartTutorial brings up a runtime and
 * then the event marks, the gate and the station checks around it; Update feeds it the frame time,
 * and Clear takes everything down and restores the flags. SaveStep is handed to the runtime as a
 * callback and reports steps.
 */
#include "tutorial/TutorialManager.h"

#include "core/Debugger.h"
#include "framework/io/PlayerprefsManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"
#include "tutorial/GameStateHelper.h"
#include "tutorial/GateController.h"
#include "tutorial/TutorialCondition.h"
#include "tutorial/TutorialEventCounter.h"
#include "tutorial/actions/TutorialAction.h"
#include "tutorial/chart/GraphContent.h"
#include "tutorial/chart/GraphRuntime.h"

namespace brigade
{

StationCheckManager TutorialManager::StationCheckMgr;

// Defined here, where GateController is a complete type; the header only declares it, and the
// unique_ptr needs the whole type to delete it.
TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

void TutorialManager::StartTutorial()
{
    if (GraphContent::Content().empty())
        return Debugger::LogError("Empty graphml file: {0}", GraphContent::Name());

    auto runtime = std::make_shared<GraphRuntime>(&SaveStep);
    // The new runtime is tried before the old chart ends, so a chart that fails to start leaves
    // the present state untouched.
    if (!runtime->Start(GraphContent::Name(), GraphContent::Content()))
        return;

    EndChart();
    mRuntime = std::move(runtime);
    TutorialEventCounter::Init();
    mGate = std::make_unique<GateController>();
    StationCheckMgr.Init();
}

void TutorialManager::Update()
{
    Update(FP::FromFloat(Clock::DeltaTime()));
}

void TutorialManager::Update(FP dt)
{
    // The local copy keeps the runtime alive when an action calls Clear in the middle of an update
    // and empties the member. A frame of 0.05 seconds becomes ten updates of 0.005, so the total
    // time stays the same.
    if (const std::shared_ptr<GraphRuntime> runtime = mRuntime)
        for (int update = 0; update < UpdatesPerFrame; ++update)
            runtime->Update(dt / UpdatesPerFrame);
}

bool TutorialManager::IsRunning() const
{
    return mRuntime && mRuntime->IsRunning();
}

void TutorialManager::Clear()
{
    TutorialAction::Clear();
    TutorialCondition::Clear();
    TutorialEventCounter::Clear();
    GameStateHelper::Clear();
    EndChart();
    ShowPlayerArrow = true;
    SkipDialog = false;
    StationCheckMgr.Clear();
}

void TutorialManager::EndChart()
{
    // The members are emptied before the objects are taken down, so a nested call finds null and
    // does not clear them twice.
    if (const auto gate = std::exchange(mGate, nullptr))
        gate->Clear();
    if (const auto runtime = std::exchange(mRuntime, nullptr))
        runtime->Destroy();
}

void TutorialManager::SaveStep(int id)
{
    if (id < 1)
        return;
    DataStatManager& analytics = *DataStatManager::Instance();
    APMManager& monitoring = *APMManager::Instance();
    const std::string event = "START_GUIDE_EVENT";

    analytics.LogAppEventWithStart("Start_Guide_" + std::to_string(id));

    monitoring.RUMStartParam();
    monitoring.RUMAddParam("guide_id", id);
    // The flag is stored in the player preferences under the event's name, so the first_time
    // parameter goes out only while it is unset.
    if (!PlayerprefsManager::GetBool(event, false))
    {
        PlayerprefsManager::SetBool(event, true);
        monitoring.RUMAddParam("first_time", true);
    }
    monitoring.RUM(event);

    analytics.StartQdaParam();
    analytics.AddQdaParam("guide_id", id);
    analytics.LogAppQdaEvent("start_guide", false);
}

} // namespace brigade
