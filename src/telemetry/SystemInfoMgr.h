#pragma once

#include "framework/scene/ComponentSingleton.h"

namespace brigade
{

/// A coarse record of frame rate and round trip, in the lobby as in battle, which the scripts have reported.
class SystemInfoMgr : public PersistentComponentSingleton<SystemInfoMgr>
{
public:
    static constexpr int LowFrameRate = 15;  ///< a second of at most so many frames is slow
    static constexpr int HighFrameRate = 25; ///< and one of at least so many fluent
    static constexpr int PingUpdateRate = 1; ///< seconds between two samples

    /// The values of `flag`.
    static constexpr int BattleReport = 1;
    static constexpr int LobbyReport = 2;

    /// Counts one frame. During a battle the lockstep clock calls it once more.
    void Update() override;

    /// Starts a new record; the second that has begun goes on.
    void Reset() { mRecord = {}; }

    /// Sends the record to the game server and to analytics, and resets it. Nothing happens when the client is not
    /// where the flag says, or before the first second is over.
    void SendPerformanceData(const std::string& origin_ip, const std::string& target_ip, int flag);

    void Clear() override {}

private:
    struct Record
    {
        int seconds = 0;
        int slowSeconds = 0;
        int fluentSeconds = 0;
        float sincePing = 0;
        int pingCount = 0;
        int averagePing = 0;
        int highestPing = 0;
        int lowestPing = 100;
    };

    void CountFrame();
    void SamplePing();

    float mTimeCount = 0; ///< of the second that has begun
    int mFrameCount = 0;
    Record mRecord;
};

} // namespace brigade
