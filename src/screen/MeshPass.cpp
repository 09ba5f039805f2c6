/*
 * Draws the meshes of one view in few calls. Draw selects and sorts the drawables, uploads their
 * instances in that order and joins neighbours of equal batch into runs; DrawRun chooses the
 * program, sets its values and has the run drawn. The outlines go through the same list again at
 * the end. Positions in mVisible double as indices into the instance buffer, so the list must not
 * change between the upload and the last call.
 */
#include "screen/MeshPass.h"

#include "platform/device/Application.h"
#include "platform/render/Renderer.h"

#include <algorithm>
#include <tuple>

namespace brigade
{

namespace
{

/// The level of detail of shaders that draw planks, bricks and the like.
constexpr int PatternLod = 400;

struct SurfaceProperties
{
    PropertyId mainTexture = "_MainTex", tint = "_TintColor", emission = "_EmissionColor", gloss = "_Gloss",
               glow = "_Glow", cover = "_Cover", cutoff = "_Cutoff", outlineColor = "_OutlineColor",
               outlineWidth = "_OutlineWidth";
};

/// Equal for the drawables that one call can draw.
auto BatchOf(const Drawable& drawable)
{
    // Mirroring belongs here because the front face is set once for each call; shadows and
    // blending because they choose the program and the state.
    return std::tuple(drawable.mesh, drawable.material, drawable.overrides, drawable.receivesShadow, drawable.isBlended,
                      drawable.placement.Mirrors());
}

/// Small meshes come first: they hide the large ones, floors and walls, whose pixels then need no shading.
bool IsSolidBefore(const Drawable* a, const Drawable* b)
{
    // The id separates meshes of equal radius, so that the instances of one mesh stay together and
    // can share a call.
    if (a->mesh != b->mesh)
        return std::pair(a->mesh->Bounds().radius, a->mesh->ResourceId()) <
               std::pair(b->mesh->Bounds().radius, b->mesh->ResourceId());
    if (a->material != b->material || a->overrides != b->overrides || a->receivesShadow != b->receivesShadow)
        return std::tie(a->material, a->overrides, a->receivesShadow) <
               std::tie(b->material, b->overrides, b->receivesShadow);
    return a < b;
}

/// The default is not in the materials, or each would give its labels an outline.
float OutlineWidthOf(const Drawable& drawable, PropertyId property)
{
    constexpr float DefaultWidth = 0.05f;
    const MaterialPropertyBlock::Entry& width = drawable.Property(property);
    // The entry that comes back has another id when nothing sets this property.
    return width.id == property.id ? width.value.r : DefaultWidth;
}

Surface SurfaceOf(const Drawable& drawable)
{
    return drawable.material->GetShader().GetSurface();
}

} // namespace

void MeshPass::Select(std::span<const Drawable> drawables, const View& view)
{
    mVisible.clear();
    mBlended.clear();
    for (const Drawable& drawable : drawables)
    {
        // A renderer's further materials lie over its first.
        const bool isCoat = &drawable != drawables.data() && (&drawable - 1)->renderer == drawable.renderer;
        // The coat is found by the neighbour in the array, not by what was selected, so it stays a
        // coat when its first material is left out. Even an opaque coat joins the blended list, to
        // be drawn after the solid meshes.
        if (view.SeesLayer(drawable.layer) && view.Touches(drawable.bounds.centre, drawable.bounds.radius))
            (drawable.isBlended || isCoat ? mBlended : mVisible).push_back(&drawable);
    }

    std::ranges::sort(mVisible, IsSolidBefore);
    std::ranges::sort(mBlended, {},
                      [&](const Drawable* drawable)
                      {
                          // The negated depth puts the farthest first: depths of 3 and 10 become
                          // -3 and -10, and -10 sorts before. The address settles ties, so that
                          // equal drawables keep their order in the array.
                          return std::tuple(drawable->renderer ? drawable->renderer->sortingOrder : 0,
                                            drawable->material->renderQueue, -view.Seen(drawable->bounds.centre).z,
                                            drawable);
                      });
    mVisible.insert(mVisible.end(), mBlended.begin(), mBlended.end());
}

void MeshPass::Draw(std::span<const Drawable> drawables, const View& view, const SurfacePrograms::Lighting& lighting,
                    std::optional<Surface> replacement)
{
    Select(drawables, view);
    if (mVisible.empty())
        return;
    mMeshes.Upload(mVisible);
    mPrograms.BeginPass(view, lighting);
    glEnable(GL_DEPTH_TEST);
    // A coat has the same depth as the surface below it, and GL_LESS would reject it.
    glDepthFunc(GL_LEQUAL);
    // Colours count as already multiplied by their alpha. One with alpha 0 is thus added to the
    // picture.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    for (std::size_t first = 0, end = 0; first < mVisible.size(); first = end)
    {
        const Drawable& drawable = *mVisible[first];
        // The first drawable matches itself, so each run has at least one member. Batches A, A, B
        // give the runs 0 to 2 and 2 to 3, with the end excluded.
        while (end < mVisible.size() && BatchOf(*mVisible[end]) == BatchOf(drawable))
            ++end;

        const Surface own = replacement.value_or(SurfaceOf(drawable));
        // The body of an outlined mesh is drawn lit here; its outline follows in DrawOutlines.
        const Surface surface = own == Surface::Outline ? Surface::Lit : own;
        const bool isSheet = surface == Surface::Unlit || surface == Surface::Additive;
        GlSwitch(GL_BLEND, drawable.isBlended || isSheet);
        GlSwitch(GL_CULL_FACE, !isSheet);
        // Sheets show both sides and hide nothing behind them. Other blended meshes do write their
        // depth.
        glDepthMask(!isSheet);
        DrawRun(first, end - first, surface, drawable.receivesShadow ? lighting.shadowTaps : 0);
    }
    if (!replacement)
        DrawOutlines();
    // glClear obeys this mask: left off, the next clear of the depth buffer would do nothing.
    glDepthMask(GL_TRUE);
}

void MeshPass::DrawRun(std::size_t first, std::size_t count, Surface surface, int shadowTaps)
{
    static const SurfaceProperties ids;
    // The first drawable speaks for the run, whose members share material and overrides.
    const Drawable& drawable = *mVisible[first];
    const auto value = [&](PropertyId id) { return drawable.Property(id).value; };
    const auto& main = drawable.Property(ids.mainTexture);
    const bool isLit = surface == Surface::Lit;
    const bool isPatterned = isLit && Application::maxShaderLod >= PatternLod;

    // Shadow taps and patterns are 0 for surfaces that are not lit, so that these do not ask for
    // variants that differ in nothing they use.
    const GlProgram& program =
        mPrograms.Use({surface, isLit ? shadowTaps : 0, isPatterned ? drawable.mesh->Patterns() : 0,
                       main.texture != nullptr, value(ids.cutoff).r > 0});
    program.Set("tint", value(ids.tint));
    program.Set("finish", {value(ids.gloss).r, value(ids.glow).r, value(ids.cover).r, value(ids.cutoff).r});
    program.Set("emission", value(surface == Surface::Outline ? ids.outlineColor : ids.emission));
    if (surface == Surface::Outline)
        glUniform1f(program.Uniform("outlineWidth"), OutlineWidthOf(drawable, ids.outlineWidth));
    if (main.texture)
    {
        mTextures.Bind(main.texture.get(), 0, main.texture->repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        program.Set("tiling", {main.textureScale.x, main.textureScale.y, main.textureOffset.x, main.textureOffset.y});
    }
    mMeshes.Draw(drawable, first, count);
}

// Works in two rounds over the outlined drawables: their shapes go into the stencil, then their
// hulls are drawn around those. The stencil must be 0 at the start.
void MeshPass::DrawOutlines()
{
    const auto isOutlined = [](const Drawable* drawable) { return SurfaceOf(*drawable) == Surface::Outline; };
    const auto drawAll = [&](Surface surface)
    {
        for (std::size_t i = 0; i < mVisible.size(); ++i)
            if (isOutlined(mVisible[i]))
                DrawRun(i, 1, surface, 0);
    };
    if (std::ranges::none_of(mVisible, isOutlined))
        return;

    // The stencil marks the silhouettes, hidden or not.
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_FALSE);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 1, 1);
    // The second GL_REPLACE is for a failed depth test, so hidden parts are marked too.
    glStencilOp(GL_KEEP, GL_REPLACE, GL_REPLACE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    drawAll(Surface::Flat);

    // Of the inflated hulls only what lies outside of them shows.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    // GL_REPLACE remains in force but now writes 0 over 0, so no hull disturbs the marks that the
    // next one needs.
    glStencilFunc(GL_EQUAL, 0, 1);
    drawAll(Surface::Outline);
    glDisable(GL_STENCIL_TEST);
}

} // namespace brigade
