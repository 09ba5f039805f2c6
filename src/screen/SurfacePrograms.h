#pragma once

#include "platform/render/Light.h"
#include "platform/render/Shader.h"
#include "screen/GlProgram.h"
#include "screen/View.h"

#include <compare>
#include <map>

namespace brigade
{

/// The programs that draw meshes. Each variant holds only the code that it needs, and is compiled on first use.
class SurfacePrograms
{
public:
    static constexpr int ShadowUnit = 1; ///< the texture unit of the shadow map; the main texture has unit 0

    struct Variant
    {
        Surface surface = Surface::Lit; ///< Outline draws the hull around a mesh, not the mesh
        int shadowTaps = 0;
        unsigned patterns = 0; ///< a bit for each Pattern
        bool isTextured = false;
        bool isCut = false;

        auto operator<=>(const Variant&) const = default;
    };

    /// What lights a pass.
    struct Lighting
    {
        Daylight colors;
        Vector3 direction = Daylight::DefaultDirection;
        const View* shadowView = nullptr; ///< null for no shadows
        int shadowTaps = 0;
        float floorShade = 0; ///< by how much the ambient light fails towards the floor
    };

    /// Sets what all draws of a pass share.
    void BeginPass(const View& view, const Lighting& lighting);

    const GlProgram& Use(const Variant& variant);

private:
    std::map<Variant, GlProgram> mPrograms;
    GlBuffer mPassUniforms;
};

} // namespace brigade
