/*
 * Turns a text into glyphs with styles and then into lines with positions. Shape reads tags,
 * gathers characters with their marks, asks the font for glyphs and notes where lines may begin.
 * Arrange uses those notes to place the glyphs, and can be called again with another size or width
 * without shaping anew. Line breaks come from two sources: a rule about neighbouring characters,
 * and a dictionary for runs of Thai. Positions start at 0 on each line, and heights add up from
 * the top down.
 */
#include "platform/text/TextLayout.h"

#include "platform/scene/Palette.h"
#include "platform/text/Font.h"
#include "platform/text/Utf8.h"
#include "platform/text/WritingSystem.h"

#include <thai/thwbrk.h>

#include <algorithm>
#include <charconv>
#include <exception>
#include <memory>

namespace brigade
{
namespace
{

constexpr float LineHeight = 1.25f;        ///< in ems
constexpr float ThaiLineHeight = 1.45f;    ///< leaves room for two marks above and one below
constexpr float HalfCapitalHeight = 0.35f; ///< capitals stand in the middle of their line
constexpr int MostMarks = 4;               ///< on one character: a chat message may bring hundreds
// In bytes, closing bracket included. It also keeps a text full of opening brackets from being
// searched to its end for each of them.
constexpr std::size_t LongestTag = 32;

/// The tags that are open, innermost last.
class OpenTags
{
public:
    /// Takes what stands between two angle brackets. False when that is no tag.
    bool Read(std::string_view tag)
    {
        if (tag.starts_with('/'))
            return Close(tag.substr(1));

        const std::size_t equals = tag.find('=');
        Tag opened{tag.substr(0, equals), equals == tag.npos ? "" : tag.substr(equals + 1)};
        // A tag that fails leaves the style as it was, since Apply writes nothing before its
        // checks have passed.
        if (!Apply(opened, mStyle))
            return false;
        mTags.push_back(opened);
        return true;
    }

    const TextLayout::Style& Current() const { return mStyle; }

private:
    // Views into the text being shaped, so the tags must not outlive it.
    struct Tag
    {
        std::string_view name, value;
    };

    static bool Apply(const Tag& tag, TextLayout::Style& style)
    {
        if (tag.name == "b")
            return style.isBold = true;
        if (tag.name == "i")
            return style.isItalic = true;
        if (tag.name == "u")
            return style.isUnderlined = true;
        if (tag.name == "color")
            try
            {
                style.color = Palette::ColorOf(tag.value);
                return true;
            }
            catch (const std::exception&)
            {
                return false;
            }

        // Stays 0 when the value does not begin with a number, and the range check then refuses
        // the tag.
        int size = 0;
        std::from_chars(tag.value.data(), tag.value.data() + tag.value.size(), size);
        if (tag.name != "size" || size <= 0 || size > 1000)
            return false;
        // Both fields are written, so an inner size replaces an outer one: 30 gives size 30 and
        // scale 1, while 150% gives size 0 and scale 1.5, which refers to the size of the whole
        // text.
        style.size = tag.value.ends_with('%') ? 0 : static_cast<float>(size);
        style.scale = tag.value.ends_with('%') ? static_cast<float>(size) / 100 : 1;
        return true;
    }

    // Removes the innermost open tag of that name, even when others were opened after it, and
    // rebuilds the style from those that remain. Closing b in a bold and then italic text leaves
    // italic, and closing a color brings back the one around it.
    bool Close(std::string_view name)
    {
        const auto open = std::ranges::find(mTags.rbegin(), mTags.rend(), name, &Tag::name);
        if (open == mTags.rend())
            return false;
        mTags.erase(std::next(open).base());
        mStyle = {};
        for (const Tag& tag : mTags)
            Apply(tag, mStyle);
        return true;
    }

