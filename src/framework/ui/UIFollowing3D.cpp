/*
 * Projects the focus's world position to the screen with the main camera, then back through the UI
 * camera into the space of the element's parent. LateUpdate repeats this while the focus is
 * active, and otherwise parks the element.
 */
#include "framework/ui/UIFollowing3D.h"

#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{

void UIFollowing3D::SetFocus(SceneObject* focus, Camera* uiCamera, Vector2 offset)
{
    _focus = focus;
    mUiCamera = uiCamera;
    // Looked up once per SetFocus, so after a change of main camera SetFocus has to be called
    // again.
    mMainCamera = Camera::Main();
    mOffset = {offset.x, offset.y, 0};
    SyncPos();
}

void UIFollowing3D::SetFocus(Transform* focus, Camera* uiCamera, Vector2 offset)
{
    SetFocus(focus ? &focus->Object() : nullptr, uiCamera, offset);
}

void UIFollowing3D::SyncPos()
{
    if (!_focus || !mMainCamera || !mUiCamera)
        return;
    const Vector3 onScreen = mMainCamera->WorldToScreenPoint(_focus->GetTransform().Position());
    const Vector3 place = mUiCamera->ScreenToWorldPoint(onScreen);
    const Transform* const parent = GetTransform().Parent();
    const Vector3 local = parent ? parent->InverseTransformPoint(place) : place;
    // The projected depth is dropped, which keeps the element in its parent's plane.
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
