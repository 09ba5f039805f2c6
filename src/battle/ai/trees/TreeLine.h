#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// One line of a tree's text with the lines indented below it, read token by token from the left. Whatever goes wrong
/// throws std::invalid_argument, which tells where.
class TreeLine
{
public:
    /// The lines of a text that are not indented. Comments and empty lines are dropped.
    static std::vector<TreeLine> Split(std::string_view file, std::string_view text);

    /// The next token: a name, a number, a text in its quotes or a sign; empty at the end of the line.
    std::string_view Peek() const;

    /// Takes the next token, which must exist.
    std::string_view Take();

    /// Takes the next token if it is that one.
    bool Accept(std::string_view token);

    /// Takes the next token, which must be that one.
    void Expect(std::string_view token);

    /// Nothing may be left.
    void ExpectEnd() const;

    [[noreturn]] void Fail(std::string_view reason) const;

    std::vector<TreeLine> children;

private:
    TreeLine(std::string_view file, int number, std::string_view text) : mFile(file), mNumber(number), mRest(text) {}

    std::string_view mFile;
    int mNumber;
    std::string_view mRest;
};

} // namespace brigade
