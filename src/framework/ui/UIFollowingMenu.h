#pragma once

#include "framework/ui/UIFollowing3D.h"

namespace brigade
{

/// Also grows as the camera zooms in.
class UIFollowingMenu : public UIFollowing3D
{
public:
    float scaleMin = 0.6f;  ///< at fovMax
    float scaleMax = 1.25f; ///< at fovMin
    float fovMin = 5;       ///< fields of view, in degrees; beyond them the scale goes on
    float fovMax = 12;

    void SetFocus(SceneObject* focus, Camera* uiCamera) { UIFollowing3D::SetFocus(focus, uiCamera, {0, 0}); }
    void SyncPos() override;

protected:
    void Describe(Fields& fields) override;
    void Start() override { mScalePerDegree = (scaleMin - scaleMax) / (fovMax - fovMin); }

private:
    float mScalePerDegree = 0;
};

} // namespace brigade
