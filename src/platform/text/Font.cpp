/*
 * Turns clusters of characters into measured glyphs and coverage pictures through SDL_ttf, all at
 * one size of 48 pixels per em. A request looks in the font's own cache, then goes to the first
 * font that has the character, which measures the cluster and keeps the glyph. The caches are maps
 * whose entries stay in place, so glyph references, and the kerning table keyed by their
 * addresses, hold until the font is destroyed. Widths and pictures both come from text padded with
 * a space on either side, which keeps the pen in step with them.
 */
#include "platform/text/Font.h"

#include "core/Console.h"
#include "platform/text/Utf8.h"
#include "platform/text/WritingSystem.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace brigade
{
namespace
{

struct SystemFont
{
    const char* path;
    // In ems: 0.011 at 48 pixels per em moves an outline outwards by about half a pixel.
    float extraWeight;
};

// The order is the preference: FontFor takes the first that has the character, and the first entry
// is the default font.
constexpr SystemFont SystemFontFiles[] = {
    {"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", 0},
    {"/usr/share/fonts/truetype/noto/NotoSansThai-Bold.ttf", 0},
    {"/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf", 0},
    {"/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", 0.011f},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols2-Regular.ttf", 0},
};

TTF_Font* OpenFace(SDL_RWops* source)
{
    // Never shut down: fonts may be freed at the very end of the process.
    static const bool isReady = TTF_Init() == 0;
    // SDL_TRUE hands the source over to SDL_ttf, which closes it even when the font does not open.
    TTF_Font* const face = isReady && source ? TTF_OpenFontRW(source, SDL_TRUE, Font::PixelsPerEm) : nullptr;
    if (face)
        TTF_SetFontHinting(face, TTF_HINTING_NONE);
    return face;
}

} // namespace

std::shared_ptr<Font> Font::Parse(std::string_view bytes)
{
    auto font = std::make_shared<Font>();
    // The face goes on reading from this memory, so it is opened on the font's own copy and not on
    // the caller's bytes.
    font->mBytes = bytes;
    font->mFace = OpenFace(SDL_RWFromConstMem(font->mBytes.data(), static_cast<int>(bytes.size())));
    if (!font->mFace)
        throw std::runtime_error(std::string("a font cannot be read: ") + TTF_GetError());
    return font;
}

Font::~Font()
{
    TTF_CloseFont(mFace);
}

const std::vector<std::shared_ptr<Font>>& Font::SystemFonts()
{
    static const auto fonts = []
    {
        std::vector<std::shared_ptr<Font>> opened;
        for (const SystemFont& file : SystemFontFiles)
        {
            // A font that does not open stays in the list without a face. Has answers false for
            // it, and Default still finds a first entry.
            Font& font = *opened.emplace_back(std::make_shared<Font>());
            font.mFace = OpenFace(SDL_RWFromFile(file.path, "rb"));
            font.mExtraWeight = file.extraWeight;
            if (!font.mFace)
                Console::Write(LogLevel::Warning, std::string("There is no font ") + file.path);
        }
        return opened;
    }();
    return fonts;
}

Font& Font::Default()
{
    return *SystemFonts().front();
}

bool Font::Has(char32_t character) const
{
    return mFace && TTF_GlyphIsProvided32(mFace, character);
}

Font& Font::FontFor(char32_t character)
{
    if (Has(character))
        return *this;
    for (const auto& font : SystemFonts())
        if (font->Has(character))
            return *font;
    // No font has it, so this one draws its own box for missing characters.
    return *this;
}

Glyph& Font::Shape(std::string_view cluster)
{
    if (const auto known = mGlyphs.find(cluster); known != mGlyphs.end())
        return known->second;

    std::size_t offset = 0;
    const char32_t character = Utf8::Next(cluster, offset);
    // The first character alone picks the font. The call goes one level deep, because the other
    // font has the character and so picks itself.
    if (Font& other = FontFor(character); &other != this)
        return other.Shape(cluster);

    // The padding cancels out: 60 pixels with the cluster less 24 without it leave 36, which is
    // 0.75 em.
    const float pixels = mFace ? PaddedWidth(cluster, character) - PaddedWidth("", character) : PixelsPerEm * 0.6f;
    const Glyph glyph{this, std::string(cluster), character, std::max(pixels, 0.0f) / PixelsPerEm};
    return mGlyphs.emplace(cluster, glyph).first->second;
}

float Font::Kerning(const Glyph& left, const Glyph& right)
{
    Font& font = *left.font;
    const auto isLetter = [](char32_t c) { return c > ' ' && c < 0x0530 && (c < '0' || c > '9'); };
    if (&font != right.font || !font.mFace || !isLetter(left.character) || !isLetter(right.character))
        return 0;

    // Both glyphs belong to this font, so the addresses in the key live as long as the table.
    const auto [entry, isNew] = font.mKerning.try_emplace({&left, &right});
    if (isNew)
    {
        // A pair that measures 57 pixels is 1.1875 em; advances of 0.75 and 0.5 em then give a
        // kerning of -0.0625. The script 0 counts as Latin, as does any character that passed
        // isLetter.
        const int together = font.PaddedWidth(left.text + right.text, left.character) - font.PaddedWidth("", 0);
        entry->second = static_cast<float>(together) / PixelsPerEm - left.advance - right.advance;
    }
    return entry->second;
}

std::string Font::Pad(std::string_view text, char32_t script)
{
    // Without its script, HarfBuzz does not stack the Thai marks.
    TTF_SetFontScriptName(mFace, WritingSystem::IsThai(script) ? "Thai" : "Latn");

    // Fonts kern against the plain space.
    const std::string space = Has(0x00A0) ? "\u00A0" : " ";
    return space + std::string(text) + space;
}

int Font::PaddedWidth(std::string_view text, char32_t script)
{
    int width = 0;
    TTF_SizeUTF8(mFace, Pad(text, script).c_str(), &width, nullptr);
    return width;
}

Font::Bitmap Font::Rasterize(const Glyph& glyph)
{
    // Without any font, a block stands in for each character.
    constexpr int BlockWidth = PixelsPerEm / 2, BlockHeight = PixelsPerEm * 2 / 3;
    if (!mFace)
        return {BlockWidth,
                BlockHeight,
                {0, BlockHeight},
                std::vector<std::uint8_t>(BlockWidth * BlockHeight, glyph.character == ' ' ? 0 : 255)};

    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        TTF_RenderUTF8_Shaded(mFace, Pad(glyph.text, glyph.character).c_str(), {255, 255, 255, 255}, {0, 0, 0, 255}),
        &SDL_FreeSurface);
    if (!surface)
        return {};

    // The palette of a shaded surface is a ramp, so an index is a coverage.
    const Vector2 pen{PaddedWidth("", glyph.character) / 2.0f, static_cast<float>(TTF_FontAscent(mFace))};
    Bitmap bitmap{surface->w, surface->h, pen, {}};
    for (int y = 0; y < surface->h; ++y)
    {
        const auto* const row = static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch;
        bitmap.coverage.insert(bitmap.coverage.end(), row, row + surface->w);
    }
    return bitmap;
}

} // namespace brigade
