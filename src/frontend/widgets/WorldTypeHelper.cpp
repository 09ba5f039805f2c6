/*
 * Splits a rich text into tags and the plain text between them, so that its beginning can be shown
 * without cutting a tag in two. Init parses the text into sWords and counts its visible units with
 * TakeCharacters, the function GetWord cuts with, so both measure alike. The state is static:
 * GetWord works on the text that Init was given last.
 */
#include "frontend/widgets/WorldTypeHelper.h"

#include "platform/text/Utf8.h"

#include <algorithm>
#include <limits>
#include <string_view>

namespace brigade
{

namespace
{

/// The length of the tag that the text begins with; 0 when it begins with none of those that count.
size_t TagLength(std::string_view text)
{
    for (const std::string_view tag : {"<b>", "</b>", "<i>", "</i>", "</size>", "</color>"})
        if (text.starts_with(tag))
            return tag.size();

    const bool isSize = text.starts_with("<size=");
    if (!isSize && !text.starts_with("<color=#"))
        return 0;
    const size_t start = isSize ? 6 : 8;
    const size_t end = text.find_first_not_of(isSize ? "0123456789" : "0123456789abcdefghijklmnopqrstuvwxyz", start);
    const size_t digits = end - start;
    // "<size=24>" ends at index 8 after two digits and gives 9. A tag with no closing bracket
    // gives 0 and is shown as plain text.
    return end != text.npos && text[end] == '>' && (isSize ? digits > 0 : digits == 6 || digits == 8) ? end + 1 : 0;
}

/// The longest start of the text that has at most `budget` units, which are taken off.
std::string_view TakeCharacters(std::string_view text, int& budget)
{
    size_t end = 0;
    for (size_t next = 0; next < text.size(); end = next)
    {
        // Next moves past the character, but `end` follows only when the budget covers it, so a
        // character of two units is not halved.
        const int units = Utf8::Next(text, next) > 0xFFFF ? 2 : 1;
        if (units > budget)
            break;
        budget -= units;
    }
    return text.substr(0, end);
}

} // namespace

void WorldTypeHelper::Init(std::string word)
{
    sAllWord = std::move(word);
    // The list begins and ends with a text node, which may be empty, so back() can take plain
    // characters at any time.
    sWords.assign(1, {{}, WordType::Txt});
    for (std::string_view rest = sAllWord; !rest.empty();)
    {
        const size_t length = TagLength(rest);
        if (length == 0)
            sWords.back().Word += rest[0];
        else
        {
            sWords.push_back(
                {std::string(rest.substr(0, length)), rest[1] == '/' ? WordType::RichEnd : WordType::RichStart});
            sWords.push_back({{}, WordType::Txt});
        }
        rest.remove_prefix(std::max<size_t>(length, 1));
    }

    constexpr int Plenty = std::numeric_limits<int>::max();
    int budget = Plenty;
    for (const WordNode& node : sWords)
        if (node.Type == WordType::Txt)
            TakeCharacters(node.Word, budget);
    RawLength = Plenty - budget;
}

std::string WorldTypeHelper::GetWord(int n)
{
    if (n >= RawLength)
        return sAllWord;
    std::string result;
    int openTags = 0;
    bool isCut = false;
    for (const WordNode& node : sWords)
    {
        // After the cut, tags are still copied until none is open: "a<b>bc</b>d" with n = 2 gives
        // "a<b>b</b>".
        if (isCut && openTags <= 0)
            break;
        if (node.Type != WordType::Txt)
        {
            result += node.Word;
            openTags += node.Type == WordType::RichStart ? 1 : -1;
        }
        else if (!isCut)
        {
            const std::string_view shown = TakeCharacters(node.Word, n);
            result += shown;
            isCut = shown.size() < node.Word.size();
        }
    }
    return result;
}

} // namespace brigade
