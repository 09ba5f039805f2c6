/*
 * Keeps a UI element over a scene object: each LateUpdate projects the object's world position
 * through the main camera to the screen and back through the UI camera, or parks the element at
 * mFarPlace while the object is inactive.
 */
#include "framework/UIFollowing3D.h"

#include "platform/Transform.h"
#include "platform/VectorMath.h"

namespace brigade
{

void UIFollowing3D::SetFocus(SceneObject* focus, Camera* uiCamera, Vector2 offset)
{
    _focus = focus;
    _uiCamera = uiCamera;
    _mainCamera = Camera::Main();
    mOffset = {offset.x, offset.y, 0};
    SyncPos();
}

void UIFollowing3D::SetFocus(Transform* focus, Camera* uiCamera, Vector2 offset)
{
    SetFocus(focus ? &focus->Object() : nullptr, uiCamera, offset);
}

void UIFollowing3D::SyncPos()
{
    if (!_focus || !_mainCamera || !_uiCamera)
        return;
    const Vector3 onScreen = _mainCamera->WorldToScreenPoint(_focus->GetTransform().Position());
    const Vector3 place = _uiCamera->ScreenToWorldPoint(onScreen);
    const Transform* const parent = GetTransform().Parent();
    const Vector3 local = parent ? parent->InverseTransformPoint(place) : place;
    // Depth is dropped, so only the offset, in the parent's units, is added to the projected
    // point.
    GetTransform().SetLocalPosition(Vector3{local.x, local.y, 0} + mOffset);
}

void UIFollowing3D::HideUI()
{
    GetTransform().SetLocalPosition(mFarPlace);
}

void UIFollowing3D::LateUpdate()
{
    if (!_focus)
        return;
    if (_focus->ActiveInHierarchy())
        SyncPos();
    else
        HideUI();
}

} // namespace brigade
