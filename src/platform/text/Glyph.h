#pragma once

#include "fixedpoint/EngineVectors.h"

#include <string>

namespace brigade
{

class Font;

/// A character with its combining marks, as one font shapes them. Lengths are in ems.
struct Glyph
{
    Font* font = nullptr;
    std::string text;
    char32_t character = 0; ///< the first of the text
    float advance = 0;

    // GlyphAtlas fills these in.
    int atlasGeneration = 0;
    Vector2 min{}, max{};     ///< its picture, seen from the pen on the baseline; empty for a space
    Vector2 uvMin{}, uvMax{}; ///< the same corners in the atlas
};

} // namespace brigade
