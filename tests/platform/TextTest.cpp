/*
 * Lays out texts with the default font and compares the resulting lines, styles and sizes, then
 * checks glyph lookup, fallback fonts and the atlas that glyph images are placed in. Two helpers
 * carry the layout tests: one shapes and arranges a text, the other turns the glyphs back into a
 * string with bars between lines. Widths are measured from sample texts, so the line breaks
 * expected do not depend on exact font metrics.
 */
#include "platform/assets/Bundle.h"
#include "platform/io/Files.h"
#include "platform/text/Font.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/TextLayout.h"
#include "platform/text/Utf8.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>

namespace brigade
{
namespace
{

// The size is 10, so a width in ems is multiplied by 10. The default is wide enough that the short
// texts here break only at their own newlines.
TextLayout LayOut(std::string_view text, float ems = 1000, bool isRich = true)
{
    TextLayout layout;
    layout.Shape(text, Font::Default(), isRich);
    layout.Arrange(10, 0, ems * 10);
    return layout;
}

/// The glyphs, with a bar between two lines.
std::string Shown(const TextLayout& layout)
{
    std::string shown;
    for (const TextLayout::Line& line : layout.Lines())
    {
        // Comparing addresses finds the first line, so an empty line still gets its bar.
        shown += &line == layout.Lines().data() ? "" : "|";
        for (std::size_t i = line.begin; i < line.end; ++i)
            shown += layout.Glyphs()[i].glyph->text;
    }
    return shown;
}

TEST(TextLayout, BreaksLinesAsEachScriptDoes)
{
    // The second text is laid out alone to obtain the width for the first. A newline shows as a
    // space, and \r\n counts as one. With no width at all a line still takes one glyph. A comma
    // may not begin a line, so the character before it moves down too.
    const struct
    {
        const char* text;
        const char* widthOf;
        const char* lines;
    } cases[] = {
        {"hot tomato soup", "hot tomato so", "hot tomato |soup"},
        {"hot tomato soup", "hot tomato soup", "hot tomato soup"},
        {"stir-fry it", "stir-fr", "stir-|fry it"},
        {"mmmmm", "mm", "mm|mm|m"},
        {"mm", "", "m|m"},
        {"a\n\r\nb\n", "mmm", "a | |b "},
        {"番茄汤好了", "番茄汤", "番茄汤|好了"},
        {"番茄汤，好", "番茄汤", "番茄|汤，好"},
        {"番茄（汤）", "番茄汤", "番茄|（汤）"},
        {"น้ำปั่นอร่อย", "น้ำปั่นอร", "น้ำปั่น|อร่อย"},
        {"น้ำ\u200Bอร่อย", "น้ำอร่อ", "น้ำ\u200B|อร่อย"},
        {"", "m", ""},
    };
    for (const auto& [text, widthOf, lines] : cases)
        EXPECT_EQ(Shown(LayOut(text, LayOut(widthOf).Size().x / 10)), lines);
}

TEST(TextLayout, ReadsKnownTagsAndShowsAllElse)
{
    // The tags overlap instead of nesting: bold ends while color and size go on, and those two
    // also close in the order they were opened.
    const TextLayout layout = LayOut("<b>a<color=#ff0000><size=30>b</b>c</size></color>d");
    ASSERT_EQ(Shown(layout), "abcd");
    const auto glyphs = layout.Glyphs();
    EXPECT_TRUE(glyphs[0].style.isBold && glyphs[1].style.isBold && !glyphs[2].style.isBold);
    EXPECT_EQ(glyphs[2].style.color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(glyphs[2].size, 30);
    EXPECT_FALSE(glyphs[3].style.color);
    EXPECT_EQ(glyphs[3].size, 10);

    for (const char* text : {"1 < 2 > 0", "<size=-3>x", "<color=#zz>x", "x</b>", "<>", "<b"})
        EXPECT_EQ(Shown(LayOut(text)), text);
    EXPECT_EQ(Shown(LayOut("<b>x</b>", 1000, false)), "<b>x</b>");
}

TEST(TextLayout, SurvivesBrokenTexts)
{
    // The first text ends inside a three-byte character, the second holds an overlong form and a
    // surrogate. Each bad byte gets its own replacement character.
    EXPECT_EQ(Shown(LayOut("a\xE7\x95")), "a\uFFFD\uFFFD");
    EXPECT_EQ(Shown(LayOut("\xC0\xAF\xED\xA0\x80")), "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");

    std::string tower = "ก";
    for (int i = 0; i < 500; ++i)
        tower += "้";
    // Of one letter and 500 marks, five characters remain, which bounds the height of a stack.
    EXPECT_EQ(Utf8::Length(Shown(LayOut(tower))), 5);
    EXPECT_THROW(Font::Parse("no font"), std::runtime_error);
}

TEST(Font, FallsBackByScriptKernsAndStacksThaiMarks)
{
    Font& font = Font::Default();
    EXPECT_NE(font.Shape("汤").font, &font);
    EXPECT_NE(font.Shape("ก").font, font.Shape("汤").font);
    EXPECT_LT(LayOut("AV").Size().x, LayOut("A").Size().x + LayOut("V").Size().x - 0.1f);

    const auto topOf = [&](const char* cluster)
    {
        GlyphAtlas::Instance().Place(font.Shape(cluster));
        return font.Shape(cluster).max.y;
    };
    // The tone mark has to sit above the vowel sign, not on it. Marks are stacked without widening
    // the cluster, as the equal advances show.
    EXPECT_GT(topOf("ที่"), topOf("ที") + 0.1f);
    EXPECT_GT(topOf("น้ำ"), topOf("น้") + 0.1f);
    EXPECT_EQ(font.Shape("ที่").advance, font.Shape("ท").advance);
}

TEST(Font, OneFromABundleComesBeforeItsFallbacksAndOutlivesTheBundle)
{
    const TemporaryFolder folder;
    ZipWriter writer(folder / "fonts.bundle");
    writer.Add("own.ttf", Files::Read("/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf").value());
    writer.Close();
    auto bundle = Bundle::Open(folder / "fonts.bundle");
    const auto own = bundle->Load<Font>("own.ttf");
    // The font is used after its bundle has been released, so it must not depend on it.
    bundle.reset();

    EXPECT_EQ(own->Shape("g").font, own.get());
    EXPECT_EQ(own->Shape("汤").font, Font::Default().Shape("汤").font);
    EXPECT_GT(std::ranges::count(own->Rasterize(own->Shape("g")).coverage, 255), 100);
}

TEST(GlyphAtlas, StartsAgainWhenItIsFull)
{
    GlyphAtlas atlas;
    // These are copies, so changing their generation leaves the font's own glyphs alone.
    Glyph first = Font::Default().Shape("一"), large = Font::Default().Shape("龘");
    first.atlasGeneration = 0;
    atlas.Place(first);
    const auto depthAtMiddle = [&]
    {
        // Texture coordinates run from 0 to 1 and are scaled to a row and a column. The lambda
        // reads the glyph by reference and so follows it when it is placed again.
        const Vector2 uv{(first.uvMin.x + first.uvMax.x) / 2, (first.uvMin.y + first.uvMax.y) / 2};
        return atlas.Pixels().at(static_cast<int>(uv.y * atlas.Size()) * atlas.Size() +
                                 static_cast<int>(uv.x * atlas.Size()));
    };
    const int depth = depthAtMiddle();
    EXPECT_GT(depth, 128);

    for (int i = 0; i < 2000 && atlas.Generation() == 1; ++i)
    {
        // Resetting the generation makes the same glyph count as not yet placed, so each round
        // takes up more room until the atlas starts over.
        large.atlasGeneration = 0;
        atlas.Place(large);
    }
    EXPECT_EQ(atlas.Generation(), 2);
    // This glyph still carries generation 1, so it has to be placed anew.
    atlas.Place(first);
    EXPECT_EQ(depthAtMiddle(), depth);
}

} // namespace
} // namespace brigade
