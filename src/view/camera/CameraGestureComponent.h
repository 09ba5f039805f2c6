/*
 * Turns pinches and swipes into calls on the battle camera while the local user is a spectator.
 * The three swipe signals run StartDrag, Drag and EndDrag on CameraControl, and a pinch goes to
 * SetCameraHeight. Connect wraps each action in one shared test, made anew for each gesture, so
 * the listeners hold no camera of their own.
 */
#pragma once

#include "battle/engine/EngineBattle.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/Gestures.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

/// Zooms and pans the battle camera by pinches and swipes, for whoever watches: a player's fingers steer his chef.
class CameraGestureComponent : public Component
{
protected:
    void Start() override
    {
        // Scales pixels to camera units: a swipe of 200 pixels drags by 2, and a pinch of 50
        // arrives as -0.5.
        static constexpr float PerPixel = 0.01f;
        Connect(Gestures::OnPinch,
                [](CameraControl& camera, float pixels)
                {
                    if (camera.CameraPinch)
                        camera.SetCameraHeight(-pixels * PerPixel);
                });
        Connect(Gestures::OnSwipeStart, [](CameraControl& camera) { camera.StartDrag(); });
        Connect(Gestures::OnSwipe, [](CameraControl& camera, Vector2 pixels) { camera.Drag(pixels * PerPixel); });
        Connect(Gestures::OnSwipeEnd, [](CameraControl& camera) { camera.EndDrag(); });
    }

private:
    // True while the battle is being watched, or once the local player's own live race is over;
    // without a view for SelfGuid the first test decides alone.
    static bool IsWatching()
    {
        const MonoMoveableManager& views = *MonoMoveableManager::Instance();
        const MonoPlayer* const self = views.Find<MonoPlayer>(views.SelfGuid);
        return EngineBattle::Instance()->IsWatched() || (self && self->LiveRaceSelfGameOver);
    }

    /// Without a battle camera a gesture is dropped; Instance would make one.
    template <class Action, class... Arguments>
    void Connect(Signal<Arguments...>& gesture, Action action)
    {
        gesture.AddListener(
            [action](Arguments... arguments)
            {
                CameraControl* const camera = SceneManager::FindComponent<CameraControl>();
                if (camera && IsWatching())
                    action(*camera, arguments...);
            },
            this);
    }
};

} // namespace brigade
