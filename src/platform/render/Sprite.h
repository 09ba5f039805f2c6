#pragma once

#include "platform/render/Texture.h"
#include "platform/scene/VectorMath.h"

#include <memory>
#include <string_view>

namespace brigade
{

/// A texture that is shown as a flat picture. Every PNG file is one.
class Sprite : public Texture
{
public:
    Vector2 pivot{0.5f, 0.5f}; ///< the point that is placed, as a part of its size
    float pixelsPerUnit = 100;

    using Texture::Texture;

    /// Decodes a file. A damaged one is logged by that name and gives a stand-in.
    static std::shared_ptr<Sprite> Parse(std::string_view bytes, std::string_view name = {});

    /// A plain grey one, in place of one that does not load.
    static std::shared_ptr<Sprite> MakeStandIn();
};

} // namespace brigade
