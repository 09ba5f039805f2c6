#pragma once

#include "battle/types/Team.h"
#include "events/Subscription.h"
#include "fixedpoint/FP.h"
#include "framework/scene/ComponentSingleton.h"
#include <vector>

namespace brigade
{

class BaseLiveRaceUtil;

/// The timeline around a battle: the opening camera move, the ready cue and the enabling of input; the calm at its end;
/// and in a live race, the eliminated player's view of the survivors.
class MonoStageManager : public SceneComponentSingleton<MonoStageManager>
{
public:
    /// Sets the camera up, and joins the opening where the battle has got to.
    void Initialize();
    /// Stops all sounds and destroys this component's object.
    void Clear() override;

    /// Schedules what is left of the opening after `pass` milliseconds of battle time.
    void OnRunningBattle(FP pass);
    /// Moves the camera from its start pose to the watched chef.
    void RunCameraAnim();
    /// Shows the score and the ready cue, unless the tutorial holds them back.
    void RunReadyCook();
    void RunEnableInput();

    void OnEndBattle();
    /// Stops the world, the music and all sounds at once.
    void OnForceClearBattle();
    /// Lets an eliminated player watch the next surviving chef.
    void SwitchObTarget();

private:
    /// The opening without the move, and without the cue.
    void RunCameraAnim2();
    void RunReadyCook2();
    void OnStopWorld();
    void InitLiveRace();
    void OnLiveRaceFailedHandle(Team team);
    /// If the team is the local player's, lets him watch a survivor after so many seconds.
    void StartSpectating(Team team, double delay);
    static Routine<> BeginObserver(double delay);

    std::vector<Subscription> mSubscriptions;
    Handle<BaseLiveRaceUtil> mLiveRaceUtil;
    bool mHasStopWorld = false;
};

} // namespace brigade
