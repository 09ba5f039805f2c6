#pragma once

namespace brigade
{

class Material;
class Renderer;

/// The line around a highlighted model.
class Outline
{
public:
    /// Whether a material draws one; false for null.
    static bool IsDrawnBy(const Material* material);

    /// Colours it for one renderer: red for a forbidden action, else light blue.
    static void Tint(Renderer& renderer, bool forbidden);

    /// Takes that colour away again, so that the renderer can be instanced with its like.
    static void Untint(Renderer& renderer);
};

} // namespace brigade
