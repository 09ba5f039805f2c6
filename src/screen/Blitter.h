#pragma once

#include "platform/render/Material.h"
#include "screen/GlProgram.h"
#include "screen/TextureCache.h"

#include <map>
#include <string>

namespace brigade
{

/// Draws a texture over the whole of the bound framebuffer.
class Blitter
{
public:
    explicit Blitter(TextureCache& textures);

    /// As it is, but for corners that are darkened by so much, and edges that may be smoothed.
    void Copy(const Texture& source, float vignette = 0, bool smoothsEdges = false);

    /// Through a pass of an image effect. Where there is no such pass, or it does not compile, it is copied.
    void Apply(const Texture& source, const Material& material, int pass);

    void FreeUnused() { mEffects.FreeUnused(); }

private:
    /// The program of a pass, for the keywords that the material has now.
    const GlProgram& ProgramOf(const Material& material, int pass);

    void SetUniforms(const GlProgram& program, const Texture& source, const Material& material);
    void DrawTriangle(bool blends);

    TextureCache& mTextures;
    GlProgram mCopy;
    GlProgram mSmoothCopy;
    GlVertexArray mNoAttributes;
    ResourceMap<std::map<std::string, GlProgram>> mEffects; ///< by shader, and by the macros of the variant
    std::string mMacros;
};

} // namespace brigade
