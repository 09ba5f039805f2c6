#pragma once

#include "platform/render/Camera.h"
#include "platform/render/CameraEffect.h"
#include "platform/render/Graphics.h"
#include "screen/Blitter.h"
#include "screen/MeshPass.h"
#include "screen/ParticlePass.h"
#include "screen/QualityGovernor.h"
#include "screen/ShadowMap.h"
#include "screen/UiPass.h"

#include <memory>
#include <optional>
#include <vector>

namespace brigade
{

/// Draws what the cameras see. It is the Graphics while it lives.
class SceneRenderer : public Graphics
{
public:
    explicit SceneRenderer(TextureCache& textures);

    /// Takes the size of the window.
    void Resize(int width, int height);

    /// Draws new icons, the shadows, and the cameras that have a target or clear the screen. Leaves the window's
    /// framebuffer bound.
    void DrawScene(const Quality& quality);

    /// Draws the user interface, over it the cameras that only clear the depth, and completes the frame.
    void DrawOverlays();

    void Blit(const Texture& source, RenderTexture& destination, const Material* material, int pass) override;
    void Clear(RenderTexture* target, Color color) override;
    void ReadPixels(const RenderTexture* source, Texture& into) override;
    void Render(const Camera& camera, const Shader& replacement) override;

private:
    /// Null stands for the window.
    void BindTarget(const RenderTexture* target);

    void FindCameras();
    void DrawNewIcons();

    /// Lists what there is to draw, with fewer sides where the quality asks for it.
    void CollectDrawables();
    void UpdateLighting();
    void DrawToScreen(const Camera& camera);
    void DrawToTexture(const Camera& camera);
    void DrawView(const Camera& camera, RenderTexture& target, std::optional<Surface> replacement = std::nullopt);
    void DrawPasses(const Camera& camera, std::optional<Surface> replacement);

    /// Lists the running effects of a camera in mEffects.
    void FindEffects(const Camera& camera);

    /// Passes a picture through mEffects.
    std::shared_ptr<RenderTexture> ApplyEffects(std::shared_ptr<RenderTexture> picture);

    TextureCache& mTextures;
    MeshDrawer mMeshes;
    MeshPass mMeshPass{mMeshes, mTextures};
    ParticlePass mParticlePass{mTextures};
    ShadowMap mShadows{mMeshes};
    Blitter mBlitter{mTextures};
    UiPass mUiPass{mTextures};

    int mWidth = 1;
    int mHeight = 1;
    Quality mQuality = QualityGovernor::Levels[0];
    SurfacePrograms::Lighting mLighting;
    std::vector<Drawable> mDrawables;
    bool mAreDrawablesStale = true; ///< the game's code has run since they were collected
    std::vector<Handle<Camera>> mCameras;
    std::vector<View> mViews; ///< theirs
    std::vector<Handle<CameraEffect>> mEffects;
    ScopedPlug<Graphics> mPlug{*this};
};

} // namespace brigade
