#pragma once

#include "platform/text/Glyph.h"

#include <cstdint>
#include <vector>

namespace brigade
{

/// The signed distance fields of the glyphs in use, packed in shelves. A byte of 128 lies on the outline, a greater one
/// inside. A full atlas starts again, as a new generation.
class GlyphAtlas
{
public:
    static constexpr int Size = 2048;

    /// The distance from the outline, in ems, at which the bytes end. No outline of a label can be wider.
    static constexpr float Spread = 1.0f / 6;

    static GlyphAtlas& Instance();

    /// Makes sure that the glyph is in this generation.
    void Place(Glyph& glyph)
    {
        if (glyph.atlasGeneration != mGeneration)
            Add(glyph);
    }

    const std::vector<std::uint8_t>& Pixels() const { return mPixels; }
    int Generation() const { return mGeneration; }

    /// Counts the glyphs that were ever added.
    int Version() const { return mVersion; }

    /// Rows before the current shelf never change within a generation; rows from its end on are empty.
    int ShelfBegin() const { return mShelfBegin; }
    int ShelfEnd() const { return mShelfEnd; }

private:
    void Add(Glyph& glyph);
    void MakeRoom(int width, int height);

    std::vector<std::uint8_t> mPixels = std::vector<std::uint8_t>(Size * Size);
    int mGeneration = 1;
    int mVersion = 0;
    int mShelfBegin = 0, mShelfEnd = 0, mShelfUsed = 0;
};

} // namespace brigade
