#pragma once

#include "screen/Drawable.h"
#include "screen/Gl.h"
#include "screen/ResourceMap.h"

#include <span>
#include <vector>

namespace brigade
{

/// Keeps the meshes on the graphics card and draws instances of them with the program in use.
class MeshDrawer
{
public:
    /// Sends the places and colours of the drawables of a pass.
    void Upload(std::span<const Drawable* const> drawables);

    /// Draws a run of those in one call. They share the mesh of the first, and whether they are mirrored.
    void Draw(const Drawable& first, std::size_t index, std::size_t count);

    void FreeUnused() { mCopies.FreeUnused(); }

private:
    struct Instance
    {
        Affine placement;
        Color color;
    };

    struct Copy
    {
        GlVertexArray layout;
        GlBuffer vertices;
        GlBuffer indices;
        std::uint64_t revision = 0;
    };

    void Bind(const Mesh& mesh);

    ResourceMap<Copy> mCopies;
    std::vector<Instance> mInstances;
    GlBuffer mInstanceBuffer;
    std::size_t mUnflushedTriangles = 0;
};

} // namespace brigade
