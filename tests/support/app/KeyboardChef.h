#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/input/Key.h"

#include <set>
#include <string>

namespace brigade
{

class Player;
class RunningApp;
class Station;

/// Plays the local chef of a running application by the keys alone. Stations go by their keys in the plan: "t1", "K2".
/// It only reads the battle, so it may also play one on a server.
class KeyboardChef
{
public:
    explicit KeyboardChef(RunningApp& app) : mApp(app) {}
    virtual ~KeyboardChef() = default;

    /// The local player's chef; throws std::runtime_error when there is none.
    static Player& Chef();

    /// Walks until the chef stands still before a station and faces it; false when that takes longer than the time.
    bool WalkTo(const std::string& key, double seconds = 15);

    /// Walks to a station and presses the interaction key until what the chef holds has changed; false when it has not
    /// within the time. At a board with raw food, that chops it and picks it up.
    bool Use(const std::string& key, double seconds = 15);

    /// Fetches food from a box and chops it on a board; the chef ends with it in his hands.
    bool FetchAndChop(const std::string& box, const std::string& board);

    /// For callers that run the frames themselves: sets the keys for the next frame of the way to a station. True once
    /// the chef has arrived, and all keys are up.
    bool Steer(const Station& station);

    /// Lets go of all keys, from the next frame on.
    void Stop() { HoldTowards({}); }

protected:
    /// Walks that way from the next frame on; a direction of zero lets go.
    virtual void HoldTowards(FPVector direction);
    virtual void PressUse();

    RunningApp& mApp;

private:
    std::set<Key> mHeld;
    FPVector mLastPosition;
    int mStillFrames = 0;
};

/// The same by two fingers: one on the stick, which it never leaves, and one for the button.
class TouchChef : public KeyboardChef
{
public:
    using KeyboardChef::KeyboardChef;

private:
    void HoldTowards(FPVector direction) override;
    void PressUse() override;

    bool mIsDown = false;
};

} // namespace brigade
