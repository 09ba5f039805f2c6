#pragma once

#include "platform/render/Color32.h"
#include "platform/ui/UiFrame.h"

#include <cstdint>
#include <span>
#include <vector>

namespace brigade
{

class Texture;

/// One rectangle of the user interface, as the vertex shader reads it.
struct UiQuad
{
    enum class Kind : std::uint8_t
    {
        Shape,   ///< a rounded rectangle about the origin
        Picture, ///< the same, with the texture of its batch
        Glyph    ///< a distance field of the glyph atlas
    };

    UiFrame frame;
    Vector2 halfSize; ///< of the shape
    UiRect area;      ///< what is drawn, in the frame's space
    UiRect uv;
    UiRect clip = UiRect::Everywhere(); ///< in pixels
    float radius = 0;
    float edge = 0;     ///< a shape's border width; how far a glyph is thickened, as a part of the atlas's range
    float softness = 0; ///< the width over which a shape fades out
    float sweep = 1;    ///< the part of a turn that shows, clockwise from the top; counterclockwise when negative
    Color32 color, bottomColor, edgeColor;
    Kind kind = Kind::Shape;
    std::uint8_t isGray = false;
    std::uint16_t unused = 0;

    bool operator==(const UiQuad&) const = default;
};

/// Quads from back to front, in as few batches as their textures allow. It keeps its memory from frame to frame.
class UiDrawList
{
public:
    struct Batch
    {
        const Texture* texture; ///< null when no quad needs one
        std::size_t first, count;
    };

    void Clear();

    /// Leaves out a quad that its clip hides.
    void Add(const UiQuad& quad, const Texture* texture = nullptr);

    std::span<const UiQuad> Quads() const { return mQuads; }
    std::span<const Batch> Batches() const { return mBatches; }

private:
    std::vector<UiQuad> mQuads;
    std::vector<Batch> mBatches;
};

} // namespace brigade
