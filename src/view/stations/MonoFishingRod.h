#pragma once

#include "view/guide/HighlightArrow.h"
#include "view/stations/MonoStation.h"

#include <memory>
#include <optional>
#include <utility>

namespace brigade
{

class Order;

/// A rod with its catch and its progress bar. For a beginner it shows a hint when the team's order needs that catch.
class MonoFishingRod final : public MonoStation
{
public:
    MonoFishingRod() : MonoStation(ContainerType::FishingRod) {}

    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    void Update() override;

    /// Silent, unlike other stations.
    void PutContent(MonoMoveable& content, int handler, bool top) override;

    void OnChangeState(int fishingRodState);

    // The catch

    /// What the rod catches; 0 for nothing.
    void SetElementId(int foodId);

    /// Shows the catch. A new model hangs at the rod.
    void GenerateFoodSceneObject();
    void SetFoodParent(Transform* parent);

    // The hint

    /// Only a round's first order counts; later ones are looked at when the one before is finished.
    void OnNewOrderHandler(Order* order);
    void OnOrderFinished(Order* order);

    /// Takes the hint away; whether there was one.
    bool RemoveWeakGuide();

    /// Stops following the orders.
    void RemoveEvent();

private:
    /// The hint is offered until it has led to one use more than this.
    static constexpr int MAX_TRIGGER_NUM = 3;

    using OrderKey = std::pair<Team, int>;

    /// Begins anew, as each round does.
    void FollowOrders();
    const Order* CurrentOrder() const;
    bool IsCatchNeededBy(const Order& order) const;
    void ShowWeakGuide(const Order* order);
    void OnWeakGuide(float time);
    void ClearWeakGuide();

    Handle<SceneObject> mFishingRodMesh;

    int mElementId = 0;
    bool mElementIdChanged = false; ///< since the model was made
    PooledObject mFoodSceneObject;

    std::optional<OrderKey> mTargetOrder;
    bool mIsWeakGuideShow = false;
    PooledObject mGuideOpreateRing;
    std::unique_ptr<HighlightArrow> mHighlightArrow;
    DelayedCall mArrowTimer; ///< swaps the ring for the arrow
    Subscription mNewOrders;
    Subscription mFinishedOrders;
    Subscription mNextRound;
};

} // namespace brigade
