/*
 * Moves a texture sideways by an animated number. Animation reaches OffsetX through KeyedValue,
 * and Update passes a changed value on to the material found in Start.
 */
#pragma once

#include "platform/animation/AnimatedValue.h"
#include "platform/render/Material.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Fields.h"

namespace brigade
{

/// Scrolls the texture of the second material of its first renderer.
class UVAnim : public Component, public AnimatedValue
{
public:
    float OffsetX = 0;
    Vector2 UVOffset; ///< as it was last applied

    // A reference, so a write through it changes OffsetX directly.
    float& KeyedValue() override { return OffsetX; }

protected:
    void Describe(Fields& fields) override
    {
        fields("OffsetX", OffsetX);
        fields("UVOffset", UVOffset);
    }

    void Start() override
    {
        if (const auto renderers = Object().GetComponentsInChildren<Renderer>(); !renderers.empty())
            mMaterial = renderers[0]->OwnMaterial(1);
    }

    void Update() override
    {
        // An unchanged offset costs nothing. Only x follows the animation; y keeps the value from
        // the fields.
        if (!mMaterial || OffsetX == UVOffset.x)
            return;
        UVOffset.x = OffsetX;
        mMaterial->SetTextureOffset("_MainTex", UVOffset);
    }

private:
    std::shared_ptr<Material> mMaterial;
};

} // namespace brigade
