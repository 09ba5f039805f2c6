#pragma once

#include "platform/render/Camera.h"
#include "platform/scene/Handle.h"

namespace brigade
{

/// Keeps a UI element over an object of the scene. While that is inactive, the element waits far away.
class UIFollowing3D : public Component
{
public:
    Handle<SceneObject> _focus;

    /// Follows the object from now on; the offset is in the space of the element's parent.
    void SetFocus(SceneObject* focus, Camera* uiCamera, Vector2 offset);
    void SetFocus(Transform* focus, Camera* uiCamera, Vector2 offset);

    /// Moves the element over the focus, if both cameras are there.
    virtual void SyncPos();

    void HideUI();

protected:
    void LateUpdate() override;

    Handle<Camera> mMainCamera; ///< shows the focus

private:
    Handle<Camera> mUiCamera; ///< shows the element
    Vector3 mOffset;
    Vector3 mFarPlace{1000, 1000, 1000};
};

} // namespace brigade
