/*
 * Holds a renderer's shared materials, makes copies of its own on demand and describes its fields.
 */
#include "platform/render/Renderer.h"

#include "platform/scene/Fields.h"

#include <algorithm>

namespace brigade
{

void Renderer::SetSharedMaterials(Materials materials)
{
    mMaterials = std::move(materials);
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material)
{
    // An empty list grows to one; the others stay.
    mMaterials.resize(std::max<std::size_t>(mMaterials.size(), 1));
    mMaterials[0] = std::move(material);
}

std::shared_ptr<Material> Renderer::OwnMaterial(int index)
{
    if (index < 0 || index >= std::ssize(mMaterials) || !mMaterials[index])
        return nullptr;
    // The copy is put in both lists, so a second call finds equal pointers and returns the same
    // one. A material set since then differs, and is copied anew.
    mOwnMaterials.resize(mMaterials.size());
    if (mOwnMaterials[index] != mMaterials[index])
        mOwnMaterials[index] = mMaterials[index] = std::make_shared<Material>(*mMaterials[index]);
    return mMaterials[index];
}

void Renderer::Describe(Fields& fields)
{
    fields("castShadows", castShadows);
    fields("receiveShadows", receiveShadows);
    fields("sortingOrder", sortingOrder);
    fields("materials", mMaterials);
    // A single "material" wins over "materials": the list is cut to one before it is read.
    if (fields.Has("material"))
    {
        mMaterials.resize(1);
        fields("material", mMaterials[0]);
    }
    if (fields.Has("color") || mPropertyBlock.HasProperty("_Color"))
    {
        Color color = mPropertyBlock.GetColor("_Color");
        fields("color", color);
        mPropertyBlock.SetColor("_Color", color);
    }
}

} // namespace brigade
