#pragma once

#include "platform/render/Camera.h"
#include "platform/scene/Handle.h"
#include "view/camera/CameraControl.h"

namespace brigade
{

/// Jitters the camera of its object for a while, then puts it back and restores the battle camera's mode.
class CameraShake : public Component
{
public:
    bool m_testShake = false; ///< starts a shake with the four values below in the next frame
    float m_testShakeTime = 0.5f;
    int m_testShakeRate = 200;
    float m_testShakeMin = 0.2f;
    float m_testShakeMax = 0.8f;
    CameraMode _cameraMode = CameraMode::None; ///< after a shake

    /// Shakes for so many seconds, `rate` times a second, within a square whose side is the offsets' difference. A
    /// running shake keeps its centre.
    void shake(float time, int rate, float minOffSet, float maxOffSet);

    /// Moves the centre of a running shake.
    void updateShakeCenter(Vector3 pos);

protected:
    void Describe(Fields& fields) override;
    void Start() override;
    void LateUpdate() override;

private:
    void updateShake();

    Handle<Camera> mCamera;
    bool mIsShaking = false;
    Vector3 mCentre;
    float mAmplitude = 0;
    float mDuration = 0, mElapsed = 0;
    float mInterval = 0, mSinceStep = 0;
};

} // namespace brigade
