#pragma once

#include "events/Subscription.h"
#include "platform/animation/AnimationEventHandler.h"
#include "view/scenery/BaseLiveRaceUtil.h"

#include <memory>

namespace brigade
{

class Blueprint;
class MonoPlayer;

/// A figure that turns towards each served guest, and changes the chef of an eliminated team into a creature.
class LiveRaceThrone final : public BaseLiveRaceUtil, public AnimationEventHandler
{
public:
    std::shared_ptr<Blueprint> ratTemplate;

    void Init() override;
    void Clear() override;

    /// The moment of the casting animation at which the chefs change; its event "RatMagic" calls this.
    void RatMagic();
    void OnAnimationEvent(const AnimationEvent& event) override;

protected:
    void Describe(Fields& fields) override;

private:
    void TowardTo(int guid);
    void BeginDeathAnim();
    static void Hide(const MonoPlayer& chef);

    bool begin = false; ///< it is casting
    Subscription mServed;
    Subscription mDeath;
};

} // namespace brigade
