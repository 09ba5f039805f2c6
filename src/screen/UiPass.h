#pragma once

#include "platform/ui/UiDrawList.h"
#include "screen/GlProgram.h"
#include "screen/TextureCache.h"
#include "screen/View.h"

#include <map>

namespace brigade
{

/// Draws the canvases and the labels of the 3D scene: instanced quads, one draw call for each run of one texture.
/// Without a graphics card it is one for each run of one kind, with a shader variant for each.
class UiPass
{
public:
    explicit UiPass(TextureCache& textures);

    /// Draws over the bound framebuffer, which has the size of the screen.
    void DrawCanvases(int width, int height);

    /// Draws those that a view sees, behind what is nearer in the depth buffer.
    void DrawWorldLabels(const View& view);

private:
    /// Draws mList. `plane` is the space of its quads within that of `viewProjection`.
    void Submit(const Matrix4x4& viewProjection, const Affine& plane);

    void BindAtlas();

    /// Uses the shader variant of a kind of quads, compiled on first use, and gives it the space of the pass.
    void UseVariant(int kind, const Matrix4x4& viewProjection, const Affine& plane);

    TextureCache& mTextures;
    std::map<int, GlProgram> mVariants;
    GlVertexArray mLayout;
    GlBuffer mQuads;
    UiDrawList mList;

    GlTexture mAtlas;
    int mAtlasGeneration = 0;
    int mAtlasVersion = -1;
    int mAtlasRowsDone = 0; ///< uploaded, and never to change in this generation
};

} // namespace brigade
