/*
 * Moves the clock on and then runs the phases of one frame in a fixed order. Both Run methods
 * differ in how the clock advances and share RunPhases. Posted actions and input come first, then
 * the fixed steps, then updates, tweens and routines, and the canvases last before the frame ends,
 * so that they see what the frame has changed.
 */
#include "platform/FrameLoop.h"

#include "core/Clock.h"
#include "platform/animation/Tweens.h"
#include "platform/input/Input.h"
#include "platform/scene/MainThread.h"
#include "platform/scene/Routine.h"
#include "platform/scene/SceneManager.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Gestures.h"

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

    // Runs as often as the clock grants a step, so a frame may have none or several.
    while (Clock::ConsumeFixedStep(FixedDeltaTime))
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
