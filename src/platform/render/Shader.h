#pragma once

#include "platform/assets/Asset.h"
#include "platform/render/GpuResource.h"
#include "platform/render/MaterialPropertyBlock.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The built-in ways to draw a mesh. Their names are those of the shaders.
enum class Surface
{
    Lit,
    Outline,  ///< lit, with "_OutlineColor" around its silhouette
    Unlit,    ///< blended by its opacity, and seen from both sides
    Additive, ///< likewise, but only brightens
    Flat,     ///< all white: for masks
    Depth     ///< black at the camera's near plane, white at its far plane
};

/// How a material is drawn. A ".shader" file holds either the name of a surface, or an image effect for Graphics::Blit:
/// fragment code in GLSL ES 3.0, in which each line "#pass" or "#pass blend" begins a pass. What stands before the
/// first is common to all.
class Shader : public Asset, public GpuResource
{
public:
    struct Pass
    {
        std::string code;
        bool blends = false; ///< over the destination, by its premultiplied opacity
    };

    /// The shader of a surface, by its name; null when there is none.
    static std::shared_ptr<Shader> Find(std::string_view name);

    /// Reads a file. Throws when it has no pass and names no surface.
    static std::shared_ptr<Shader> Parse(std::string_view text);

    /// What image effects take for the properties that their material lacks.
    static MaterialPropertyBlock& Globals();

    /// The name of its surface, or else the path of its file.
    std::string_view ShaderName() const;

    Surface GetSurface() const { return mSurface; }

    /// None for a surface.
    const std::vector<Pass>& Passes() const { return mPasses; }

private:
    Surface mSurface = Surface::Unlit;
    std::vector<Pass> mPasses;
};

} // namespace brigade
