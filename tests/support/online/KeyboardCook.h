#pragma once

#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "fixedpoint/EngineVectors.h"
#include "plans/Cell.h"
#include "platform/input/Key.h"

#include <random>
#include <set>
#include <string>
#include <vector>

namespace brigade
{

class Player;
class Station;

/// Plays the local chef as a person does: it looks at the predicted model and presses keys. In the first kitchen it
/// follows a routine; elsewhere it runs errands at random.
class KeyboardCook
{
public:
    /// Posts the keys for the next frame.
    void Play();

    /// Runs down and on against the wall, until it plays again.
    void Walk() { Hold({Key::S}); }

private:
    void Hold(const std::set<Key>& keys);
    void ChooseKeys(std::set<Key>& keys);
    void OnCommand(Player* chef);
    void NextErrand(const Player& chef);
    const std::string& NextKey(int seat);

    /// Where to go from that position; zero once the chef stands at the station and faces it.
    static Vector3 Heading(Vector3 position, const Station& station, bool isSelected);

    std::vector<std::string> mRoutine; ///< station keys, and the bar before the part that repeats
    size_t mErrand = 0;
    std::minstd_rand mRandom;
    int mTarget = 0; ///< a station's guid
    std::vector<int> mHandsBefore;
    double mGiveUpAt = 0;
    double mNextClickAt = 0;
    double mNextSkillAt = 0;

    Cell mCell{}; ///< where the chef was when it last got on
    double mBlockedAt = 0;
    Cell mDodge{}; ///< one of the four sides
    double mDodgeUntil = 0;
    std::set<Key> mHeld;

    Subscription mCommands =
        LogicEventManager.Subscribe(EventToLogic::EVT_PLAYER_OPTION, Listen<&KeyboardCook::OnCommand>(this));
};

} // namespace brigade
