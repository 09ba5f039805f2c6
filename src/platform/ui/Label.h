#pragma once

#include "platform/text/TextLayout.h"
#include "platform/ui/Alignment.h"
#include "platform/ui/Graphic.h"

#include <string>
#include <utility>

namespace brigade
{

/// A text in the rectangle of a UI element. It is shaped and broken into lines again only when it has changed.
class Label : public Graphic
{
public:
    /// What an input field has selected, as byte offsets into the text.
    struct Selection
    {
        std::size_t anchor = 0, caret = 0;
        bool showsCaret = false;
    };

    std::string text;
    std::shared_ptr<Font> font; ///< null for the default
    float fontSize = 24;
    float lineSpacing = 0; ///< more room between lines, in hundredths of the font size
    Alignment alignment = Alignment::Center;
    bool wraps = true;
    bool richText = false; ///< whether tags count; see TextLayout

    /// Takes the greatest size between the two at which the text fits, in place of fontSize.
    bool autoSize = false;
    float fontSizeMin = 10, fontSizeMax = 72;

    /// A line around the glyphs, as a part of the font size, up to 0.14. A material's "_OutlineWidth" and
    /// "_OutlineColor" take the place of these.
    float outline = 0;
    Color outlineColor{0.23f, 0.19f, 0.31f, 1};

    /// With one, the label is clipped to its rectangle and follows the caret.
    std::optional<Selection> selection;

    Label();

    void Draw(UiDrawList& list, const Placement& placement) override;
    std::optional<float> PreferredSize(int axis) override;

    /// The text as it stands in the label's rectangle.
    const TextLayout& Lines() { return Arrange(LocalRect().Size()); }

    /// The byte offset of the gap in the first line that is nearest to a point of the screen.
    std::size_t OffsetAt(Vector2 screenPoint);

protected:
    void Describe(Fields& fields) override;

private:
    /// What the lines depend on, beside the glyphs.
    struct Measures
    {
        Vector2 room;
        float largest, smallest, lineSpacing;
        bool wraps;

        bool operator==(const Measures&) const = default;
    };

    void Shape();
    const TextLayout& Arrange(Vector2 room);
    Vector2 PenOf(const TextLayout::Line& line, const UiRect& rect) const;

    /// From the pen of the first line.
    float CaretX(std::size_t offset) const;

    void DrawSelection(UiDrawList& list, Placement& placement);

    /// Draws the outlines when they have a width, else the glyphs themselves.
    void DrawGlyphs(UiDrawList& list, const Placement& placement, Color fill, float outlineWidth) const;

    TextLayout mLayout;
    std::string mShapedText;
    std::shared_ptr<Font> mShapedFont;
    bool mShapedRich = false;
    std::optional<Measures> mMeasures;
    std::optional<std::pair<float, float>> mUnwrapped; ///< a font size, and the width at it
    float mScroll = 0;
};

/// A label whose tags count.
class RichLabel : public Label
{
public:
    RichLabel() { richText = true; }
};

} // namespace brigade
