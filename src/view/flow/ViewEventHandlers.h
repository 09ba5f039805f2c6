#pragma once

#include "battle/kitchen/StationType.h"
#include "battle/kitchen/utensils/PlateState.h"
#include "battle/stages/items/ItemType.h"
#include "battle/types/ContainerType.h"
#include "battle/types/KitchenUtensilState.h"
#include "battle/types/PlayerStateType.h"
#include "battle/types/Team.h"
#include "events/EventBus.h"
#include "fixedpoint/FPVector.h"
#include <span>
#include <string_view>
#include <vector>

namespace brigade
{

class MonoMoveableManager;

/// Turns the simulation's events into calls of the views, for as long as it lives. An event for a missing view is
/// ignored.
class ViewEventHandlers
{
public:
    explicit ViewEventHandlers(MonoMoveableManager& views);

private:
    template <auto Handler>
    void On(auto event)
    {
        mSubscriptions.push_back(EventManager.Subscribe(event, Listen<Handler>(this)));
    }

    // Creation and removal
    void OnStationNew(int guid, Team team, StationType type, std::span<const int> path);
    void OnUtensilNew(int guid, Team team, ContainerType type);
    void OnFoodNew(int guid, Team team, std::span<const int> ids, ContainerType type, KitchenUtensilState state);
    void OnFoodReBind(int guid, std::span<const int> ids, ContainerType type);
    void OnPlayerNew(int guid, Team team, uint64_t playerId);
    void OnNpcNew(int guid);
    void OnItemNew(int guid, ItemType type, std::span<const int> path, int team);
    void OnStationCustomNew(int guid, Team team, StationType type, int resId);
    void OnCustomMoveableNew(int guid, Team team, int resId);
    void OnEntityRemove(int guid);

    // State and progress
    void OnEntityDrop(int guid, int guidContent, FP deadSecond);
    void OnEntityState(int guid, KitchenUtensilState state);
    void OnEntityWorking(int guid, bool working);
    void OnEntityActiveChanged(int guid, bool active, bool hideRender);
    void OnEntityMoveWarning(int guid, int stepType, int warningTime);
    void OnControlHiddenUnit(int guid, bool show);
    void OnUpdateProgress(int guid, FP progress);
    void OnUpdateProgressWarning(int guid, FP progress);
    void OnClearProgress(int guid);
    void OnUpdateOwnerProgress(int guid, int guidOwner, FP progress);
    void OnPlateState(int guid, PlateState state);
    void OnShowDialogTips(int guidOwner, int guid, std::string_view tips);
    void OnShowDialogImageTips(int guidOwner, int guid, std::string_view tips, int img);
    void OnShowPingEffect(int playerGuid, int stationGuid);

    // Containers
    void OnResetContentsTransform(int guid);
    void OnContainerPutIn(int guid, int guidContent, int handler, bool top);
    void OnContainerPutIn2(int guid, int guidContent, bool top);
    void OnContainerTakeOut(int guid, int guidContent, int handler);
    void OnContainerTakeOut2(int guid, int guidContent);
    void OnContainerSpecialTakeOut(int handler, int guid, int param);

    // Placement
    void OnForcePositionSync(int guid, FPVector position);
    void OnForceRotationSync(int guid, FP angle);
    void OnPositionSync(int guid, FPVector position);
    void OnRotationSync(int guid, FP angle);
    void OnScaleSync(int guid, FPVector scale);
    void OnLocalPositionSync(int guid, FPVector position);
    void OnLocalRotationSync(int guid, FP angle);
    void OnRoundResetHandle(int guid);
    void OnItemMoving(int guid, bool move);

    // Chefs and NPCs
    void OnPlayerChangeState(int guid, PlayerStateType stateType, bool show);
    template <class Value>
    void OnPlayerPlayAnimator(int guid, std::string_view name, int animatorType, Value value);
    void OnNpcPlayAnimator(int guid, std::string_view name, int animatorType, bool value);
    void OnNpcChangeState(int guid, int state);
    void OnPlayerSetAnimatorUpperBody(int guid, bool on);
    void OnPlayerExitState(int guid, bool value);
    void OnPlayerClickEnd(int guid);
    void WolfCut(int guid, bool start);
    void OnCutSpeedSync(int guid, int stationGuid, FP speed);
    void OnPlayerDeathHandle(int guid, int triggerType, FP deathTime, FP resurrectionTime, FPVector rebornPosition);
    void OnPlayerRebornHandle(int guid, FPVector rebornPosition);

    MonoMoveableManager& mViews;
    std::vector<Subscription> mSubscriptions;
};

} // namespace brigade
