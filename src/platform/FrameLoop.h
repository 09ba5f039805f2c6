#pragma once

namespace brigade
{

/// The headless main loop: each frame runs the clock, posted actions, components, tweens and routines.
class FrameLoop
{
public:
    /// Seconds of game time between two fixed steps.
    static constexpr double FixedDeltaTime = 0.02;

    /// Runs the next frame of a running client.
    static void Run();

    /// Runs the next frame as if so many real seconds had gone by, on a clock that is driven by hand.
    static void Run(double seconds);

private:
    static void RunPhases();
};

} // namespace brigade
