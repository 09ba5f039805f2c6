// What the views add to a frame of four robots in the first kitchen: handlers, view updates, prediction and camera,
// without animators, particles and drawing. The same battle without views runs beside it, and is subtracted.

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "platform/FrameLoop.h"
#include "support/AllocationCount.h"
#include "support/battle/ShownBattle.h"
#include "view/camera/CameraControl.h"
#include "view/flow/MonoMoveableManager.h"

#include <PB_MapStationData.pb.h>
#include <benchmark/benchmark.h>
#include <chrono>

using namespace brigade;

namespace
{

struct Frame
{
    double seconds;
    size_t allocations;
};

std::vector<Frame> Play(LocalBattle& battle, bool hasViews)
{
    std::vector<Frame> frames;
    while (!battle.IsOver())
    {
        const AllocationCount count;
        const auto start = std::chrono::steady_clock::now();
        // Prediction opens before the battle runs and closes after it, with or without views, so
        // its own cost cancels out in the subtraction.
        EventManager.DispatchEvent(EventToView::EVT_BATTLE_PREDICTION_BEGIN);
        battle.Run();
        LockStepActionManager::Instance()->AxesPredictionEnd();
        if (hasViews)
        {
            MonoMoveableManager::Instance()->Update();
            CameraControl::Instance()->LateUpdate();
        }
        // Both readings are taken before push_back grows the list, so the list's own memory isn't
        // counted.
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        frames.push_back({time.count(), count.SoFar()});
        // Runs after the readings, so its work is in neither this frame's time nor its count.
        if (hasViews)
            FrameLoop::Run(1.0 / 30);
    }
    return frames;
}

/// The argument is the lockstep mode: only a server's battle is predicted.
void Views(benchmark::State& state)
{
    Debugger::isDebugLog = false;
    SampleGame game;
    RoomSetup setup = ShownBattle::ByRobots(Stages::ScoreRace);
    setup.mode = static_cast<LockStepMode>(state.range(0));
    const auto play = [&](bool hasViews)
    {
        // Each call starts a new battle from the same setup and ends it on return, so that two
        // runs can be compared frame by frame.
        if (!hasViews)
        {
            LocalBattle battle(game.Tables().MapOf(setup.stage), setup);
            return Play(battle, false);
        }
        ShownBattle battle(game, setup);
        return Play(battle, true);
    };

    play(true); // fills the pools
    for (auto _ : state)
    {
        const std::vector<Frame> plain = play(false);
        const std::vector<Frame> shown = play(true);
        double seconds = 0;
        double allocating = 0;
        for (size_t i = 0; i < plain.size(); ++i)
        {
            // A single difference may be negative; only the sum is used. at() throws if the shown
            // battle had fewer frames, which also covers the plain index below.
            seconds += shown.at(i).seconds - plain[i].seconds;
            // Counts frames, not allocations: 5 against 3 adds 1.
            allocating += shown[i].allocations > plain[i].allocations;
        }
        // 0.6 s more over 1,200 frames gives 0.5 ms.
        state.counters["ms a frame"] = 1000 * seconds / plain.size();
        state.counters["frames"] = plain.size();
        state.counters["frames that allocate"] = allocating;
    }
}

// An iteration plays two whole battles and overwrites the counters, so there is just one. The
// library's own time covers both battles; the counters hold the difference.
BENCHMARK(Views)
    ->Arg(static_cast<int>(LockStepMode::Local))
    ->Arg(static_cast<int>(LockStepMode::Server))
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

} // namespace
