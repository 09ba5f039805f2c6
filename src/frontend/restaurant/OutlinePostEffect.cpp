/*
 * Draws a coloured outline over the camera's image. A second camera renders the objects of one
 * layer into a mask, the mask is blurred in two steps, and the material then lays it over the
 * picture in the outline's colour.
 */
#include "frontend/restaurant/OutlinePostEffect.h"

#include "platform/render/Graphics.h"
#include "platform/render/RenderTexture.h"
#include "platform/render/Shader.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Layers.h"

namespace brigade
{

void OutlinePostEffect::Describe(Fields& fields)
{
    fields("DrawSimple", DrawSimple);
    fields("PostMaterial", PostMaterial);
    fields("OutlineColor", OutlineColor);
    fields("MainCamera", MainCamera);
    fields("MaskCamera", MaskCamera);
}

void OutlinePostEffect::SetOutlineColor(int r, int g, int b, int a)
{
    OutlineColor = {static_cast<float>(r), static_cast<float>(g), static_cast<float>(b), static_cast<float>(a)};
}

bool OutlinePostEffect::OnRenderImage(RenderTexture& source, RenderTexture& destination)
{
    // All four must be set; otherwise the call leaves before it touches the destination.
    if (!MainCamera || !MaskCamera || !DrawSimple || !PostMaterial)
        return false;
    Graphics& graphics = Graphics::Instance();
    const auto mask = RenderTexture::GetTemporary(source.Width(), source.Height());
    const auto blur = RenderTexture::GetTemporary(source.Width(), source.Height());

    // The outlined objects alone, flat on black.
    MaskCamera->CopyFrom(*MainCamera);
    // These settings must follow CopyFrom, which would overwrite them with the main camera's.
    MaskCamera->backgroundColor = {0, 0, 0, 1};
    MaskCamera->clearFlags = CameraClearFlags::Depth;
    MaskCamera->cullingMask = Layers::MaskOf(Layers::NameToLayer("BuildingOutline"));
    MaskCamera->targetTexture = mask;
    graphics.Clear(mask.get(), {0, 0, 0, 0});
    MaskCamera->RenderWithShader(*DrawSimple);

    // One direction at a time: vertical from mask to blur, then horizontal back. The result ends
    // in mask, and neither blit reads the texture it writes.
    PostMaterial->SetVector("_BlurDirection", 0, 1, 0, 0);
    graphics.Blit(*mask, *blur, PostMaterial.get(), 0);
    PostMaterial->SetVector("_BlurDirection", 1, 0, 0, 0);
    graphics.Blit(*blur, *mask, PostMaterial.get(), 0);

    // Every material has a colour of that name, which would hide a global one.
    PostMaterial->SetColor("_OutlineColor", OutlineColor);
    // The plain picture goes first, since the outline is drawn on top of it.
    graphics.Blit(source, destination);
    graphics.Blit(*mask, destination, PostMaterial.get(), 1);
    return true;
}

} // namespace brigade
