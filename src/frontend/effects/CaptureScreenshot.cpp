/*
 * Takes a picture of the screen and shows it on an overlay for 1.1 seconds. Init only marks a
 * request; the hook on the same object sees the end of the camera's drawing and calls Capture,
 * which fills the texture, tells the listeners and starts the timer that ends the overlay.
 */
#include "frontend/effects/CaptureScreenshot.h"

#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/resources/ResManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ui/UIManager.h"
#include "platform/animation/Animator.h"
#include "platform/device/Device.h"
#include "platform/render/Graphics.h"
#include "platform/ui/RawImage.h"

#include <utility>

namespace brigade
{

void CaptureScreenshot::Awake()
{
    Object().AddComponent<Hook>().owner = this;
}

void CaptureScreenshot::Hook::OnPostRender()
{
    // The flag is cleared before capturing, so one request gives one capture.
    if (owner && std::exchange(owner->mIsPending, false))
        owner->Capture();
}

void CaptureScreenshot::Init()
{
    // Further requests before the frame is drawn join the pending one.
    if (std::exchange(mIsPending, true))
        return;
    // Stops the timer of an earlier capture, which could otherwise remove the next overlay too
    // early.
    Routines::StopAll(*this);
    if (!mTexture)
        mTexture = std::make_shared<Texture>(Device::Current().screenWidth, Device::Current().screenHeight);
}

void CaptureScreenshot::Capture()
{
    constexpr int OverlayResourceId = 10002100;
    ResManager::Destroy(mOverlay);
    mOverlay = ResManager::InstantiateForPathId(OverlayResourceId);
    if (mOverlay)
        UIManager::Instance()->AddLoading(&mOverlay->GetTransform());
    StartRoutine(EndLater());

    const auto images = mOverlay ? mOverlay->GetComponentsInChildren<RawImage>() : std::vector<RawImage*>();
    if (mTexture && !images.empty())
    {
        Graphics::Instance().ReadPixels(nullptr, *mTexture);
        mTexture->Apply();
        images[0]->texture = mTexture;
        if (Animator* const animator = mOverlay->GetComponent<Animator>())
        {
            animator->Play("New State");
            animator->Play("Ani_UI_ScreenCapture");
        }
    }
    // Sent even if the overlay or its image could not be had, so whoever waits for the capture
    // goes on.
    EventManager1::Instance()->TriggerEvent(BaseEventType::CaptureScreenshotOver);
    LuaManager::Instance()->CaptureScreenShotOver();
}

Routine<> CaptureScreenshot::EndLater()
{
    co_await WaitSeconds(1.1);
    End();
}

void CaptureScreenshot::OnDestroy()
{
    // Without an overlay there is nothing to end, and the scripts are not told.
    if (mOverlay)
        End();
}

void CaptureScreenshot::End()
{
    ResManager::Destroy(mOverlay);
    LuaManager::Instance()->CaptureScreenShotEnd();
}

} // namespace brigade
