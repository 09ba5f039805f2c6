#pragma once

#include <string_view>
#include <vector>

namespace brigade
{

/// A piece of a table cell that has a syntax of its own. Whatever does not fit throws std::invalid_argument.
class CellText
{
public:
    explicit CellText(std::string_view text) : mText(text) {}

    std::string_view Text() const { return mText; }

    /// The pieces between separators, empty ones included; none for an empty text.
    std::vector<CellText> Split(char separator) const;

    /// The same without the empty ones.
    std::vector<CellText> SplitNonEmpty(char separator) const;

    /// One of the pieces between separators.
    CellText Field(char separator, size_t index) const;

    /// The text without its first and last character, which are brackets.
    CellText Inside() const;

    /// The text without the blanks around it.
    CellText Trimmed() const;

    /// The decimal integer that it is.
    int Int() const;

    /// Refuses the text.
    [[noreturn]] void Fail() const;

private:
    std::string_view mText;
};

} // namespace brigade
