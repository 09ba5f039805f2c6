#pragma once

#include "screen/MeshDrawer.h"
#include "screen/SurfacePrograms.h"
#include "screen/TextureCache.h"

#include <optional>
#include <span>
#include <vector>

namespace brigade
{

/// Draws the meshes that a view sees into the bound framebuffer: the solid ones, a call for each mesh and material;
/// then the blended ones from the back to the front; then the outlines.
class MeshPass
{
public:
    MeshPass(MeshDrawer& meshes, TextureCache& textures) : mMeshes(meshes), mTextures(textures) {}

    /// With a replacement, all are drawn with that surface.
    void Draw(std::span<const Drawable> drawables, const View& view, const SurfacePrograms::Lighting& lighting,
              std::optional<Surface> replacement = std::nullopt);

private:
    void Select(std::span<const Drawable> drawables, const View& view);
    void DrawRun(std::size_t first, std::size_t count, Surface surface, int shadowTaps);
    void DrawOutlines();

    MeshDrawer& mMeshes;
    TextureCache& mTextures;
    SurfacePrograms mPrograms;
    std::vector<const Drawable*> mVisible;
    std::vector<const Drawable*> mBlended;
};

} // namespace brigade
