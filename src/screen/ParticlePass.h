#pragma once

#include "platform/render/ParticleSystem.h"
#include "screen/GlProgram.h"
#include "screen/TextureCache.h"
#include "screen/View.h"

#include <vector>

namespace brigade
{

/// Draws the particles that a view sees over its meshes: one call, and one more for each change of texture.
class ParticlePass
{
public:
    explicit ParticlePass(TextureCache& textures);

    void Draw(const View& view);

private:
    struct Instance
    {
        ParticleQuad quad;
        float shape;   ///< a ParticleShape
        float opacity; ///< 0 for one that only brightens
    };

    void Flush(const Texture* texture);

    TextureCache& mTextures;
    GlProgram mProgram;
    GlVertexArray mLayout;
    GlBuffer mBuffer;
    std::vector<const ParticleSystem*> mSystems;
    std::vector<ParticleQuad> mQuads;
    std::vector<Instance> mInstances;
};

} // namespace brigade
