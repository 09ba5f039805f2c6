#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "platform/render/CameraEffect.h"
#include "platform/render/Texture.h"

#include <memory>

namespace brigade
{

/// Freezes the screen into a texture and shows that on an overlay for a moment. It works only on a camera's
/// object: the sample has it on the UI camera.
class CaptureScreenshot : public SceneComponentSingleton<CaptureScreenshot>
{
public:
    /// Captures the next frame that is drawn. An overlay that still shows stays until then.
    void Init();

    /// Frees the texture; the next one has the size that the screen has then.
    void Clear() override { mTexture = nullptr; }

protected:
    void Awake() override;

    /// The overlay would outlive the scene.
    void OnDestroy() override;

private:
    /// Hears from the screen for its owner, which as a singleton cannot be a CameraEffect itself.
    class Hook : public CameraEffect
    {
    public:
        Handle<CaptureScreenshot> owner;

        void OnPostRender() override;
    };

    void Capture();
    Routine<> EndLater();
    void End();

    bool mIsPending = false;
    std::shared_ptr<Texture> mTexture;
    Handle<SceneObject> mOverlay;
};

} // namespace brigade
