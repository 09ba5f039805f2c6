/*
 * Draws the casters' depth in two layers. Update has Classify sort the casters, redraws the still
 * layer only if its hash, the view or the size has changed, and then, if something moves, copies
 * that layer and draws the moving casters over the copy. Bind must follow Update, as it chooses
 * the map by the casters that Update left. The casters point into the caller's drawables; the next
 * frame reads only how many there were.
 */
#include "screen/ShadowMap.h"

#include "platform/render/Renderer.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr std::string_view ShadowVertexCode = R"(
layout(location = 0) in vec3 position;
layout(location = 5) in mat4x3 placement;
uniform mat4 viewProjection;
void main() { gl_Position = viewProjection * vec4(placement * vec4(position, 1.0), 1.0); }
)";

// The results are added up, so the order of the casters does not matter. Unscrambled, the ids 1
// and 4 would give the same sum as 2 and 3.
std::uint64_t Scramble(std::uint64_t number)
{
    number *= 0x9E3779B97F4A7C15;
    return (number ^ number >> 31) * 0xBF58476D1CE4E5B9;
}

} // namespace

ShadowMap::ShadowMap(MeshDrawer& meshes) : mMeshes(meshes), mProgram(ShadowVertexCode, "void main() {}")
{
}

void ShadowMap::Update(std::span<const Drawable> drawables, const View& view, int size)
{
    const std::uint64_t hash = Classify(drawables, view);
    // The comparison needs the old values, so it comes before they are overwritten.
    const bool isStale = hash != mStillHash || view != mView || size != mSize;
    mStillHash = hash;
    mView = view;
    // Allocate reads mSize, which must be new by now. A new size also makes the still layer stale,
    // so its undefined contents are cleared below.
    if (std::exchange(mSize, size) != size)
    {
        Allocate(mStill);
        Allocate(mMoving);
    }

    glViewport(0, 0, size, size);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    mProgram.Use();
    glUniformMatrix4fv(mProgram.Uniform("viewProjection"), 1, GL_TRUE, view.ViewProjection().m[0].data());

    glBindFramebuffer(GL_FRAMEBUFFER, mStill.framebuffer.Name());
    if (isStale)
    {
        glClear(GL_DEPTH_BUFFER_BIT);
        Draw(mStill.casters);
    }
    if (!mMoving.casters.empty())
    {
        // Only the drawing side is rebound; the still framebuffer stays bound for reading and is
        // the source of the copy. The copy covers the whole map, so nothing has to be cleared.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mMoving.framebuffer.Name());
        glBlitFramebuffer(0, 0, size, size, 0, 0, size, size, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
        Draw(mMoving.casters);
    }
}

std::uint64_t ShadowMap::Classify(std::span<const Drawable> drawables, const View& view)
{
    // Each admission to the still layer has it drawn again, so they are made together, now and then; but at once when
    // a whole scene is new.
    constexpr int Patience = 60;
    // These are the counts of the last frame, so they are read before the lists are cleared. With
    // 10 moving and 3 still, a caster needs one unchanged frame instead of 60.
    const bool isNewScene = mMoving.casters.size() > mStill.casters.size();
    const bool admits = isNewScene || ++mFrame % Patience == 0;
    const int neededFrames = isNewScene ? 1 : Patience;

    mStill.casters.clear();
    mMoving.casters.clear();
    std::uint64_t hash = 0;
    for (const Drawable& drawable : drawables)
    {
        if (!drawable.castsShadow || !view.SeesLayer(drawable.layer) ||
            !view.Touches(drawable.bounds.centre, drawable.bounds.radius))
            continue;

        Renderer::ShadowRecord& record = drawable.renderer->shadowRecord;
        const Mesh& mesh = *drawable.mesh;
        // A changed placement or mesh starts the record anew and puts the caster in the moving
        // layer. Its id then drops out of the hash, so the still layer is redrawn without it.
        if (record.placement != drawable.placement || record.mesh != mesh.ResourceId() ||
            record.revision != mesh.Revision())
            record = {drawable.placement, mesh.ResourceId(), mesh.Revision()};
        else if (!record.isCached)
            record.isCached = ++record.stillFrames >= neededFrames && admits;

        (record.isCached ? mStill : mMoving).casters.push_back(&drawable);
        hash += record.isCached ? Scramble(drawable.renderer->InstanceId()) : 0;
    }
    return hash;
}

void ShadowMap::Allocate(Layer& layer) const
{
    glBindTexture(GL_TEXTURE_2D, layer.depth.Name());
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, mSize, mSize, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // With this mode a lookup returns the result of a depth comparison, as the shader's
    // sampler2DShadow requires.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, layer.depth.Name(), 0);
}

void ShadowMap::Draw(std::vector<const Drawable*>& casters)
{
    // Mirroring reverses the winding of triangles, which matters to culling, so mirrored casters
    // form runs of their own.
    const auto key = [](const Drawable* caster) { return std::pair(caster->mesh, caster->placement.Mirrors()); };
    std::ranges::sort(casters, {}, key);
    mMeshes.Upload(casters);
    // Each run of equal keys is one draw: the meshes A, A, B give a draw of 2 from index 0 and of
    // 1 from index 2. The upload comes after the sort because these indices refer to the sorted
    // order.
    for (std::size_t first = 0, end = 0; first < casters.size(); first = end)
    {
        while (end < casters.size() && key(casters[end]) == key(casters[first]))
            ++end;
        mMeshes.Draw(*casters[first], first, end - first);
    }
}

void ShadowMap::Bind(int unit)
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, (mMoving.casters.empty() ? mStill : mMoving).depth.Name());
}

} // namespace brigade
