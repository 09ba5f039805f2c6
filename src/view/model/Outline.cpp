#include "view/model/Outline.h"

#include "platform/render/Renderer.h"
#include "platform/render/Shader.h"

#include <string>

namespace brigade
{

bool Outline::IsDrawnBy(const Material* material)
{
    return material && material->GetShader().ShaderName().find("Outline") != std::string::npos;
}

void Outline::Tint(Renderer& renderer, bool forbidden)
{
    static const PropertyId outlineColor("_OutlineColor");
    renderer.PropertyBlock().SetColor(outlineColor, forbidden ? Color{1, 0, 0, 1} : Color{0.22F, 0.83F, 1, 1});
}

} // namespace brigade
