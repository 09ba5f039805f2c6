#pragma once

#include "platform/scene/Color.h"
#include "platform/text/Glyph.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A text as glyphs in lines. Rich text knows `<b>`, `<i>`, `<u>`, `<size=30>`, `<size=150%>`, `<color=#ff8000>` and
/// their closing tags; whatever else stands in angle brackets is text.
class TextLayout
{
public:
    /// What the tags say of a glyph.
    struct Style
    {
        float size = 0;  ///< 0 for the size of the whole text
        float scale = 1; ///< multiplies the size
        std::optional<Color> color;
        bool isBold = false, isItalic = false, isUnderlined = false;
    };

    struct PlacedGlyph
    {
        Glyph* glyph;
        Style style;
        std::size_t offset; ///< of its first byte in the text
        bool endsLine = false;
        bool mayBeginLine = false;
        float size = 0, x = 0, advance = 0;
    };

    struct Line
    {
        std::size_t begin, end; ///< among the glyphs
        float width;            ///< without the spaces at its end
        float baseline;         ///< below the top of the text
    };

    /// How far bold outlines are moved outwards, in ems.
    static constexpr float BoldWeight = 0.022f;

    /// Finds the glyphs and where lines may break. The font must live as long as they are used.
    void Shape(std::string_view text, Font& font, bool isRich);

    /// Breaks the glyphs into lines of at most that width; a word that is wider is cut. `lineSpacing` is in hundredths
    /// of an em.
    void Arrange(float fontSize, float lineSpacing, float width);

    std::span<const PlacedGlyph> Glyphs() const { return mGlyphs; }
    std::span<const Line> Lines() const { return mLines; }
    Vector2 Size() const { return mSize; }

    /// Whether a line had to break inside a word.
    bool CutsWord() const { return mCutsWord; }

private:
    void FindBreaks();
    void AddLine(std::size_t begin, std::size_t end, float fontSize, float lineSpacing);

    std::vector<PlacedGlyph> mGlyphs;
    std::vector<Line> mLines;
    Vector2 mSize;
    bool mCutsWord = false;
};

} // namespace brigade
