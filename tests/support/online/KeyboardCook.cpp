/*
 * Turns the state of the battle into key presses, one set of keys per call of Play. ChooseKeys
 * picks a station as the errand and steers toward it cell by cell; once the chef stands there and
 * faces it, the click key follows. Hold compares the set with the last one and posts only the
 * changes. OnCommand hears that a command has run and so allows the next click, while a change in
 * the chef's hands or a timeout ends the errand.
 */
#include "support/online/KeyboardCook.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "core/Clock.h"
#include "platform/input/Input.h"
#include "platform/scene/Transform.h"
#include "support/battle/Cook.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

namespace brigade
{

namespace
{

// In seconds. A second click before the first has run would undo it.
constexpr double ClickPause = 0.6;   // since the last one ran
constexpr double LostClickPause = 5; // for one that never runs, since the server took the player for offline
constexpr double RoutinePatience = 15;
constexpr double RandomPatience = 3;
constexpr double SkillPause = 4;
constexpr double BlockedPatience = 1;
constexpr double DodgeTime = 0.6;

Cell CellOf(Vector3 position)
{
    return {static_cast<int>(std::lround(position.x)), static_cast<int>(std::lround(position.z))};
}

/// Whether the simulation has run all stick commands: only then does the chef stand where the player sees him.
bool HasArrived(Player& chef)
{
    // A ClientFrame of 40 against a PredictionFrame of 42 means not yet; no data, or a ClientFrame
    // of 0, means that there is nothing to wait for.
    const PredictionLogicData* const move = chef.GetPredictionLogicData();
    const int lastFrame = LockStepActionManager::Instance()->CurrentAxes().PredictionFrame;
    return chef.PredictionLogicQueue().empty() && (!move || move->ClientFrame == 0 || move->ClientFrame >= lastFrame);
}

} // namespace

void KeyboardCook::Play()
{
    std::set<Key> keys;
    // Without input the set stays empty, and Hold lets go of whatever was down.
    if (EngineBattle::Instance()->CheckCanInput())
        ChooseKeys(keys);
    Hold(keys);
}

void KeyboardCook::Hold(const std::set<Key>& keys)
{
    for (const Key key : mHeld)
        if (!keys.contains(key))
            Input::Post({.kind = InputEvent::Kind::KeyUp, .key = key});
    for (const Key key : keys)
        if (!mHeld.contains(key))
            Input::Post({.kind = InputEvent::Kind::KeyDown, .key = key});
    mHeld = keys;
}

void KeyboardCook::ChooseKeys(std::set<Key>& keys)
{
    const MonoPlayer* const view = MonoMoveableManager::Instance()->GetSelfPlayer();
    Player* const chef = view ? view->Chef() : nullptr;
    if (!chef || !view->transform)
        return;

    const double now = Clock::RealTime();
    if (Cook::HandsOf(*chef) != mHandsBefore || now >= mGiveUpAt)
        NextErrand(*chef);
    const Station* const station = MoveableManager::Instance()->Get<Station>(mTarget);
    if (!station)
        return;
    const MonoMoveable* const selected = view->GetSelectedStation();
    const Vector3 position = view->transform->Position();
    Vector3 heading = Heading(position, *station, selected && selected->BindGuid == mTarget);

    // Two chefs who want to pass each other in a corner would push until both give up.
    if (heading == Vector3() || CellOf(position) != mCell)
    {
        mCell = CellOf(position);
        mBlockedAt = now + BlockedPatience;
    }
    else if (now >= mBlockedAt)
    {
        mDodge = Sides[mRandom() % Sides.size()];
        mDodgeUntil = now + DodgeTime;
        // If he is still in the same cell, the next dodge starts 1.6 s after this one: 0.6 of
        // dodging and 1 of patience.
        mBlockedAt = mDodgeUntil + BlockedPatience;
    }
    if (now < mDodgeUntil)
        heading = {static_cast<float>(mDodge.x), 0, static_cast<float>(mDodge.z)};

    // Of the eight directions, the nearest.
    const float threshold = 0.4f * std::hypot(heading.x, heading.z);
    // 0.4 lies near the sine of 22.5 degrees, the border between straight and diagonal. A heading
    // of (1, 0.3) has the threshold 0.42 and gives D alone; (1, 0.5) has 0.45 and gives D and W.
    if (std::abs(heading.x) > threshold)
        keys.insert(heading.x > 0 ? Key::D : Key::A);
    if (std::abs(heading.z) > threshold)
        keys.insert(heading.z > 0 ? Key::W : Key::S);

    if (keys.empty() && now >= mNextClickAt && HasArrived(*chef))
    {
        keys.insert(Key::J);
        // This also ends the click: the next frame finds the time not yet come and leaves J out,
        // so that Hold releases it.
        mNextClickAt = now + LostClickPause;
    }
    else if (!keys.empty() && now >= mNextSkillAt)
    {
        keys.insert(Key::K);
        mNextSkillAt = now + SkillPause;
    }
}

void KeyboardCook::OnCommand(Player* chef)
{
    // Commands run in the order in which they were sent, and no other was on its way when he clicked.
    if (chef == MoveableManager::Instance()->GetSelfPlayer())
        mNextClickAt = std::min(mNextClickAt, Clock::RealTime() + ClickPause);
}

void KeyboardCook::NextErrand(const Player& chef)
{
    const MoveableManager& objects = *MoveableManager::Instance();
    const bool hasRoutine = GameRoom::Instance()->StageId == Stages::ScoreRace;
    mHandsBefore = Cook::HandsOf(chef);
    mGiveUpAt = Clock::RealTime() + (hasRoutine ? RoutinePatience : RandomPatience);
    mNextClickAt = 0;
    // The generator starts from the same default seed in each client; skipping as many numbers as
    // the seat keeps the chefs from drawing alike.
    mRandom.discard(objects.GetPlayerSeatIndex());
    if (hasRoutine)
    {
        mTarget = LocalBattle::StationOf(NextKey(objects.GetPlayerSeatIndex())).GetGuid();
        return;
    }
    mTarget = objects.GetAllStation()[mRandom() % objects.GetAllStation().size()]->GetGuid();
}

const std::string& KeyboardCook::NextKey(int seat)
{
    if (mRoutine.empty())
    {
        std::istringstream keys{std::string(Cook::FirstKitchenRoutines.at(seat))};
        mRoutine.assign(std::istream_iterator<std::string>(keys), {});
        return mRoutine.front();
    }
    const size_t bar = std::ranges::find(mRoutine, "|") - mRoutine.begin();
    // For the routine "a b | c d" the index runs 0, 1, 3, 4, 3, 4: the bar is skipped, and the end
    // leads back behind it. A routine therefore needs a bar with a key after it.
    if (++mErrand == bar || mErrand == mRoutine.size())
        mErrand = bar + 1;
    return mRoutine[mErrand];
}

Vector3 KeyboardCook::Heading(Vector3 position, const Station& station, bool isSelected)
{
    const Cell here = CellOf(position);
    const Cell target = Walker::CellOf(station.Position());
    const bool isBeside = std::abs(here.x - target.x) + std::abs(here.z - target.z) <= 1;
    if (isBeside && isSelected)
        return {};
    // Beside the station but without having it selected, he heads into it; when no next cell is
    // found, he makes straight for it.
    const Cell next = isBeside ? target : Walker::NextCell(here, target).value_or(target);
    return {next.x - position.x, 0, next.z - position.z};
}

} // namespace brigade
