#pragma once

#include "core/Singleton.h"

namespace brigade
{

/// The lockstep clock: turns real time into steps. It decides when steps run, never what they compute.
class LockStepManager : public Singleton<LockStepManager>
{
public:
    /// The most steps that run in one frame while catching up.
    static constexpr int QuickStepCount = 100;

    /// What one step between the server and the local input adds to the drift each frame, in milliseconds.
    static constexpr double AccumulateAppend = 0.8F;

    /// Starts the clock.
    void Initialize();

    /// Runs the steps that are due; called once a frame, after the network poll.
    void Update();

    /// The scaled milliseconds since the last measurement; this is the next one.
    double GetStopWatchTimeDelta();

    /// Drops the time since the last measurement.
    void ResetCacheElapsedMs();

    /// Scales real time until the battle is cleared.
    void SetTimeScale(float scale) { mState.timeScale = scale; }

    /// Stops the clock.
    void Clear() override;

private:
    /// Times are in milliseconds.
    struct State
    {
        bool running = false;
        float timeScale = 1;
        double frameLength = 0;
        double accumulateTime = 0;       ///< not yet turned into steps
        double accumulateOffsetTime = 0; ///< the drift between the server and the local input
        double cacheElapsedMs = 0;       ///< the last measurement
        double silentTime = 0;           ///< since lastServerStep came
        int lastServerStep = 0;
    };

    void WaitForServer();
    void CatchUp();
    void Predict(double deltaTime);
    bool IsServerSilent(double deltaTime);
    void CorrectDrift();
    void StepWithoutPrediction(double deltaTime);

    State mState;
};

} // namespace brigade
