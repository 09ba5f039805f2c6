#pragma once

#include "platform/render/Renderer.h"
#include "platform/render/Sprite.h"

#include <memory>

namespace brigade
{

/// Shows a sprite in the x and y of its object, unlit. Without one it shows nothing.
class SpriteRenderer : public Renderer
{
public:
    std::shared_ptr<Sprite> sprite;

    SpriteRenderer();

    const Mesh* PrepareMesh() override;

protected:
    void Describe(Fields& fields) override;

private:
    Mesh mQuad;
    Affine mQuadPlacement;
};

} // namespace brigade
