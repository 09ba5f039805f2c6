/*
 * Derives the element's scale linearly from the main camera's field of view after placing it.
 */
#include "framework/ui/UIFollowingMenu.h"

#include "platform/scene/Transform.h"

namespace brigade
{

void UIFollowingMenu::SyncPos()
{
    UIFollowing3D::SyncPos();
    if (!mMainCamera)
        return;
    // With the default values, 8.5 degrees give 1.25 - 0.65 / 7 * 3.5 = 0.925.
    const float scale = scaleMax + mScalePerDegree * (mMainCamera->fieldOfView - fovMin);
    GetTransform().SetLocalScale({scale, scale, scale});
}

void UIFollowingMenu::Describe(Fields& fields)
{
    fields("scaleMin", scaleMin);
    fields("scaleMax", scaleMax);
    fields("fovMin", fovMin);
    fields("fovMax", fovMax);
}

} // namespace brigade
