#pragma once

#include "events/Subscription.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"

namespace brigade
{

class MonoPlayer;

/// The ring under a chef, with an arrow that shows the local player's stick.
class PlayerIndicatorArrow : public Component
{
public:
    /// Where the arrow sits in its ring at full deflection.
    static constexpr Vector3 DefaultMagnitude{0, 6.67f, 0};

    void Init(const MonoPlayer& chef);
    void Clear();
    void HideIndicatorArrow(int guid);
    void ShowIndicatorArrow(int guid);

protected:
    void Update() override;
    void OnDestroy() override { Clear(); }

private:
    int mFollowPlayer = 0; ///< its guid
    Handle<Transform> mArrowTransform;
    Subscription mHide;
    Subscription mShow;
};

} // namespace brigade
