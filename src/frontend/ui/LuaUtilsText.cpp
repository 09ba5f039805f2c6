/*
 * Gives scripts their text operations: writing to labels, building strings from localized keys and
 * placeholders, and measuring or limiting text by display width. SetText prefers an object's
 * LocalizationText and falls back to the label itself. ReplaceText and AppendText start from the
 * text of a key, or from the label's own when the key is empty, and finish in ShowBuiltText.
 * Widths are counted in columns, one or two for each decoded UTF-8 character. A null component is
 * ignored, while a malformed format string throws.
 */
#include "config/DataManager.h"
#include "framework/ports/ConfigValues.h"
#include "frontend/settings/LocalizationText.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/text/Utf8.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"

#include <charconv>
#include <fmt/core.h>
#include <ranges>
#include <stdexcept>

#include "common.pb.h"

namespace brigade
{

namespace
{

// Gives two columns to the whole span from U+2E80 to U+FFEF and to all above U+FFFF, emoji among
// them. The ideographic comma U+3001 thus counts 2 here, but 1 in CheckStringLength.
int WidthOf(char32_t character)
{
    return (character >= 0x2E80 && character <= 0xFFEF) || character > 0xFFFF ? 2 : 1;
}

std::string Localized(const std::string& str, bool isKey)
{
    return isKey ? LocalizationManager::GetString(str) : str;
}

std::string BaseTextOf(const Label& label, std::string_view key)
{
    return key.empty() ? label.text : LocalizationManager::GetString(key);
}

/// Shows a text that was built on the one of a key. Without a key, the label's own text must come back when its panel
/// is shown again, since the scripts then build on it anew.
void ShowBuiltText(Label& label, std::string_view key, std::string text)
{
    LocalizationText* const localized = key.empty() ? nullptr : label.GetComponent<LocalizationText>();
    if (localized)
        localized->SetContent(text);
    label.text = std::move(text);
}

/// The text of a placeholder, which is given without its braces: index[,width][:format]. Strings have no formats.
std::string FillPlaceholder(std::string_view placeholder, const std::vector<std::string>& values)
{
    // Bounds the padding that a format can ask for, and keeps INT_MIN, whose magnitude no int can
    // hold, away from std::abs.
    constexpr int MaxWidth = 1000000;
    const char* const end = placeholder.data() + placeholder.size();
    size_t index = 0;
    int width = 0;
    auto read = std::from_chars(placeholder.data(), end, index);
    if (read.ec == std::errc() && read.ptr != end && *read.ptr == ',')
        read = std::from_chars(read.ptr + 1, end, width);
    // The index must come first, without spaces, so "{}" and "{ 0}" throw. Whatever follows a
    // colon is ignored.
    if (read.ec != std::errc() || (read.ptr != end && *read.ptr != ':') || index >= values.size() || width > MaxWidth ||
        width < -MaxWidth)
        throw std::invalid_argument(fmt::format("no value for the placeholder {{{}}}", placeholder));

    // A positive width pads on the left and a negative one on the right: for "abc", 5 puts two
    // spaces before it and -5 two after it. A longer value stays whole.
    const std::string padding(std::max(0, std::abs(width) - Utf8::Length(values[index])), ' ');
    return width < 0 ? values[index] + padding : padding + values[index];
}

} // namespace

// The component itself is tried as a Label only when no LocalizationText is found; if it is no
// Label either, nothing changes.
void LuaUtils::SetText(Component* comp, const std::string& str, bool isKey)
{
    if (!comp)
        return;
    if (LocalizationText* const localized = comp->GetComponent<LocalizationText>())
        isKey ? localized->SetAlias(str) : localized->SetContent(str);
    else if (auto* const label = dynamic_cast<Label*>(comp))
        label->text = Localized(str, isKey);
}

void LuaUtils::Set3dText(Label* text, const std::string& str, bool isKey)
{
    SetText(text, str, isKey);
}

void LuaUtils::ReplaceText(Label* text, std::string_view textKey, const std::string& targetStr, bool key)
{
    if (!text)
        return;
    std::string result = BaseTextOf(*text, textKey);
    const std::string replacement = Localized(targetStr, key);
    // Stepping over the inserted text matters when the replacement itself contains "XXX": it would
    // otherwise be found again without end.
    for (size_t place = 0; (place = result.find("XXX", place)) != result.npos; place += replacement.size())
        result.replace(place, 3, replacement);
    ShowBuiltText(*text, textKey, std::move(result));
}

// Without a key, each call adds to what the label holds already, so suffixes pile up; with a key,
// each call starts from the localized text.
void LuaUtils::AppendText(Label* text, std::string_view textKey, std::string_view suffix)
{
    if (text)
        ShowBuiltText(*text, textKey, BaseTextOf(*text, textKey).append(suffix));
}

void LuaUtils::SetTextSize(Component* comp, int size)
{
    if (Label* const label = comp ? comp->GetComponent<Label>() : nullptr)
        label->fontSize = static_cast<float>(size);
}

std::string LuaUtils::GetStringForKey(std::string_view key)
{
    return LocalizationManager::GetString(key);
}

// Doubled braces are tested before placeholders, so "{{{0}}}" with the value "a" gives "{a}".
// Going byte by byte is enough, as no byte of a multi-byte UTF-8 character equals a brace. No
// format gives no result, which differs from the empty string that an empty format gives.
std::optional<std::string> LuaUtils::GetStringFormatByTable(const std::optional<std::string>& format,
                                                            const std::vector<std::string>& values)
{
    if (!format)
        return std::nullopt;
    std::string result;
    for (std::string_view rest = *format; !rest.empty();)
    {
        size_t used = 1;
        if (rest.starts_with("{{") || rest.starts_with("}}"))
        {
            result += rest[0];
            used = 2;
        }
        else if (rest[0] == '{' && rest.find('}') != rest.npos)
        {
            used = rest.find('}') + 1;
            result += FillPlaceholder(rest.substr(1, used - 2), values);
        }
        else if (rest[0] == '{' || rest[0] == '}')
            throw std::invalid_argument("an unpaired brace in " + *format);
        else
            result += rest[0];
        rest.remove_prefix(used);
    }
    return result;
}

int LuaUtils::CheckStringLength(std::string_view s)
{
    int width = 0;
    for (size_t offset = 0; offset < s.size();)
    {
        const char32_t c = Utf8::Next(s, offset);
        // Narrower than WidthOf: full-width forms such as U+FF01 count 1 here, so the two measures
        // are not interchangeable.
        const bool isWide =
            (c >= 0x3040 && c <= 0x30FF) || (c >= 0x3200 && c <= 0x9FBF) || (c >= 0xAC00 && c <= 0xD7AF) || c > 0xFFFF;
        width += isWide ? 2 : 1;
    }
    return width;
}

// Answers the width of the text in WidthOf's columns, which LimitInputField compares with its
// limit.
int LuaUtils::GetStringPlaceholder(std::string_view text)
{
    int width = 0;
    for (size_t offset = 0; offset < text.size();)
        width += WidthOf(Utf8::Next(text, offset));
    return width;
}

// With a count of 4, "abcdef" becomes "abcd", a break, then "ef". Every line gets a newline, the
// last one too, so an empty text gives a single newline.
std::string LuaUtils::GetChatLineBreakString(std::string_view text, int count)
{
    constexpr int MaxLines = 2;
    // Lines that the text already has use up the allowance: "abc\nde" with a count of 2 gets no
    // break but becomes "ab...\nde\n".
    auto lines = std::ranges::count(text, '\n') + 1;
    std::string result;
    for (size_t start = 0; start <= text.size();)
    {
        // On the last line find answers npos, and substr cuts the huge length down to what is
        // left.
        const std::string_view line = text.substr(start, text.find('\n', start) - start);
        int width = 0;
        for (size_t offset = 0; offset < line.size();)
        {
            const char32_t character = Utf8::Next(line, offset);
            width += WidthOf(character);
            if (width > count)
            {
                if (++lines > MaxLines)
                {
                    result += "...";
                    // Ends this line only; the lines after it are still copied.
                    break;
                }
                result += "\n\r";
                width = 0;
            }
            Utf8::Append(result, character);
        }
        result += '\n';
        start += line.size() + 1;
    }
    return result;
}

// A character is accepted while the sum stays within the limit: at a limit of 5, after two wide
// characters, a narrow one fits and a wide one does not.
void LuaUtils::LimitInputField(InputField* f, int limitNum)
{
    if (f)
        f->onValidateInput = [limitNum](const std::string& typed, char32_t character)
        { return GetStringPlaceholder(typed) + WidthOf(character) <= limitNum; };
}

void LuaUtils::SetServerListDropdownOptions(Dropdown* comp)
{
    if (!comp)
        return;
    const std::string version = ConfigValues::Instance().LocalConfig("apk_ver");
    std::vector<std::string> options;
    // A row without a version is offered to every client; any other must match the local "apk_ver"
    // exactly.
    for (const RES::PB_ServerList& row : DataManager::Instance()->GetIntALL<RES::PB_ServerList>())
        if (row.version().empty() || row.version() == version)
            options.push_back(fmt::format("{0}={1}={2}", row.id_key(), row.name(), row.url()));
    comp->SetOptions(std::move(options));
}

} // namespace brigade
