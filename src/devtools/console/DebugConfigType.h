#pragma once

namespace brigade
{

/// The debug switches, which the device keeps. Scripts know them by these numbers.
struct DebugConfigType
{
    enum
    {
        Debug,
        DebugNet,
        DebugCMD,
        SkipGuide,
        QuickFlop,
        SkipAds,
        LocalNetwork,
        AudioLog,
        Max
    };

    /// The stored value.
    static bool GetState(int type, bool fallback);
    static void SetState(int type, bool value);

    /// Applies a switch, and tells the scripts.
    static void UpdateState(int type, bool value);
};

} // namespace brigade
