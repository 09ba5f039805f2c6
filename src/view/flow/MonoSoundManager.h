#pragma once

#include "battle/types/Team.h"
#include "core/Singleton.h"
#include "events/Subscription.h"
#include "platform/audio/AudioSource.h"
#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

class Order;

/// Who hears a sound, and what the argument of its request means.
enum class PB_SoundVisibility : int
{
    ALL = 0,
    SELF_TEAM = 1, ///< a team: heard while it is watched
    SELF = 2,      ///< a chef's guid: heard while that chef is watched
    TEAM_1 = 3     ///< a team: heard when it is team A
};

/// The battle's one entry for sound effects: decides who hears them, and turns a few events into sounds.
class MonoSoundManager : public Singleton<MonoSoundManager>
{
public:
    void Initialize();
    void Clear() override;

    /// Null when it is not played: an id below 1, a battle that is still catching up, or another's sound.
    AudioSource* PlaySound(int resId, PB_SoundVisibility soundVisibility, int args, bool loop);
    AudioSource* PlaySound(int resId, bool loop) { return PlaySound(resId, PB_SoundVisibility::ALL, -1, loop); }
    /// Stops one source at once; a null one is ignored.
    void StopSound(const Handle<AudioSource>& source);
    /// Stops every sound effect.
    void StopSound();
    void StopBGM();

private:
    static bool IsAudible(PB_SoundVisibility soundVisibility, int args);
    /// Whoever plays for the order's team or watches it hears the order, and everybody that of a guest whom all teams
    /// serve. Nobody hears those that a team still gets when it is out of a live race, since they are shown to nobody.
    void PlayOrderSound(const Order* order, int sound, int normalSlotSound, int rareSlotSound);
    void OnPlaySound(int resId);
    void PlayGameOver();
    void OnErrorTips(int owner, int guid, std::string_view tips);
    void OnJoystickHighlight(std::string_view name, bool highlight);
    void OnOrderNew(Order* order);
    void OnOrderTimeOut(Order* order);
    void OnOrderFinish(Order* order);

    std::vector<Subscription> mSubscriptions;
    std::pair<int, int> mLastBell; ///< the last order sound that was played, and its step
};

} // namespace brigade
