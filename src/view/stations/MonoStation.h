#pragma once

#include "events/Subscription.h"
#include "view/base/MonoContainer.h"

#include <memory>
#include <span>
#include <string_view>

namespace RES
{
class PB_Station;
class PB_StationKitchen;
} // namespace RES

namespace brigade
{

class BoxCollider;
class Station;

/// The view of a station: shows its cooking state with the effects and sounds of its table row. Stations that show
/// nothing else, such as tables and stoves, use this class as it is.
class MonoStation : public MonoContainer
{
public:
    int CutAudioResId = 0; ///< the sound of a chef who cuts here; 0 for none

    explicit MonoStation(ContainerType type);

    void MonoRebind(SceneObject& object) override;
    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    void PredictionReset() override;
    void LoadTheme(const Theme* theme) override;

    /// False also for a kind of station without a row.
    bool ChangeState(KitchenUtensilState state) override;
    void PutContent(MonoMoveable& content, int handler, bool top) override;

    ContainerType GetStationType() const { return _containerType; }
    ContainerType GetVirtualType() const override;

    virtual void OnWorkDone() {}

    /// Shows smoke where the station comes back.
    void OnRebornHandle(FPVector position);

    /// Switches the collider, which only a predicted battle has.
    void SetPhysicsActive(bool active);

    /// Keeps the animator's speeds in step with the station's properties.
    void OnCookingSpeedChange(int guid, int cPropType);

protected:
    /// Piles plates up from their parent's origin, the first at the bottom.
    static void Stack(std::span<const Handle<MonoMoveable>> plates);

    /// Shows or hides an object of the model, if there is one.
    static void Show(SceneObject* object, bool visible);

    /// The object of a bind point; null, in place of the attach point, when the model lacks it.
    SceneObject* FindPart(std::string_view bindPoint);

    /// A model of a food as it lies on a table; empty, and logged under the view's name, when it has none.
    static PooledObject TakeFoodModel(std::string_view viewName, int elementId, Transform* parent);

    /// Plays a sound once for those who watch the station's team.
    void PlayTeamSound(int resId) const;

    const RES::PB_Station* PBStation;               ///< may be null
    const RES::PB_StationKitchen* PBStationKitchen; ///< may be null

private:
    const Station* LogicStation() const;
    /// The particles and sounds of a state; false for one that stations do not show.
    bool ShowEffects(KitchenUtensilState state);
    void Animate(KitchenUtensilState from, KitchenUtensilState to);

    std::shared_ptr<const void> mTables; ///< keeps the rows alive
    Handle<BoxCollider> mBoxCollider;
    PooledObject _workEffect; ///< the idle effect, which shows in every state
    Subscription mPropertyChanges;
    bool HasWarnSpeedRatio = false;
    bool HasWorkSpeedRatio = false;
};

} // namespace brigade
