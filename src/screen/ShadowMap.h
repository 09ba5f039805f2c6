#pragma once

#include "screen/GlProgram.h"
#include "screen/MeshDrawer.h"
#include "screen/View.h"

#include <cstdint>
#include <span>
#include <vector>

namespace brigade
{

/// The depth of the scene as the sun sees it. What stands still is kept in a map of its own, which is drawn again only
/// when that changes; each frame draws what moves over a copy of it.
class ShadowMap
{
public:
    explicit ShadowMap(MeshDrawer& meshes);

    /// Brings the map up to date, at so many texels a side.
    void Update(std::span<const Drawable> drawables, const View& view, int size);

    /// Binds the map to a texture unit.
    void Bind(int unit);

    const View& GetView() const { return mView; }

private:
    struct Layer
    {
        GlTexture depth;
        GlFramebuffer framebuffer;
        std::vector<const Drawable*> casters;
    };

    /// Sorts the casters into the two layers, and returns a hash of those that stand still.
    std::uint64_t Classify(std::span<const Drawable> drawables, const View& view);

    void Allocate(Layer& layer) const;
    void Draw(std::vector<const Drawable*>& casters);

    MeshDrawer& mMeshes;
    GlProgram mProgram;
    Layer mStill;
    Layer mMoving;
    View mView;
    int mSize = 0;
    unsigned mFrame = 0;
    std::uint64_t mStillHash = 0;
};

} // namespace brigade
