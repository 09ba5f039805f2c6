/*
 * Draws a frame, from the choice of cameras down to the passes. DrawScene prepares icons, cameras,
 * drawables and light, then draws the cameras with textures and one for the screen; DrawOverlays
 * must follow, as it draws over that picture and ends the frame. DrawView wraps the passes in a
 * target, and ApplyEffects leads the result through the effects. These run the game's code, which
 * may destroy objects or draw by itself, so cameras and effects are kept as handles, and the
 * drawables are marked stale after an effect has run on a picture.
 */
#include "screen/SceneRenderer.h"

#include "core/Console.h"
#include "platform/device/Application.h"
#include "platform/render/ModelIcon.h"

#include <algorithm>
#include <cmath>
#include <exception>

namespace brigade
{

namespace
{

bool IsRunning(const Component& component)
{
    return component.IsAlive() && component.IsActiveAndEnabled();
}

// Such a camera keeps the colours that are there and draws over them.
bool IsOverlay(const Camera& camera)
{
    return !camera.targetTexture && camera.clearFlags == CameraClearFlags::Depth;
}

void ClearFramebuffer(Color color, GLbitfield buffers)
{
    // Targets hold colours multiplied by their alpha: red at half opacity is cleared to (0.5, 0,
    // 0, 0.5).
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(buffers);
}

// The stencil goes with the depth because the outlines rely on finding it at 0.
constexpr GLbitfield DepthBuffers = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;

/// An exception ends only that one call of the game's code.
template <class Call>
void CallEffect(const Handle<CameraEffect>& effect, const Call& call)
{
    try
    {
        if (effect)
            call(*effect);
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, std::string("A camera effect failed: ") + error.what());
    }
}

} // namespace

SceneRenderer::SceneRenderer(TextureCache& textures) : mTextures(textures)
{
}

void SceneRenderer::Resize(int width, int height)
{
    mWidth = width;
    mHeight = height;
}

void SceneRenderer::DrawScene(const Quality& quality)
{
    mQuality = quality;
    DrawNewIcons();
    // The order matters: the level of detail depends on the cameras, and the shadows on both
    // cameras and drawables.
    FindCameras();
    CollectDrawables();
    UpdateLighting();

    // Textures first: the other cameras may see them.
    for (const Handle<Camera>& camera : mCameras)
        if (camera && camera->targetTexture)
            DrawToTexture(*camera);

    // Of those that clear the screen, the last would cover the others.
    const auto last = std::find_if(mCameras.rbegin(), mCameras.rend(),
                                   [](const Handle<Camera>& camera)
                                   { return camera && !camera->targetTexture && !IsOverlay(*camera); });
    // Without such a camera the screen turns black, rather than keep an old picture.
    if (last != mCameras.rend())
        DrawToScreen(**last);
    else
        Clear(nullptr, {0, 0, 0, 1});
}

void SceneRenderer::DrawOverlays()
{
    // The canvases lie over the scene but under the overlay cameras.
    mUiPass.DrawCanvases(mWidth, mHeight);
    for (const Handle<Camera>& camera : mCameras)
    {
        if (!camera || !IsOverlay(*camera))
            continue;
        BindTarget(nullptr);
        DrawPasses(*camera, std::nullopt);
    }
    for (const Handle<Camera>& camera : mCameras)
    {
        if (!camera)
            continue;
        // Cameras that were not drawn, as another covers them, get this call too.
        FindEffects(*camera);
        for (const Handle<CameraEffect>& effect : mEffects)
            CallEffect(effect, [](CameraEffect& running) { running.OnPostRender(); });
    }

    mAreDrawablesStale = true;
    RenderTexture::FreeUnusedTemporaries();
    mTextures.FreeUnused();
    mMeshes.FreeUnused();
    mBlitter.FreeUnused();
    BindTarget(nullptr);
}

void SceneRenderer::FindCameras()
{
    mCameras.clear();
    for (Camera* const camera : Camera::All())
        if (IsRunning(*camera))
            mCameras.emplace_back(camera);
    // The id decides between equal depths, so that the order is the same in each frame.
    std::ranges::sort(mCameras, {},
                      [](const Handle<Camera>& camera) { return std::pair(camera->depth, camera->InstanceId()); });
}

void SceneRenderer::FindEffects(const Camera& camera)
{
    mEffects.clear();
    for (CameraEffect* const effect : CameraEffect::All())
        if (IsRunning(*effect) && &effect->Object() == &camera.Object())
            mEffects.emplace_back(effect);
    std::ranges::sort(mEffects, {}, [](const Handle<CameraEffect>& effect) { return effect->InstanceId(); });
}

