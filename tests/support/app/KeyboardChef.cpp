/*
 * Steers a chef in a closed loop: before each frame, it reads where he stands and what he faces,
 * and sets the input that brings him nearer. Use rests on WalkTo, WalkTo on Steer, and Steer on
 * HoldTowards, which with PressUse is all that differs between keys and fingers. Input is merely
 * posted here; it takes effect in the frames that the application runs.
 */
#include "support/app/KeyboardChef.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "platform/input/Input.h"
#include "platform/scene/VectorMath.h"
#include "support/app/RunningApp.h"
#include "support/battle/Cook.h"

#include <stdexcept>
#include <utility>

namespace brigade
{

namespace
{

/// Frames without a move after which no stick command is still on its way.
constexpr int SettlingFrames = 4;

} // namespace

Player& KeyboardChef::Chef()
{
    Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (!chef)
        throw std::runtime_error("the local player has no chef");
    return *chef;
}

bool KeyboardChef::WalkTo(const std::string& key, double seconds)
{
    const bool hasArrived = mApp.RunUntil([&] { return Steer(LocalBattle::StationOf(key)); }, seconds);
    // After a timeout as well, or the keys would stay down during whatever the caller does next.
    Stop();
    return hasArrived;
}

bool KeyboardChef::Use(const std::string& key, double seconds)
{
    // Longer than a press takes to come back from a server.
    constexpr double PressInterval = 0.5;

    const std::vector<int> before = Cook::HandsOf(Chef());
    // Walks again before every press, in case he no longer stands there. Each round takes half a
    // second off the time, so 15 seconds allow thirty rounds at most.
    for (; seconds > 0 && WalkTo(key, seconds); seconds -= PressInterval)
    {
        // A chef who is already chopping gets no further press; the round just waits for his hands
        // to change.
        if (!Chef().CheckInState(PlayerStateType::Cut))
            PressUse();
        if (mApp.RunUntil([&] { return Cook::HandsOf(Chef()) != before; }, PressInterval))
            return true;
    }
    return false;
}

bool KeyboardChef::FetchAndChop(const std::string& box, const std::string& board)
{
    // The first use of the board puts the food down, the second chops it and picks it up. A step
    // that fails ends the chain.
    return Use(box) && Use(board) && Use(board);
}

bool KeyboardChef::Steer(const Station& station)
{
    const LatticeReadOnlyScope onlooker;
    Player& chef = Chef();
    const FPVector position = chef.Position();
    // Compares with the position of the call before and stores the new one, so this expects one
    // call a frame.
    const bool hasMoved = (position - std::exchange(mLastPosition, position)).Magnitude() > FP::Ratio(1, 100);
    // A chef who pushes against something stands still with a key down, and that must not count as
    // settled. TouchChef leaves mHeld empty, so for it the position alone decides.
    mStillFrames = hasMoved || !mHeld.empty() ? 0 : mStillFrames + 1;

    const Cell here = Walker::CellOf(position);
    const Cell target = Walker::CellOf(station.Position());
    // Cells that share a side are 1 apart and near enough. Diagonal ones are 2 apart, so he walks
    // on.
    if (std::abs(here.x - target.x) + std::abs(here.z - target.z) > 1)
    {
        const auto next = Walker::NextCell(here, target);
        // Without a next cell he lets go and waits; the way is looked for again at the next call.
        HoldTowards(next ? FPVector(next->x, 0, next->z) - position : FPVector());
        return false;
    }

    const bool facesIt = chef.GetHighLightTarget() == &station;
    // Beside the station, he pushes towards its middle until it is his target, then lets go. The
    // still frames start to count after that.
    HoldTowards(facesIt ? FPVector() : station.Position() - position);
    return facesIt && mStillFrames >= SettlingFrames;
}

void KeyboardChef::HoldTowards(FPVector direction)
{
    // The nearest of the eight directions that keys can give: tan(22.5 degrees) is about 0.4.
    const FP least = std::max(FP::Abs(direction.X), FP::Abs(direction.Z)) * FP::Ratio(2, 5);
    // For a direction of (1, 0.3) the least is 0.4, so D alone goes down; for (1, 0.5) it is D and
    // W. A zero direction passes none of these strict comparisons, which releases all four.
    const std::pair<Key, bool> wanted[] = {{Key::D, direction.X > least},
                                           {Key::A, direction.X < -least},
                                           {Key::W, direction.Z > least},
                                           {Key::S, direction.Z < -least}};
    // Posts changes alone: insert and erase tell whether the key was in the other state before.
    for (const auto& [key, isDown] : wanted)
        if (isDown ? mHeld.insert(key).second : mHeld.erase(key) > 0)
            Input::Post({.kind = isDown ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp, .key = key});
}

void KeyboardChef::PressUse()
{
    mApp.Press(Key::J);
}

void TouchChef::HoldTowards(FPVector direction)
{
    constexpr Vector2 Stick{300, 300};
    if (!std::exchange(mIsDown, true))
        Input::Post({.kind = InputEvent::Kind::PointerDown, .position = Stick, .pointerId = 0});
    // The pull has one length however far the goal is: a direction of (0, 2) puts the finger at
    // (300, 390).
    const FPVector pull = direction.Normalized() * 90;
    Input::Post({.kind = InputEvent::Kind::PointerMove,
                 .position = Stick + Vector2{pull.X.AsFloat(), pull.Z.AsFloat()},
                 .pointerId = 0});
}

void TouchChef::PressUse()
{
    const Vector2 button = RunningApp::MiddleOf("ButtonA");
    for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
    {
        // A second pointer, so that the press does not disturb the finger on the stick.
        Input::Post({.kind = kind, .position = button, .pointerId = 1});
        mApp.Frame();
    }
}

} // namespace brigade
