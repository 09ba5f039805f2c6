/*
 * Moves a texture offset a little each frame, in proportion to the frame's time. Start looks up
 * the renderer and the property, and LateUpdate adds to the running offset and writes it.
 */
#pragma once

#include "core/Clock.h"
#include "platform/render/MeshRenderer.h"
#include "platform/scene/Fields.h"

#include <string>

namespace brigade
{

/// Scrolls a texture of the object's own material.
class AnimateUV final : public Component
{
public:
    int materialIndex = 0;
    Vector2 uvAnimationRate{1, 0}; ///< texture widths a second
    std::string textureName = "_MainTex";

protected:
    void Describe(Fields& fields) override
    {
        fields("materialIndex", materialIndex);
        fields("uvAnimationRate", uvAnimationRate);
        fields("textureName", textureName);
    }

    void Start() override
    {
        mRender = GetComponent<MeshRenderer>();
        // Resolved once, so a later change of textureName has no effect.
        textureNameId = textureName;
    }

    void LateUpdate() override
    {
        // At a rate of (1, 0), half a second adds 0.5 to x.
        mUvOffset = mUvOffset + uvAnimationRate * Clock::DeltaTime();
        if (const auto material = mRender ? mRender->OwnMaterial(materialIndex) : nullptr)
            material->SetTextureOffset(textureNameId, mUvOffset);
    }

private:
    Vector2 mUvOffset;
    Handle<MeshRenderer> mRender;
    PropertyId textureNameId = 0;
};

} // namespace brigade
