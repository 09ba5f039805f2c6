#pragma once

#include "events/Subscription.h"
#include "platform/scene/Component.h"

#include <string_view>

namespace brigade
{

/// Plays the local chef by keyboard: W, A, S and D are the stick, J interacts and K casts the skill.
class PlayerInputManager : public Component
{
public:
    bool StopKeyboardMove = false; ///< set while the tutorial hides the joystick

protected:
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    void OnHideView(std::string_view name);
    void OnShowView(std::string_view name);

    bool mKeyboardMoved = false; ///< the stick is ours to release; otherwise a finger may be holding it
    Subscription mHidden;
    Subscription mShown;
};

} // namespace brigade
