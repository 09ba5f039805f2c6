#include "platform/FrameLoop.h"

#include "core/Clock.h"
#include "platform/animation/Tweens.h"
#include "platform/scene/MainThread.h"
#include "platform/scene/Routine.h"
#include "platform/scene/SceneManager.h"
#include "platform/input/Gestures.h"
#include "platform/input/Input.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"

#include <algorithm>

namespace brigade
{

void FrameLoop::Run()
{
    Clock::NextFrame();
    RunPhases();
}

void FrameLoop::Run(double seconds)
{
    Clock::NextFrame(seconds);
    RunPhases();
}

void FrameLoop::RunPhases()
{
    MainThread::RunPosted();
    Input::BeginFrame();
    Gestures::Update();
    EventSystem::Update();

    // After a long standstill the fixed steps are not made up for: they would only take longer still.
    static double sOwedTime = 0;
    constexpr double MostOwedTime = 16 * FixedDeltaTime;
    for (sOwedTime = std::min(sOwedTime + Clock::DeltaTime(), MostOwedTime); sOwedTime >= FixedDeltaTime;
         sOwedTime -= FixedDeltaTime)
    {
        SceneManager::FixedUpdate();
        Routines::Resume(FramePhase::FixedStep);
    }

    SceneManager::Update();
    Tweens::Update();
    Routines::Resume(FramePhase::Update);
    SceneManager::LateUpdate();
    Routines::Resume(FramePhase::EndOfFrame);
    Canvas::UpdateAll();
    SceneManager::EndFrame();
}

} // namespace brigade
