#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>

namespace brigade
{

/// The frame clock of the client, not of the battle. It advances once a frame; only RealTime also moves within one.
class Clock
{
public:
    /// Keeps the time finite.
    static constexpr float MaxTimeScale = 1e6f;

    /// The number of the current frame; any thread may ask.
    static int FrameCount() { return sFrameCount; }

    /// Seconds since the start, measured at this very moment.
    static double RealTime() { return sByHand ? sUnscaledTime : Measure(); }

    /// Scaled seconds since the start, as of this frame.
    static double Time() { return sTime; }

    /// Scaled seconds between the last frame and this one.
    static float DeltaTime() { return sDeltaTime; }

    /// Real seconds since the start as of this frame.
    static double UnscaledTime() { return sUnscaledTime; }

    /// Real seconds between the last frame and this one.
    static float UnscaledDeltaTime() { return sUnscaledDeltaTime; }

    /// How fast scaled time runs: 1 is real speed, 0 stands still.
    static float TimeScale() { return sTimeScale; }

    /// Takes effect with the next frame; clamped to [0, MaxTimeScale].
    static void SetTimeScale(float scale) { sTimeScale = scale > 0 ? std::min(scale, MaxTimeScale) : 0; }

    /// Begins the next frame of a running client.
    static void NextFrame() { Advance(RealTime() - sUnscaledTime); }

    /// Begins the next frame as if so many real seconds had gone by. Only for a clock that is driven by hand.
    static void NextFrame(double seconds) { Advance(seconds); }

    /// Takes one fixed step out of the accumulated scaled time; false when less than a step is left.
    static bool ConsumeFixedStep(double step)
    {
        // After a long stall the backlog is dropped: catching up would only stall the next frame too.
        constexpr int MaxBacklog = 16;
        sAccumulator = std::min(sAccumulator, MaxBacklog * step);
        if (sAccumulator < step)
            return false;
        sAccumulator -= step;
        return true;
    }

    /// Starts again at frame 0, driven by hand: from now on time moves only with NextFrame(seconds).
    static void DriveByHand()
    {
        sByHand = true;
        sFrameCount = 0;
        sTime = sUnscaledTime = sAccumulator = 0;
        sDeltaTime = sUnscaledDeltaTime = 0;
        sTimeScale = 1;
    }

private:
    static double Measure() { return std::chrono::duration<double>(std::chrono::steady_clock::now() - sStart).count(); }

    static void Advance(double seconds)
    {
        ++sFrameCount;
        sUnscaledDeltaTime = static_cast<float>(seconds);
        sUnscaledTime += seconds;
        sDeltaTime = static_cast<float>(seconds * sTimeScale);
        sTime += seconds * sTimeScale;
        sAccumulator += sDeltaTime;
    }

    static inline const std::chrono::steady_clock::time_point sStart = std::chrono::steady_clock::now();
    static inline std::atomic<int> sFrameCount = 0;
    static inline bool sByHand = false;
    static inline double sTime = 0;
    static inline double sUnscaledTime = 0;
    static inline double sAccumulator = 0;
    static inline float sDeltaTime = 0;
    static inline float sUnscaledDeltaTime = 0;
    static inline float sTimeScale = 1;
};

} // namespace brigade
