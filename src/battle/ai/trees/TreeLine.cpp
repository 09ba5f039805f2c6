/*
 * Cuts an indented text into a tree of lines and then reads each line token by token. Split drops
 * comments and blank lines and hangs each line below the last one that is a level less deep. Take,
 * Accept and Expect all look through Peek and shorten the rest of the line, so a token that was
 * taken cannot be read again. The lines hold views, so the text and its name must outlive them.
 */
#include "battle/ai/trees/TreeLine.h"

#include <algorithm>
#include <fmt/core.h>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr size_t IndentWidth = 2;

bool IsWordCharacter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

// The text must not be empty. A quote that is never closed takes the whole rest of the line.
size_t TokenLength(std::string_view text)
{
    if (text[0] == '"')
        return std::min(text.find('"', 1), text.size() - 1) + 1;
    // Tried before single characters, or "<=" would fall apart into "<" and "=".
    for (const std::string_view sign : {"==", "!=", "<=", ">=", "->"})
    {
        if (text.starts_with(sign))
            return sign.size();
    }
    if (!IsWordCharacter(text[0]) && text[0] != '-')
        return 1;
    return std::find_if_not(text.begin() + 1, text.end(), IsWordCharacter) - text.begin();
}

} // namespace

std::vector<TreeLine> TreeLine::Split(std::string_view file, std::string_view text)
{
    std::vector<TreeLine> lines;
    for (int number = 1; !text.empty(); ++number)
    {
        const std::string_view content = text.substr(0, text.find_first_of("#\r\n"));
        text.remove_prefix(std::min(text.find('\n'), text.size() - 1) + 1);
        const size_t indent = content.find_first_not_of(' ');
        if (indent == std::string_view::npos)
            continue;

        TreeLine line(file, number, content.substr(indent));
        std::vector<TreeLine>* siblings = &lines;
        // An indent of 4 goes down twice: to the children of the last top line, then to those of
        // its last child.
        for (size_t column = 0; column < indent; column += IndentWidth)
        {
            if (siblings->empty() || indent % IndentWidth != 0)
                line.Fail("wrong indentation");
            siblings = &siblings->back().children;
        }
        siblings->push_back(std::move(line));
    }
    return lines;
}

std::string_view TreeLine::Peek() const
{
    return mRest.empty() ? mRest : mRest.substr(0, TokenLength(mRest));
}

std::string_view TreeLine::Take()
{
    const std::string_view token = Peek();
    if (token.empty())
        Fail("the line ends too early");
    // Skipping the spaces here keeps the rest starting at a token, which Peek relies on.
    mRest.remove_prefix(std::min(mRest.find_first_not_of(' ', token.size()), mRest.size()));
    return token;
}

bool TreeLine::Accept(std::string_view token)
{
    if (Peek() != token)
        return false;
    Take();
    return true;
}

void TreeLine::Expect(std::string_view token)
{
    if (!Accept(token))
        Fail(fmt::format("expected '{}'", token));
}

void TreeLine::ExpectEnd() const
{
    if (!mRest.empty())
        Fail(fmt::format("unexpected '{}'", mRest));
}

void TreeLine::Fail(std::string_view reason) const
{
    throw std::invalid_argument(fmt::format("{}:{}: {}", mFile, mNumber, reason));
}

} // namespace brigade
