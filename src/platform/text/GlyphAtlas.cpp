/*
 * Packs glyphs into one square texture as signed distance fields, from which outlines of other
 * sizes and weights can be drawn. Adding a glyph takes its coverage from its font, trims it to the
 * ink plus a margin, computes distances and writes them to the current shelf. A generation number
 * ties glyphs to the contents: once the atlas starts again, earlier glyphs no longer match and are
 * added anew when next placed. Texture coordinates therefore hold only while the generation stays
 * the same.
 */
#include "platform/text/GlyphAtlas.h"

#include "platform/device/Device.h"
#include "platform/scene/VectorMath.h"
#include "platform/text/Font.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace brigade
{
namespace
{

// A sixth of 48 pixels is 8, so the span across a pixel and its surroundings is 17.
constexpr int SpreadPixels = static_cast<int>(GlyphAtlas::Spread * Font::PixelsPerEm + 0.5f);
constexpr int SpreadSpan = 2 * SpreadPixels + 1;

/// The distance of each pixel from the outline, positive inside. A pixel on the outline knows its own from its
/// coverage and passes it on to those around; the margin of the picture is as wide as the spread.
std::vector<float> SignedDistances(const std::vector<std::uint8_t>& coverage, int width)
{
    // Distances from the middle of a 17 by 17 square to each of its cells, computed once.
    static const auto lengths = []
    {
        std::array<float, SpreadSpan * SpreadSpan> table;
        for (int i = 0; i < SpreadSpan * SpreadSpan; ++i)
            table[i] = static_cast<float>(std::hypot(i % SpreadSpan - SpreadPixels, i / SpreadSpan - SpreadPixels));
        return table;
    }();

    const int count = static_cast<int>(coverage.size());
    // Pixels that no outline reaches keep 17, which is beyond the spread and ends up as the lowest
    // or highest byte.
    std::vector<float> inside(count, SpreadSpan), outside(count, SpreadSpan);
    const auto depthAt = [&](int i) { return static_cast<float>(coverage[i]) / 255 - 0.5f; };
    for (int i = 0; i < count; ++i)
    {
        if (coverage[i] == 0)
            continue;
        // Deep inside, a pixel has no outline to pass on. The neighbours can be read without a
        // bounds check only because the margin keeps inked pixels away from the edges.
        if (coverage[i] == 255 && coverage[i - 1] && coverage[i + 1] && coverage[i - width] && coverage[i + width])
            continue;
        const float depth = depthAt(i);
        for (int y = 0; y < SpreadSpan; ++y)
            for (int x = 0, to = i + (y - SpreadPixels) * width - SpreadPixels; x < SpreadSpan; ++x, ++to)
            {
                // Depth runs from -0.5 to 0.5. Three pixels from a fully covered edge pixel, the
                // distance is 3.5 further inside and 2.5 outside.
                inside[to] = std::min(inside[to], lengths[y * SpreadSpan + x] + depth);
                outside[to] = std::min(outside[to], lengths[y * SpreadSpan + x] - depth);
            }
    }
    for (int i = 0; i < count; ++i)
        inside[i] = coverage[i] == 0 ? -outside[i] : coverage[i] == 255 ? inside[i] : depthAt(i);
    return inside;
}

} // namespace

GlyphAtlas& GlyphAtlas::Instance()
{
    static GlyphAtlas atlas;
    return atlas;
}

bool GlyphAtlas::Grow()
{
    // Without a screen the limit is not known, and there is none.
    constexpr int Largest = 4096;
    const int limit = Device::Current().maxTextureSize;
    if (mSize >= Largest || (limit > 0 && 2 * mSize > limit))
        return false;
    mSize *= 2;
    StartAgain();
    return true;
}

void GlyphAtlas::StartAgain()
{
    // Pixels and shelves are cleared together with the step in generation, which makes Place add
    // each glyph again.
    mPixels.assign(mSize * mSize, 0);
    mShelfBegin = mShelfEnd = mShelfUsed = 0;
    ++mGeneration;
}

void GlyphAtlas::MakeRoom(int width, int height)
{
    // The next shelf begins below the tallest glyph of this one.
    if (mShelfUsed + width > mSize)
    {
        mShelfBegin = mShelfEnd;
        mShelfUsed = 0;
    }
    // Add has already turned away pictures larger than the atlas, so after starting again this one
    // fits.
    if (mShelfBegin + height > mSize)
        StartAgain();
    mShelfEnd = std::max(mShelfEnd, mShelfBegin + height);
}

void GlyphAtlas::Add(Glyph& glyph)
{
    const Font::Bitmap bitmap = glyph.font->Rasterize(glyph);

    // Find the ink, and leave the spread around it.
    int left = bitmap.width, right = 0, top = bitmap.height, bottom = 0;
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x)
            if (bitmap.coverage[y * bitmap.width + x])
            {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
    const int width = right - left + 2 * SpreadPixels, height = bottom - top + 2 * SpreadPixels;
    glyph.min = glyph.max = {};
    // Set before the early return too, so that a space is not rasterized again at each Place in
    // this generation.
    glyph.atlasGeneration = mGeneration;
    if (right <= left || width > mSize || height > mSize)
        return;

    // The zeros around the ink are the margin that SignedDistances relies on.
    std::vector<std::uint8_t> coverage(width * height);
    for (int y = top; y < bottom; ++y)
        std::copy_n(&bitmap.coverage[y * bitmap.width + left], right - left,
                    &coverage[(y - top + SpreadPixels) * width + SpreadPixels]);
    const std::vector<float> depths = SignedDistances(coverage, width);

    MakeRoom(width, height);
    const float extraWeight = glyph.font->ExtraWeight() * Font::PixelsPerEm;
    for (int i = 0; i < width * height; ++i)
    {
        const float depth = depths[i] + extraWeight;
        // With a spread of 8 pixels, a depth of 4 becomes 191 and a depth of -4 becomes 64.
        mPixels[(mShelfBegin + i / width) * mSize + mShelfUsed + i % width] =
            static_cast<std::uint8_t>(std::clamp(128 + depth * 127.5f / SpreadPixels, 0.0f, 255.0f));
    }

    const auto vector = [](int x, int y) { return Vector2{static_cast<float>(x), static_cast<float>(y)}; };
    // Bitmap rows run down while glyph corners run up, so y changes its sign. With the pen at (12,
    // 50) and ink from column 14 down to row 50, the corner is (-6, 8) and min is (-0.125, -0.167)
    // em.
    const Vector2 corner = vector(left - SpreadPixels, bottom + SpreadPixels) - bitmap.pen;
    glyph.min = Vector2{corner.x, -corner.y} * (1.0f / Font::PixelsPerEm);
    glyph.max = glyph.min + vector(width, height) * (1.0f / Font::PixelsPerEm);
    // This belongs to the lower left corner, so its row is the greater of the two.
    glyph.uvMin = vector(mShelfUsed, mShelfBegin + height) * (1.0f / mSize);
    glyph.uvMax = vector(mShelfUsed + width, mShelfBegin) * (1.0f / mSize);
    // MakeRoom may have started a new generation since the first assignment.
    glyph.atlasGeneration = mGeneration;
    mShelfUsed += width;
    ++mVersion;
}

} // namespace brigade
