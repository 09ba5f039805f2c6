#include "platform/text/GlyphAtlas.h"

#include "platform/scene/VectorMath.h"
#include "platform/text/Font.h"

#include <algorithm>
#include <cmath>

namespace brigade
{
namespace
{

constexpr int SpreadPixels = static_cast<int>(GlyphAtlas::Spread * Font::PixelsPerEm + 0.5f);
constexpr float FarAway = SpreadPixels * SpreadPixels * 4;

/// Turns squared distances at some pixels into those of all pixels: one pass along the rows, one along the columns.
/// Nothing beyond the spread counts, so each pass looks only that far.
void SpreadSquaredDistances(std::vector<float>& field, int width, int height)
{
    const auto pass = [&](int step, auto position, int length)
    {
        const std::vector<float> before = field;
        for (int i = 0; i < width * height; ++i)
        {
            const int at = position(i);
            const int last = std::min(SpreadPixels, length - 1 - at);
            float nearest = before[i];
            const float* const centre = &before[i];
            for (int by = -std::min(SpreadPixels, at); by <= last && nearest > 0; ++by)
                if (const float distance = centre[by * step] + static_cast<float>(by * by); distance < nearest)
                    nearest = distance;
            field[i] = nearest;
        }
    };
    pass(1, [&](int i) { return i % width; }, width);
    pass(width, [&](int i) { return i / width; }, height);
}

} // namespace

GlyphAtlas& GlyphAtlas::Instance()
{
    static GlyphAtlas atlas;
    return atlas;
}

void GlyphAtlas::MakeRoom(int width, int height)
{
    if (mShelfUsed + width > Size)
    {
        mShelfBegin = mShelfEnd;
        mShelfUsed = 0;
    }
    if (mShelfBegin + height > Size)
    {
        std::ranges::fill(mPixels, 0);
        mShelfBegin = mShelfEnd = mShelfUsed = 0;
        ++mGeneration;
    }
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
    glyph.atlasGeneration = mGeneration;
    if (right <= left || width > Size || height > Size)
        return;

    // The coverage of a pixel on the outline tells how far its centre is from it.
    std::vector<float> toInside(width * height, FarAway), toOutside(width * height, 0);
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            if (const int coverage = bitmap.coverage[y * bitmap.width + x])
            {
                const int i = (y - top + SpreadPixels) * width + x - left + SpreadPixels;
                const float depth = static_cast<float>(coverage) / 255 - 0.5f;
                toInside[i] = depth < 0 ? depth * depth : 0;
                toOutside[i] = coverage == 255 ? FarAway : depth > 0 ? depth * depth : 0;
            }
    SpreadSquaredDistances(toInside, width, height);
    SpreadSquaredDistances(toOutside, width, height);

    MakeRoom(width, height);
    const float extraWeight = glyph.font->ExtraWeight() * Font::PixelsPerEm;
    for (int i = 0; i < width * height; ++i)
    {
        const float depth = std::sqrt(toOutside[i]) - std::sqrt(toInside[i]) + extraWeight;
        mPixels[(mShelfBegin + i / width) * Size + mShelfUsed + i % width] =
            static_cast<std::uint8_t>(std::clamp(128 + depth * 127.5f / SpreadPixels, 0.0f, 255.0f));
    }

    const auto vector = [](int x, int y) { return Vector2{static_cast<float>(x), static_cast<float>(y)}; };
    const Vector2 corner = vector(left - SpreadPixels, bottom + SpreadPixels) - bitmap.pen;
    glyph.min = Vector2{corner.x, -corner.y} * (1.0f / Font::PixelsPerEm);
    glyph.max = glyph.min + vector(width, height) * (1.0f / Font::PixelsPerEm);
    glyph.uvMin = vector(mShelfUsed, mShelfBegin + height) * (1.0f / Size);
    glyph.uvMax = vector(mShelfUsed + width, mShelfBegin) * (1.0f / Size);
    glyph.atlasGeneration = mGeneration;
    mShelfUsed += width;
    ++mVersion;
}

} // namespace brigade