void SceneRenderer::DrawNewIcons()
{
    for (const ModelIcon* const icon : ModelIcon::All())
    {
        // An icon is drawn once. One without a mesh becomes a transparent picture.
        if (mTextures.Contains(*icon))
            continue;
        RenderTarget& target = mTextures.TargetOf(*icon);
        // The icon stays as it is now, so it gets the full samples whatever the current quality.
        target.BeginScene(QualityGovernor::Levels[0].samples);
        ClearFramebuffer({0, 0, 0, 0}, GL_COLOR_BUFFER_BIT | DepthBuffers);
        if (icon->mesh && !icon->mesh->Indices().empty())
        {
            Drawable drawable;
            drawable.mesh = icon->mesh.get();
            drawable.material = Material::Default().get();
            drawable.bounds = icon->mesh->Bounds();
            drawable.isBlended = icon->mesh->IsTranslucent();
            mMeshPass.Draw({&drawable, 1}, View::Around(*icon->mesh, icon->pitch), {});
        }
        target.EndScene();
        mTextures.FreeTarget(*icon);
        // The mipmaps are made from the bound texture, and only after EndScene does it hold the
        // picture.
        mTextures.Bind(icon);
        glGenerateMipmap(GL_TEXTURE_2D);
    }
}

void SceneRenderer::CollectDrawables()
{
    mAreDrawablesStale = false;
    Drawable::Collect(mDrawables);
    if (!mQuality.hasLowDetail)
        return;

    mViews.clear();
    for (const Handle<Camera>& camera : mCameras)
        if (camera)
            mViews.push_back(View::Of(*camera));
    // One list serves all cameras, so a single view that sees the mesh from nearby keeps it in
    // full detail. Views that leave out its layer have no say.
    for (Drawable& drawable : mDrawables)
        if (std::ranges::all_of(mViews, [&](const View& view)
                                { return !view.SeesLayer(drawable.layer) || view.IsFar(drawable.bounds.centre); }))
            drawable.mesh = &drawable.mesh->LowDetail();
}

void SceneRenderer::UpdateLighting()
{
    // Starts from nothing, so that no shadow view of an earlier frame remains when the sun or its
    // shadows are gone.
    mLighting = {};
    const Light* const sun = Light::Sun();
    if (!sun)
        return;
    mLighting.colors = *sun;
    mLighting.direction = sun->GetTransform().Forward();
    mLighting.floorShade = sun->floorShade;
    if (sun->shadows == LightShadows::None)
        return;

    // What no camera sees casts no shadow.
    View view = View::Of(*sun);
    // The masks are joined: cameras with the layers 01 and 10 give 11. Overlay cameras add none.
    view.cullingMask = 0;
    for (const Handle<Camera>& camera : mCameras)
        view.cullingMask |= IsOverlay(*camera) ? 0 : camera->cullingMask;
    mShadows.Update(mDrawables, view, mQuality.shadowSize);
    // DrawPasses takes a view here as the sign that there is a shadow map to bind.
    mLighting.shadowView = &mShadows.GetView();
    mLighting.shadowTaps = sun->shadows == LightShadows::Soft ? mQuality.shadowTaps : 1;
}

void SceneRenderer::DrawToScreen(const Camera& camera)
{
    float scale = mQuality.resolution;
    // The stricter limit wins. On a screen 2400 wide, a maximum of 1200 gives 0.5, which is below
    // a resolution of 0.75, and the picture becomes 1200 wide. The height takes the same scale, to
    // keep the proportions.
    if (Application::maxRenderWidth > 0)
        scale = std::min(scale, static_cast<float>(Application::maxRenderWidth) / mWidth);
    auto picture = RenderTexture::GetTemporary(std::lround(mWidth * scale), std::lround(mHeight * scale));
    DrawView(camera, *picture);
    // Read before the effects run, since their code may destroy the camera.
    const float vignette = camera.vignette;
    FindEffects(camera);
    picture = ApplyEffects(std::move(picture));
    BindTarget(nullptr);
    mBlitter.Copy(*picture, vignette, mQuality.smoothsEdges);
}

void SceneRenderer::DrawToTexture(const Camera& camera)
{
    // A copy for the same reason: the camera may be gone, or have another target, once the effects
    // have run.
    const auto target = camera.targetTexture;
    DrawView(camera, *target);
    FindEffects(camera);
    // When no effect made a new picture, the result is already in place.
    if (const auto picture = ApplyEffects(target); picture != target)
        Blit(*picture, *target, nullptr, 0);
}

