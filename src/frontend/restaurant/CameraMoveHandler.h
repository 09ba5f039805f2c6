#pragma once

#include "platform/render/Camera.h"
#include "platform/scene/Handle.h"
#include "platform/script/ScriptSlot.h"

#include <vector>

namespace brigade
{

/// Pans the restaurant's camera rig by drags, and zooms the main camera by pinches and the wheel. The wider the view,
/// the less the rig may move.
class CameraMoveHandler : public Component
{
public:
    float PanSpeed = 25;          ///< the world's units for a drag across the screen
    float ZoomSpeedTouch = 0.01f; ///< degrees for each pixel
    float ZoomSpeedMouse = 0.2f;  ///< degrees for each unit of the wheel's axis

    // Pairs of a lower and an upper bound.
    std::vector<float> BoundsX{-56, -36};
    std::vector<float> BoundsZ{36, 56};
    std::vector<float> ZoomBounds{5, 16}; ///< of the field of view

    bool AblePanMove = false;
    bool AbleZoom = false;
    ScriptSlot<void(bool)> PanMoveAction; ///< true when a pan starts, false when none is under way

    /// 1 allows, anything else forbids.
    void SetCameraCapacity(int ableMove, int ableZoom);

    /// Places the rig as near as the bounds allow.
    void SetPosition(Vector3 pos);

protected:
    void Describe(Fields& fields) override;
    void Start() override;
    void LateUpdate() override;

private:
    void HandleTouch();
    void FollowPanFinger();
    void HandleMouse();
    void PanCamera(Vector2 pointer);
    void EndPan();
    void ZoomCamera(float offset, float speed);

    Handle<Camera> mMainCamera;
    Vector2 mCentre; ///< x and z
    Vector2 mLastPanPosition;
    int mPanFingerId = 0;
    float mLastPinchDistance = 0;
    bool mMouseDown = false;
    bool mIsPanMove = false;
};

} // namespace brigade
