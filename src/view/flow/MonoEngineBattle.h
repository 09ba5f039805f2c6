#pragma once

#include "events/Subscription.h"
#include "framework/scene/ComponentSingleton.h"
#include <vector>

namespace brigade
{

/// The entry of the view side. Loading switches BattleDef::EventEnable on and calls InitBattle, EngineBattle::Rebuild
/// and InitView; the views are torn down when the battle is cleared.
class MonoEngineBattle : public SceneComponentSingleton<MonoEngineBattle>
{
public:
    /// Starts the view managers, before the battle's objects announce themselves.
    void InitBattle();
    /// Starts the music and the stage's opening, once the views exist.
    void InitView();
    /// Not supported: throws std::logic_error. Only the battle's own clear tears the views down.
    void Clear() override;

protected:
    void Awake() override;
    void OnDestroy() override;

private:
    class SceneWatch;

    void OnMonoRunningBattle();
    void OnMonoEndBattle();
    void OnMonoForceClearBattle();
    void OnMonoClearBattle();
    void OnBattleLostConnect();

    std::vector<Subscription> mSubscriptions;
    Handle<SceneObject> mSceneWatch;
    bool _flagExiting = false; ///< a lost connection has been handled
};

} // namespace brigade
