#pragma once

#include "battle/entities/player/PlayerStateData.h"
#include "battle/types/PlayerStateType.h"

namespace brigade
{

class Player;

/// What each state of a chef does when it is entered, stepped, left, and announced to a new view. Most only show and
/// hide themselves.
class PlayerStates
{
public:
    explicit PlayerStates(Player& chef) : mChef(chef) {}

    void OnEnter(PlayerStateType type, const OptionalStateData& data);
    void OnUpdate(PlayerStateType type, const OptionalStateData& data, FP deltaTime);
    void OnExit(PlayerStateType type, const OptionalStateData& data);
    void Rebuild(PlayerStateType type, const OptionalStateData& data);
    void Clear() { mTimers = {}; }

private:
    /// In milliseconds.
    struct Timers
    {
        bool dying = false; ///< the death is being shown; after that the chef waits for its rebirth
        FP deathLeft;       ///< of the present one of those two phases
        FP resurrection;
        FP rodLeft; ///< until a fishing chef holds the rod
    };

    void UpdateRun();
    void MoveBody(FPVector direction);
    void EndWork(const OptionalStateData& data);

    void EnterDeath(DeathTriggerType deathType);
    void UpdateDeath(FP deltaTime);
    void ExitDeath();
    void AnnounceDeath(DeathTriggerType deathType);

    void EnterFishing(const PlayerStateData& data);
    void UpdateFishing(int rodGuid, FP deltaTime);
    void ExitFishing(const OptionalStateData& data);

    Player& mChef;
    Timers mTimers;
};

} // namespace brigade
