/*
 * Subscribes to the global pinch and swipe events at its start and passes them on to BattleCamera.
 * A swipe arrives there as StartDrag, Drag and EndDrag.
 */
#pragma once

#include "frontend/ports/BattleCamera.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/Gestures.h"

namespace brigade
{

/// Zooms and pans the battle camera by pinches and swipes.
class CameraGestureComponent : public Component
{
protected:
    void Start() override
    {
        // A movement of 100 pixels reaches the camera as 1.
        static constexpr float PerPixel = 0.01f;
        Gestures::OnPinch.AddListener(
            [](float pixels)
            {
                // CameraPinch can refuse a pinch; swipes are passed on without such a check.
                if (BattleCamera::Instance().CameraPinch())
                    BattleCamera::Instance().SetCameraHeight(pixels * PerPixel);
            },
            this);
        Gestures::OnSwipeStart.AddListener([] { BattleCamera::Instance().StartDrag(); }, this);
        Gestures::OnSwipe.AddListener([](Vector2 pixels) { BattleCamera::Instance().Drag(pixels * PerPixel); }, this);
        Gestures::OnSwipeEnd.AddListener([] { BattleCamera::Instance().EndDrag(); }, this);
    }
};

} // namespace brigade
