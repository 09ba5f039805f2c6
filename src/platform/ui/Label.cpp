/*
 * Turns a text into quads for a UiDrawList and answers questions about its size and caret. Shape
 * makes glyphs of the text, Arrange breaks them into lines for a given room, and both skip work
 * whose inputs are unchanged. They share mLayout, so whoever reads lines or glyphs must arrange
 * first: Draw does so before DrawSelection and DrawGlyphs, OffsetAt through Lines. PenOf then
 * places a line, less mScroll, which DrawSelection updates while there is a selection.
 */
#include "platform/ui/Label.h"

#include "platform/render/Material.h"
#include "platform/text/Font.h"
#include "platform/text/GlyphAtlas.h"

#include <algorithm>

#include <limits>

namespace brigade
{
namespace
{

constexpr float EndlessLine = std::numeric_limits<float>::infinity();
constexpr float ItalicSlant = 0.2f;
constexpr float WidestOutline = 0.14f;
constexpr float CaretWidth = 2;
constexpr Color SelectionColor{0.18f, 0.56f, 0.88f, 0.35f};

} // namespace

Label::Label()
{
    raycastTarget = false;
}

void Label::Describe(Fields& fields)
{
    Graphic::Describe(fields);
    fields("text", text);
    fields("font", font);
    fields("fontSize", fontSize);
    fields("lineSpacing", lineSpacing);
    DescribeAlignment(fields, "alignment", alignment);
    fields("wraps", wraps);
    fields("richText", richText);
    fields("autoSize", autoSize);
    // When reading, the greatest size starts out as the fontSize just read, so this must stay
    // behind that field and ahead of fontSizeMax.
    if (!fields.IsWriting())
        fontSizeMax = fontSize;
    fields("fontSizeMin", fontSizeMin);
    fields("fontSizeMax", fontSizeMax);
    fields("outline", outline);
    fields("outlineColor", outlineColor);
}

void Label::Shape()
{
    if (text == mShapedText && font == mShapedFont && richText == mShapedRich)
        return;
    mShapedText = text;
    mShapedFont = font;
    mShapedRich = richText;
    mLayout.Shape(text, font ? *font : Font::Default(), richText);
    // Both caches rest on the old glyphs; kept, they would pass off the former text's sizes as
    // current.
    mMeasures.reset();
    mUnwrapped.reset();
}

const TextLayout& Label::Arrange(Vector2 room)
{
    Shape();
    const Measures measures{room, autoSize ? fontSizeMax : fontSize, autoSize ? fontSizeMin : fontSize, lineSpacing,
                            wraps};
    if (measures == mMeasures)
        return mLayout;
    mMeasures = measures;

    // Sizes fall by a twentieth: 72, 68.4, 64.98 and so on, down to the smallest, which is taken
    // even if the text does not fit. The cap ends the loop when the smallest is zero or negative.
    constexpr int MostTries = 64;
    float size = measures.largest;
    for (int tries = 1;; ++tries, size = std::max(size * 0.95f, measures.smallest))
    {
        mLayout.Arrange(size, lineSpacing, wraps ? room.x : EndlessLine);
        const bool fits = mLayout.Size().x <= room.x + 1 && mLayout.Size().y <= room.y + 1 && !mLayout.CutsWord();
        if (fits || size <= measures.smallest || tries == MostTries)
            return mLayout;
    }
}

std::optional<float> Label::PreferredSize(int axis)
{
    // The height depends on the line breaks, so it is taken at the element's present width; the
    // width below is that of unwrapped lines at the greatest size.
    if (axis == 1)
        return Lines().Size().y;

    Shape();
    if (const float size = autoSize ? fontSizeMax : fontSize; !mUnwrapped || mUnwrapped->first != size)
    {
        mLayout.Arrange(size, lineSpacing, EndlessLine);
        mUnwrapped = {size, mLayout.Size().x};
        // mLayout now holds unwrapped lines, so the next Arrange must not take it for the wrapped
        // text.
        mMeasures.reset();
    }
    return mUnwrapped->second;
}

Vector2 Label::PenOf(const TextLayout::Line& line, const UiRect& rect) const
{
    const Vector2 pivot = PivotOf(alignment), place = rect.At(pivot);
    // Baselines count downwards from the top of the text, while y points up. With a pivot of 0.5,
    // a height of 40 and a baseline of 30, the pen is 10 below the middle.
    return {place.x - line.width * pivot.x - mScroll, place.y + mLayout.Size().y * (1 - pivot.y) - line.baseline};
}

float Label::CaretX(std::size_t offset) const
{
    float x = 0;
    // The last glyph that starts before the offset decides; at offset 0 there is none and the
    // caret stands at the pen.
    for (const TextLayout::PlacedGlyph& placed : mLayout.Glyphs().first(mLayout.Lines().front().end))
        if (placed.offset < offset)
            x = placed.x + placed.advance;
    return x;
}

std::size_t Label::OffsetAt(Vector2 screenPoint)
{
    const TextLayout::Line& line = Lines().Lines().front();
    const float x = ScreenFrame().ToLocal(screenPoint).x - PenOf(line, LocalRect()).x;
    // The middle of a glyph divides its two gaps: at x 10 with an advance of 8, 13 falls before
    // the glyph and 15 behind it.
    for (const TextLayout::PlacedGlyph& placed : mLayout.Glyphs().first(line.end))
        if (x < placed.x + placed.advance / 2)
            return placed.offset;
    return text.size();
}

void Label::Draw(UiDrawList& list, const Placement& placement)
{
    Arrange(placement.rect.Size());
    // A copy, since DrawSelection narrows its clip for the glyphs that follow.
    Placement shown = placement;
    if (selection)
        DrawSelection(list, shown);

    // All outlines come first, or each would cover the glyph before it.
    const bool hasOwnLook = !material || !material->HasProperty("_OutlineWidth");
    if (const float width = hasOwnLook ? outline : material->GetFloat("_OutlineWidth"); width > 0)
    {
        Color edge = hasOwnLook ? outlineColor : material->GetColor("_OutlineColor");
        edge.a *= color.a;
        DrawGlyphs(list, shown, edge, std::min(width, WidestOutline));
    }
    DrawGlyphs(list, shown, color, 0);
}

void Label::DrawSelection(UiDrawList& list, Placement& placement)
{
    const UiRect rect = placement.rect;
    placement.clip = placement.clip.Intersection(placement.frame.Bounds(rect.Grown(CaretWidth)));

    // Scroll no further than it takes to see the caret.
    const TextLayout::Line& line = mLayout.Lines().front();
    // PenOf has taken the old scroll off; adding it back gives positions that hold while mScroll
    // changes.
    const float start = PenOf(line, rect).x + mScroll, caret = start + CaretX(selection->caret);
    mScroll = std::min(mScroll, std::max(start + CaretX(text.size()) - rect.max.x, 0.0f));
    // In a rectangle from 0 to 100 with the text starting at 0, a caret at 130 takes a scroll of 0
    // to 30. Centred text that overhangs on the left can need a negative scroll.
    mScroll = std::min(std::max(mScroll, caret - rect.max.x), caret - rect.min.x);

    const auto drawBar = [&](float from, float to, Color fill)
    {
        Placement bar = placement;
        const float baseline = PenOf(line, rect).y;
        bar.rect = {{from - mScroll, baseline - fontSize * 0.2f}, {to - mScroll, baseline + fontSize * 0.9f}};
        list.Add(MakeQuad(bar, fill));
    };
    const float anchor = start + CaretX(selection->anchor);
    drawBar(std::min(anchor, caret), std::max(anchor, caret), SelectionColor);
    if (selection->showsCaret)
        drawBar(caret - CaretWidth / 2, caret + CaretWidth / 2, color);
}

void Label::DrawGlyphs(UiDrawList& list, const Placement& placement, Color fill, float outlineWidth) const
{
    GlyphAtlas& atlas = GlyphAtlas::Instance();
    UiQuad plain = MakeQuad(placement, fill);
    plain.kind = UiQuad::Kind::Glyph;
    for (const TextLayout::Line& line : mLayout.Lines())
    {
        const Vector2 pen = PenOf(line, placement.rect);
        for (const TextLayout::PlacedGlyph& placed : mLayout.Glyphs().subspan(line.begin, line.end - line.begin))
        {
            const TextLayout::Style& style = placed.style;
            const Vector2 origin = pen + Vector2{placed.x, 0};

            // What is scrolled out of sight must not fill the atlas.
            const UiRect reach = UiRect{origin, origin + Vector2{placed.advance, placed.size}}.Grown(placed.size);
            if (placement.frame.Bounds(reach).Intersection(placement.clip).IsEmpty())
                continue;

            // A tag's colour replaces the label's but is still faded by its alpha; an outline
            // ignores it.
            const Color own = style.color && outlineWidth == 0
                                  ? Color{style.color->r, style.color->g, style.color->b, style.color->a * fill.a}
                                  : fill;
            atlas.Place(*placed.glyph);

            UiQuad quad = plain;
            quad.frame = placement.frame.At(origin);
            // The frame's origin is on the baseline, so the slant leaves that in place and moves a
            // point 10 above it 2 to the right.
            if (style.isItalic)
                quad.frame.up = quad.frame.Direction({ItalicSlant, 1});
            quad.area = {placed.glyph->min * placed.size, placed.glyph->max * placed.size};
            quad.uv = {placed.glyph->uvMin, placed.glyph->uvMax};
            quad.edge = std::min(outlineWidth + (style.isBold ? TextLayout::BoldWeight : 0), WidestOutline) /
                        (2 * GlyphAtlas::Spread);
            if (style.color)
                quad.color = quad.bottomColor = Shade(own, placement);
            list.Add(quad);

            if (style.isUnderlined)
            {
                Placement bar = placement;
                bar.rect = UiRect{{0, -0.17f * placed.size}, {placed.advance, -0.1f * placed.size}}
                               .Grown(outlineWidth * placed.size)
                               .Moved(origin);
                UiQuad underline = MakeQuad(bar, own);
                underline.halfSize.x += placed.size; // no soft ends between the glyphs
                list.Add(underline);
            }
        }
    }
}

} // namespace brigade
