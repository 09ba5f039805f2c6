/*
 * Turns the active renderers into a flat list with one entry for each mesh and material pair.
 * Collect fills the fields that a renderer's entries share once, then sets those that depend on
 * the material and stores a copy. The entries point to meshes, materials and property blocks
 * without owning them, so the list must not outlive those.
 */
#include "screen/Drawable.h"

#include "platform/render/Renderer.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <cmath>

namespace brigade
{

void Drawable::Collect(std::vector<Drawable>& drawables)
{
    static const PropertyId colorId = "_Color";
    static const PropertyId tintId = "_TintColor";

    drawables.clear();
    for (Renderer* const renderer : Renderer::All())
    {
        const Mesh* const mesh =
            renderer->IsActiveAndEnabled() && renderer->IsAlive() ? renderer->PrepareMesh() : nullptr;
        if (!mesh || mesh->Indices().empty())
            continue;

        Drawable drawable;
        drawable.renderer = renderer;
        drawable.mesh = mesh;
        drawable.layer = renderer->Object().Layer();
        drawable.receivesShadow = renderer->receiveShadows;
        const Affine& at = drawable.placement = renderer->GetTransform().LocalToWorld();
        // The longest axis scales the radius: lengths of 1, 3 and 2 give 3.
        const float scale = std::sqrt(std::max({Dot(at.x, at.x), Dot(at.y, at.y), Dot(at.z, at.z)}));
        drawable.bounds = {at.Point(mesh->Bounds().centre), mesh->Bounds().radius * scale};

        // What is nowhere cannot be sorted.
        if (!std::isfinite(Dot(drawable.bounds.centre, drawable.bounds.centre) + drawable.bounds.radius))
            continue;

        const MaterialPropertyBlock& block = renderer->PropertyBlock();
        const auto* const ownColor = block.Find(colorId);
        // The colour has a field of its own, so a block that holds nothing else leaves this null.
        drawable.overrides = block.Entries().size() > (ownColor ? 1u : 0u) ? &block : nullptr;

        bool mayCastShadow = renderer->castShadows;
        for (const auto& material : renderer->SharedMaterials())
        {
            // Must come before the calls of Property, which read the material.
            drawable.material = material ? material.get() : &Material::StandIn();
            drawable.color = (ownColor ? *ownColor : drawable.Property(colorId)).value;
            const Surface surface = drawable.material->GetShader().GetSurface();
            const bool isSolid = surface != Surface::Unlit && surface != Surface::Additive &&
                                 drawable.color.a * drawable.Property(tintId).value.a >= 1;
            drawable.isBlended = !isSolid || mesh->IsTranslucent();
            // The exchange runs only for a solid material, so the first solid one takes the
            // renderer's single shadow: glass, wood, wood gives false, true, false.
            drawable.castsShadow = isSolid && std::exchange(mayCastShadow, false);
            drawables.push_back(drawable);
        }
    }
}

// A colour that is the block's only entry is not found here; the color field has it.
const MaterialPropertyBlock::Entry& Drawable::Property(PropertyId property) const
{
    const auto* const own = overrides ? overrides->Find(property) : nullptr;
    return own ? *own : material->Get(property);
}

} // namespace brigade
