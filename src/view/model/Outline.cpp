/*
 * Recognises an outline material by its shader's name, and colours the line through the renderer's
 * property block, which leaves the material itself unchanged for other renderers that share it.
 */
#include "view/model/Outline.h"

#include "platform/render/Renderer.h"
#include "platform/render/Shader.h"

#include <string>

namespace brigade
{

namespace
{

PropertyId OutlineColorId()
{
    // Created at the first call and then reused.
    static const PropertyId id("_OutlineColor");
    return id;
}

} // namespace

bool Outline::IsDrawnBy(const Material* material)
{
    return material && material->GetShader().ShaderName().find("Outline") != std::string::npos;
}

void Outline::Tint(Renderer& renderer, bool forbidden)
{
    renderer.PropertyBlock().SetColor(OutlineColorId(), forbidden ? Color{1, 0, 0, 1} : Color{0.22F, 0.83F, 1, 1});
}

void Outline::Untint(Renderer& renderer)
{
    renderer.PropertyBlock().Remove(OutlineColorId());
}

} // namespace brigade
