#pragma once

#include "platform/render/Texture.h"
#include "screen/RenderTarget.h"
#include "screen/ResourceMap.h"

#include <optional>
#include <vector>

namespace brigade
{

/// The textures on the graphics card. There their colours are premultiplied by their opacity.
class TextureCache
{
public:
    /// Binds a texture to a unit, uploading it when it is new or has changed. Null stands for white.
    void Bind(const Texture* texture, int unit = 0, GLenum wrap = GL_CLAMP_TO_EDGE);

    /// The way to draw into a flat texture.
    RenderTarget& TargetOf(const Texture& texture);

    /// Frees the buffers through which a texture was drawn into; its picture stays.
    void FreeTarget(const Texture& texture) { mCopies[texture].target.reset(); }

    /// Whether it was bound or drawn into before.
    bool Contains(const Texture& texture) const { return mCopies.Contains(texture); }

    void FreeUnused() { mCopies.FreeUnused(); }

private:
    struct Copy
    {
        GlTexture name;
        std::uint64_t revision = 0;
        GLenum wrap = GL_NONE;
        std::optional<RenderTarget> target;
    };

    void Upload(const Texture& texture, GLenum kind);

    ResourceMap<Copy> mCopies;
    std::vector<Color32> mPremultiplied;
};

} // namespace brigade