    std::vector<Tag> mTags;
    TextLayout::Style mStyle;
};

bool IsAmong(char32_t character, std::u32string_view characters)
{
    return characters.find(character) != characters.npos;
}

bool MayBreakBetween(char32_t before, char32_t after)
{
    // These refusals come first, so a closing mark stays with the ideograph before it although the
    // rule below would part them. Spaces stay at the end of the line before.
    if (IsAmong(after, U" ,.!?:;)]}%，。、！？：；）」』】》”’…～·ๆฯ") || IsAmong(before, U"([{（「『【《“‘"))
        return false;
    constexpr char32_t ZeroWidthSpace = 0x200B; // translators part Thai words with it
    // A hyphen before a digit may be a minus sign or part of a number, so it does not part them.
    return before == ' ' || before == ZeroWidthSpace || (before == '-' && (after < '0' || after > '9')) ||
           WritingSystem::IsIdeographic(before) || WritingSystem::IsIdeographic(after);
}

/// Thai has no spaces between its words: a dictionary finds them.
void FindThaiWords(std::span<TextLayout::PlacedGlyph> run)
{
    // Loaded once. Without it, Thai text breaks only where other rules allow it.
    static const std::unique_ptr<ThBrk, decltype(&th_brk_delete)> dictionary(th_brk_new(nullptr), &th_brk_delete);
    if (!dictionary)
        return;

    std::wstring characters;
    // The dictionary counts characters, but a glyph may hold several. Glyphs of two characters and
    // one give {0, 0, 1}, so a break at position 2 falls on glyph 1.
    std::vector<std::size_t> glyphOf;
    for (std::size_t i = 0; i < run.size(); ++i)
        for (std::size_t offset = 0; offset < run[i].glyph->text.size(); glyphOf.push_back(i))
            characters += static_cast<wchar_t>(Utf8::Next(run[i].glyph->text, offset));

    std::vector<int> breaks(characters.size());
    breaks.resize(
        std::max(0, th_brk_wc_find_breaks(dictionary.get(), characters.c_str(), breaks.data(), breaks.size())));
    // A position at the very end has no glyph to begin a line.
    for (const std::size_t position : breaks)
        if (position < glyphOf.size())
            run[glyphOf[position]].mayBeginLine = true;
}

} // namespace

void TextLayout::Shape(std::string_view text, Font& font, bool isRich)
{
    mGlyphs.clear();
    OpenTags tags;
    std::string cluster;
    for (std::size_t offset = 0; offset < text.size();)
    {
        const std::size_t begin = offset;
        const char32_t character = Utf8::Next(text, offset);
        // The offset is already past the bracket. When no tag can be read it stays there, and the
        // bracket becomes a glyph like any other character.
        if (isRich && character == '<')
            if (const std::size_t length = text.substr(offset, LongestTag).find('>');
                length != text.npos && tags.Read(text.substr(offset, length)))
            {
                offset += length + 1;
                continue;
            }
        const bool isBlank = character == '\n' || character == '\t';
        // Other control characters, such as a carriage return, leave no glyph.
        if (character < ' ' && !isBlank)
            continue;

        cluster.clear();
        Utf8::Append(cluster, isBlank ? ' ' : character);
        // The offset follows only past characters that proved to be marks. Marks beyond the limit
        // are passed over too, or they would become glyphs of their own.
        for (std::size_t next = offset, marks = 0; next < text.size(); offset = next)
        {
            const char32_t mark = Utf8::Next(text, next);
            if (!WritingSystem::IsCombining(mark))
                break;
            if (++marks <= MostMarks)
                Utf8::Append(cluster, mark);
        }
        mGlyphs.push_back({&font.Shape(cluster), tags.Current(), begin, character == '\n'});
    }
    FindBreaks();
}

void TextLayout::FindBreaks()
{
    // Thai neighbours get no break from this rule; the dictionary adds theirs below.
    for (std::size_t i = 1; i < mGlyphs.size(); ++i)
        mGlyphs[i].mayBeginLine = MayBreakBetween(mGlyphs[i - 1].glyph->character, mGlyphs[i].glyph->character);

    const auto isThai = [](const PlacedGlyph& placed) { return WritingSystem::IsThai(placed.glyph->character); };
    for (auto run = std::ranges::find_if(mGlyphs, isThai); run != mGlyphs.end();)
    {
        const auto end = std::find_if_not(run, mGlyphs.end(), isThai);
        FindThaiWords({run, end});
        run = std::find_if(end, mGlyphs.end(), isThai);
    }
}

void TextLayout::Arrange(float fontSize, float lineSpacing, float width)
{
    mLines.clear();
    mSize = {};
    mCutsWord = false;

    // A label that was made just as wide as its text must not wrap for a rounding error.
    width += fontSize / 100;

    std::size_t begin = 0, lastBreak = 0;
    for (std::size_t i = 0; i < mGlyphs.size();)
    {
        PlacedGlyph& placed = mGlyphs[i];
        // At a font size of 20, a scale of 1.5 gives 30, while a size set by a tag takes the place
        // of the 20.
        placed.size = (placed.style.size > 0 ? placed.style.size : fontSize) * placed.style.scale;
        // Bold moves the outline outwards on both sides, so the advance grows by twice the weight.
        placed.advance = (placed.glyph->advance + (placed.style.isBold ? 2 * BoldWeight : 0)) * placed.size;
        placed.x = 0;
        if (i > begin)
        {
            const PlacedGlyph& before = mGlyphs[i - 1];
            placed.x = before.x + before.advance + Font::Kerning(*before.glyph, *placed.glyph) * placed.size;
            lastBreak = placed.mayBeginLine ? i : lastBreak;
        }

        // Spaces may hang over the edge. The first glyph of a line never overflows, so even a tiny
        // width puts one glyph on each line and the loop moves on.
        const bool overflows = i > begin && placed.glyph->character != ' ' && placed.x + placed.advance > width;
        if (!overflows && !placed.endsLine)
        {
            ++i;
            continue;
        }
        mCutsWord |= overflows && lastBreak <= begin;
        // After a newline the next line begins behind it. On overflow it begins at the last break,
        // or right here when this line has none. With a break at 4 and an overflow at 6, the line
        // takes glyphs 0 to 3, and 4 and 5 are placed again from x = 0. A break left from an
        // earlier line is not greater than begin and so does not count.
        i = !overflows ? i + 1 : lastBreak > begin ? lastBreak : i;
        AddLine(begin, i, fontSize, lineSpacing);
        begin = i;
    }
    // An empty text still gets one line, while a newline at the very end adds none.
    if (begin < mGlyphs.size() || mLines.empty())
        AddLine(begin, mGlyphs.size(), fontSize, lineSpacing);
}

void TextLayout::AddLine(std::size_t begin, std::size_t end, float fontSize, float lineSpacing)
{
    // The largest glyph sets the size of the line; a line without glyphs takes the font size.
    float size = begin == end ? fontSize : 0, heightInEms = LineHeight, width = 0;
    for (const PlacedGlyph& placed : Glyphs().subspan(begin, end - begin))
    {
        size = std::max(size, placed.size);
        if (WritingSystem::IsThai(placed.glyph->character))
            heightInEms = ThaiLineHeight;
        if (placed.glyph->character != ' ')
            width = placed.x + placed.advance;
    }

    // The height so far is the bottom of the line before, so lines must be added in order. At size
    // 20 without Thai, the first baseline is at 19.5 and the line ends at 25; a spacing of 10 puts
    // the next top at 27.
    const float top = mLines.empty() ? 0 : mSize.y + lineSpacing / 100 * size;
    mLines.push_back({begin, end, width, top + (heightInEms / 2 + HalfCapitalHeight) * size});
    mSize = {std::max(mSize.x, width), top + heightInEms * size};
}

} // namespace brigade
