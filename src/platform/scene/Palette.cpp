/*
 * Turns the text of a colour into a Color. Parse fills a palette's map from name to hex colour,
 * and ColorOf resolves what assets write: it splits off an opacity after a slash, looks a name up
 * in the shared palette and otherwise reads hex digits. Text that fits none of these ends in a
 * runtime_error.
 */
#include "platform/scene/Palette.h"

#include "platform/assets/AssetSource.h"
#include "platform/io/JsonMistakes.h"

#include <charconv>
#include <cstdint>
#include <stdexcept>

namespace brigade
{

namespace
{

template <class Number, class... Base>
Number ReadColorNumber(std::string_view text, Base... base)
{
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    // from_chars stops at the first character that does not fit, so "1G" would pass as 1 without
    // the check of the end.
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("a colour cannot have the digits " + std::string(text));
    return number;
}

Color ReadHexColor(std::string_view text)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        throw std::runtime_error("there is no colour " + std::string(text));
    // In "#E2A862" channel(1) reads "E2", 226 / 255 = 0.886, while channel(7) lies past the end
    // and gives an alpha of 1.
    const auto channel = [text](std::size_t at)
    { return at < text.size() ? ReadColorNumber<std::uint8_t>(text.substr(at, 2), 16) / 255.0f : 1; };
    return {channel(1), channel(3), channel(5), channel(7)};
}

} // namespace

std::shared_ptr<Palette> Palette::Parse(std::string_view text)
{
    const JsonDocument json = JsonMistakes::Parse(text);
    auto palette = std::make_shared<Palette>();
    for (const auto& [name, color] : json.GetObject())
        palette->mColors.emplace(name.Get<std::string>(), ReadHexColor(color.Get<std::string>()));
    return palette;
}

Color Palette::ColorOf(std::string_view text)
{
    if (const std::size_t slash = text.find('/'); slash != text.npos)
    {
        Color color = ColorOf(text.substr(0, slash));
        color.a *= ReadColorNumber<float>(text.substr(slash + 1));
        return color;
    }
    // A name that the palette lacks falls through to ReadHexColor, which throws because it has no
    // '#'.
    if (const auto palette = text.starts_with('#') ? nullptr : AssetSource::Load<Palette>(Path))
        if (const auto found = palette->mColors.find(text); found != palette->mColors.end())
            return found->second;
    return ReadHexColor(text);
}

} // namespace brigade
