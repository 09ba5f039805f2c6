#pragma once

#include "battle/types/Team.h"
#include "events/EventBus.h"
#include "fixedpoint/FPVector.h"
#include <span>
#include <vector>

namespace brigade
{

class MonoMoveableManager;
class Order;

/// Turns the events of stations into calls of their views, for as long as it lives.
class StationEventHandlers
{
public:
    explicit StationEventHandlers(MonoMoveableManager& views);

    // Scripts call these too.
    void OnNewLuckyCatOrder(Order* order, int guid);
    void OnLuckyCatAnimator(int guid, int team, bool show);

private:
    template <auto Handler>
    void On(auto event)
    {
        mSubscriptions.push_back(EventManager.Subscribe(event, Listen<Handler>(this)));
    }

    // Any station
    void OnStationWorkDone(int guid, Team team);
    void OnPhysicsActiveSync(int guid, bool active);
    void OnStationRebornHandle(int guid, FPVector rebornPosition);

    // Guests
    void OnCustomerEatDone(int guid);
    void OnCustomerGetScore(int guid);
    void OnCustomerCasting(int guid);

    // Bonfire, slot machine, cherry tree and giant food
    void OnBonfireChangeFireLevel(int guid, int level);
    void OnBonfireUpdateProgress(int guid, FP progress, bool isUp);
    void OnPlaySlotMachine(int guid, std::span<const int> icons);
    void OnSakuraStationState(int guid, int state, int num);
    void OnHugeFoodChangeState(int guid, int state);
    void OnPlayerCutFood(int guid);

    // Fishing and gardening
    void OnShowFishingRodInHandle(int guid, int stationGuid);
    void OnFishingChangeState(int guid, int state, FP durationTime, int playerGuid);
    void OnFishingElementChanged(int guid, int elementId);
    void OnFlowerpotChangeState(int guid, int state);

    // The lucky cat
    void OnLuckyCatSmoke(int guid, int target);
    void OnLuckyCatCreateFoodSound();

    // Slimes
    void OnNewSlime(int guid, int res);
    void OnSlimePlayTake(int guid);
    void OnSlimePlayDeath(int guid);
    void OnSlimeDeath(int guid);
    void OnSlimeBlew(int guid);
    void OnSlimeRun(int guid, bool run);

    MonoMoveableManager& mViews;
    std::vector<Subscription> mSubscriptions;
};

} // namespace brigade
