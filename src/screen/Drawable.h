#pragma once

#include "platform/render/Material.h"
#include "platform/render/Mesh.h"

#include <vector>

namespace brigade
{

class Renderer;

/// One mesh in one material, as it stands in this frame.
struct Drawable
{
    Renderer* renderer = nullptr; ///< null for the mesh of an icon
    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    const MaterialPropertyBlock* overrides = nullptr; ///< null unless there are others than the colour
    Affine placement;
    Color color;
    Mesh::Sphere bounds; ///< in the world
    int layer = 0;
    bool isBlended = false;
    bool castsShadow = false;
    bool receivesShadow = false;

    /// Replaces the list by what the running renderers show.
    static void Collect(std::vector<Drawable>& drawables);

    /// The value that holds for it; one that nobody has set is 0.
    const MaterialPropertyBlock::Entry& Property(PropertyId property) const;
};

} // namespace brigade
