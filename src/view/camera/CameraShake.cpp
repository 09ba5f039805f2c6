/*
 * Shakes a camera by moving its node to random offsets around a remembered centre. A call to shake
 * sets duration, interval and amplitude, and LateUpdate then advances both timers until the
 * duration has passed. The node finally returns to the centre.
 */
#include "view/camera/CameraShake.h"

#include "core/Clock.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

#include <utility>

namespace brigade
{

void CameraShake::Describe(Fields& fields)
{
    fields("m_testShake", m_testShake);
    fields("m_testShakeTime", m_testShakeTime);
    fields("m_testShakeRate", m_testShakeRate);
    fields("m_testShakeMin", m_testShakeMin);
    fields("m_testShakeMax", m_testShakeMax);
    fields("_cameraMode", _cameraMode);
}

void CameraShake::Start()
{
    mCamera = GetComponent<Camera>();
}

void CameraShake::shake(float time, int rate, float minOffSet, float maxOffSet)
{
    if (!mCamera)
        return;
    // The centre is taken when no shake is running; in the middle of one, the node's position
    // already contains a random offset.
    if (!std::exchange(mIsShaking, true))
        mCentre = GetTransform().LocalPosition();
    // Offsets reach half of this to either side: limits of 0.2 and 0.8 give 0.6, so at most 0.3
    // each way.
    mAmplitude = maxOffSet - minOffSet;
    mDuration = time;
    mInterval = 1 / static_cast<float>(rate);
    mElapsed = mSinceStep = 0;
}

void CameraShake::updateShakeCenter(Vector3 pos)
{
    if (mIsShaking)
        mCentre = pos;
}

void CameraShake::LateUpdate()
{
    if (std::exchange(m_testShake, false))
        shake(m_testShakeTime, m_testShakeRate, m_testShakeMin, m_testShakeMax);
    if (mIsShaking && mCamera)
        updateShake();
}

void CameraShake::updateShake()
{
    mSinceStep += Clock::DeltaTime();
    mElapsed += Clock::DeltaTime();
    Transform& node = GetTransform();
    if (mElapsed >= mDuration)
    {
        mIsShaking = false;
        if (CameraControl* const control = SceneManager::FindComponent<CameraControl>())
            control->SetMode(_cameraMode);
        node.SetLocalPosition(mCentre);
    }
    else if (mSinceStep >= mInterval)
    {
        // Keeps the remainder for the next frame. There is at most one step a frame, however high
        // the rate.
        mSinceStep -= mInterval;
        const float sideways = EngineRandom::Range(-0.5f, 0.5f) * mAmplitude;
        const float upwards = EngineRandom::Range(-0.5f, 0.5f) * mAmplitude;
        node.SetLocalPosition(mCentre + node.Rotation() * Vector3{sideways, 0, 0} + Vector3{0, upwards, 0});
    }
}

} // namespace brigade
