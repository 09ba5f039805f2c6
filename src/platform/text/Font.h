#pragma once

#include "platform/assets/Asset.h"
#include "platform/text/Glyph.h"

#include <SDL_ttf.h>

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A TrueType or OpenType font. What it lacks comes from the system's fonts for Latin, Thai and Chinese.
class Font : public Asset
{
public:
    /// The size at which glyphs are shaped and drawn. Distance fields make every other size of it.
    static constexpr int PixelsPerEm = 48;

    /// How much of each pixel a glyph covers. Row 0 is at the top.
    struct Bitmap
    {
        int width = 0, height = 0;
        Vector2 pen; ///< in pixels from the upper left corner
        std::vector<std::uint8_t> coverage;
    };

    /// Reads a font file. Throws when it is none.
    static std::shared_ptr<Font> Parse(std::string_view bytes);

    /// The font of labels that name none.
    static Font& Default();

    ~Font() override;

    /// The glyph of one character with its combining marks; a box when no font has it. It lives as long as this font.
    Glyph& Shape(std::string_view cluster);

    /// What to add to the advance between two glyphs, in ems.
    static float Kerning(const Glyph& left, const Glyph& right);

    /// Draws a glyph of this font's own.
    Bitmap Rasterize(const Glyph& glyph);

    /// How far its outlines are moved outwards, in ems, to go with bolder fonts.
    float ExtraWeight() const { return mExtraWeight; }

private:
    static const std::vector<std::shared_ptr<Font>>& SystemFonts();

    Font& FontFor(char32_t character);
    bool Has(char32_t character) const;

    /// The width of a text between two spaces, which take in whatever overhangs; in pixels.
    int PaddedWidth(std::string_view text, char32_t script);
    std::string Pad(std::string_view text, char32_t script);

    std::string mBytes; ///< FreeType reads from them for as long as the face is open
    TTF_Font* mFace = nullptr;
    float mExtraWeight = 0;
    std::map<std::string, Glyph, std::less<>> mGlyphs;
    std::map<std::pair<const Glyph*, const Glyph*>, float> mKerning;
};

} // namespace brigade