void SceneRenderer::DrawView(const Camera& camera, RenderTexture& target, std::optional<Surface> replacement)
{
    const bool clears = camera.clearFlags == CameraClearFlags::Color;
    RenderTarget& framebuffers = mTextures.TargetOf(target);
    // The multisampled framebuffer does not hold what the texture holds, so a camera that does not
    // clear must draw into the texture itself.
    framebuffers.BeginScene(clears && !replacement ? mQuality.samples : 0);
    if (clears)
        ClearFramebuffer(camera.backgroundColor, GL_COLOR_BUFFER_BIT);
    DrawPasses(camera, replacement);
    framebuffers.EndScene();
}

void SceneRenderer::DrawPasses(const Camera& camera, std::optional<Surface> replacement)
{
    // Code of the game ran since the list was made, and may have moved or removed what it refers
    // to.
    if (mAreDrawablesStale)
        CollectDrawables();
    // Each camera starts with fresh depth, so an overlay is never hidden by the scene below it.
    glClear(DepthBuffers);
    if (mLighting.shadowView)
        mShadows.Bind(SurfacePrograms::ShadowUnit);

    const View view = View::Of(camera);
    mMeshPass.Draw(mDrawables, view, mLighting, replacement);
    // A replacement concerns meshes alone; labels and particles stay out of the picture.
    if (replacement)
        return;
    mUiPass.DrawWorldLabels(view);
    mParticlePass.Draw(view);
}

std::shared_ptr<RenderTexture> SceneRenderer::ApplyEffects(std::shared_ptr<RenderTexture> picture)
{
    // An effect that returns false or throws is passed over: if the second of three does, the
    // third receives the result of the first. An effect may call Render meanwhile, which leaves
    // mEffects as it is, so this loop stays valid.
    for (const Handle<CameraEffect>& effect : mEffects)
    {
        auto next = RenderTexture::GetTemporary(picture->Width(), picture->Height());
        CallEffect(effect,
                   [&](CameraEffect& running)
                   {
                       if (running.OnRenderImage(*picture, *next))
                           picture = next;
                   });
        // Outside of the call, so that it also happens after an exception.
        mAreDrawablesStale = true;
    }
    return picture;
}

void SceneRenderer::BindTarget(const RenderTexture* target)
{
    if (target)
        return mTextures.TargetOf(*target).Bind();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, mWidth, mHeight);
}

void SceneRenderer::Blit(const Texture& source, RenderTexture& destination, const Material* material, int pass)
{
    BindTarget(&destination);
    if (material)
        mBlitter.Apply(source, *material, pass);
    else
        mBlitter.Copy(source);
}

void SceneRenderer::Clear(RenderTexture* target, Color color)
{
    BindTarget(target);
    ClearFramebuffer(color, GL_COLOR_BUFFER_BIT | DepthBuffers);
}

void SceneRenderer::ReadPixels(const RenderTexture* source, Texture& into)
{
    // A texture without pixels in memory has no room for the result.
    if (into.Pixels().empty())
        return;
    BindTarget(source);
    // Rows are written at the width of the texture even when fewer pixels are read: from a source
    // 100 wide into a texture 256 wide, each row starts 256 pixels after the last. The reset below
    // keeps this from affecting other reads.
    glPixelStorei(GL_PACK_ROW_LENGTH, into.Width());
    glReadPixels(0, 0, std::min(into.Width(), source ? source->Width() : mWidth),
                 std::min(into.Height(), source ? source->Height() : mHeight), GL_RGBA, GL_UNSIGNED_BYTE,
                 into.Pixels().data());
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);

    // Undoes the multiplication by alpha: (0.25, 0, 0, 0.5) becomes (0.5, 0, 0, 0.5). Pixels with
    // alpha 0 are left alone, as they cannot be divided. The screen counts as opaque.
    for (Color32& pixel : into.Pixels())
    {
        if (!source)
            pixel.a = 255;
        else if (const Color color = pixel.ToColor(); color.a > 0)
            pixel = Color32::Of({color.r / color.a, color.g / color.a, color.b / color.a, color.a});
    }
    into.Apply();
}

// For a camera with a target texture, which is used without a check. No effects are applied.
void SceneRenderer::Render(const Camera& camera, const Shader& replacement)
{
    mAreDrawablesStale = true;
    DrawView(camera, *camera.targetTexture, replacement.GetSurface());
}

} // namespace brigade
