#pragma once

#include "events/Subscription.h"
#include "view/base/PooledObject.h"
#include "view/scenery/BaseLiveRaceUtil.h"

#include <map>
#include <memory>

namespace brigade
{

class Animator;
class Material;

/// Fires a shot at the chef of each eliminated team, which turns the chef to stone.
class LiveRaceDeathUtil final : public BaseLiveRaceUtil
{
public:
    static constexpr float WaitTime = 1;    ///< seconds before the first shot of a battle flies
    static constexpr float BulletSpeed = 8; ///< units a second

    std::shared_ptr<Material> StoneMaterial;
    Handle<SceneObject> stoneEffRoot; ///< its children "TeamA" to "TeamD" hold one stone effect each

    void Init() override;
    void Clear() override;

protected:
    void Describe(Fields& fields) override;
    void Update() override;

private:
    /// A shot that already flies goes on.
    void BeginDeathAnim();
    void TurnToStone(MonoPlayer& chef);
    /// Moves a bullet for one frame; true when its flight is over.
    bool Fly(SceneObject& bullet, int guid);

    bool beginShot = false;
    float _timer = 0;
    PooledObject _deathStart;
    std::map<int, PooledObject> _bulletDict; ///< in flight, by the chef's guid
    std::map<Team, Handle<Animator>> TeamStoneEffDict;
    Subscription mDeath;
};

} // namespace brigade
