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
    /// The distance from the outline, in ems, at which the bytes end. No outline of a label can be wider.
    static constexpr float Spread = 1.0f / 6;

    static GlyphAtlas& Instance();

    /// Makes sure that the glyph is in this generation.
    void Place(Glyph& glyph)
    {
        if (glyph.atlasGeneration != mGeneration)
            Add(glyph);
    }

    /// Starts again with room for four times as many glyphs. False, and no change, when it is as large as it gets.
    bool Grow();

    /// Pixels along a side.
    int Size() const { return mSize; }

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
    void StartAgain();

    int mSize = 2048; ///< holds about a thousand Chinese glyphs
    std::vector<std::uint8_t> mPixels = std::vector<std::uint8_t>(std::size_t(mSize) * mSize);
    int mGeneration = 1;
    int mVersion = 0;
    int mShelfBegin = 0, mShelfEnd = 0, mShelfUsed = 0;
};

} // namespace brigade
