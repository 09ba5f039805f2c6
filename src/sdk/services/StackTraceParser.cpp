/*
 * Picks class, method, file and line number out of the lines of a stack trace by plain scanning.
 * Each line is first read from its end for a file position and, failing that, searched for a bare
 * call; lines without a call are left out. The symbol is cut from the line last, whichever way the
 * frame was found.
 */
#include "sdk/services/StackTraceParser.h"

#include <algorithm>
#include <cctype>

namespace brigade
{

namespace
{

constexpr size_t NotFound = std::string_view::npos;

/// The first `class.method` whose argument list opens before `limit`. Within one word the last such method counts.
std::optional<StackFrame> FindCall(std::string_view line, size_t limit)
{
    for (size_t start = 0; start < limit;)
    {
        const size_t end = std::min(line.find_first_of(" \t\v\f\r", start), line.size());
        const std::string_view word = line.substr(start, end - start);
        // Tries the longest method end first. In "A.B.Method (int x)" the whole word has 10
        // characters, so the bracket is looked for at 11, past the blank, and the last dot at 3
        // splits "A.B" from "Method".
        for (size_t length = word.size(); length > 0; --length)
        {
            // One blank may stand between the method and its arguments.
            const size_t open = start + length + (length == word.size());
            // The limit is tested first, which keeps line[open] within the line.
            if (open >= limit || line[open] != '(' || word[length - 1] == '.')
                continue;
            const size_t dot = word.rfind('.', length - 1);
            // No shorter end can turn up a usable dot either, so the next word is tried.
            if (dot == NotFound || dot == 0)
                break;
            const std::string className(word.substr(0, dot));
            return StackFrame{className, std::string(word.substr(dot + 1, length - dot - 1)), className, "0", ""};
        }
        start = end + 1;
    }
    return std::nullopt;
}

/// Reads backwards: the last `:digits`, the path separator before it, and the end of the arguments before that.
std::optional<StackFrame> FindCallWithFile(std::string_view line)
{
    size_t digits = line.size();
    // Stepping below 0 wraps round to NotFound, which ends the search on an empty line or one
    // without a number.
    while (--digits != NotFound &&
           !(digits > 0 && line[digits - 1] == ':' && std::isdigit(static_cast<unsigned char>(line[digits]))))
        continue;
    // Starting at digits - 3 leaves at least one character for the file name. In "A.B.Method (int
    // x) (at path/File:42)" digits is 33 and the separator 27, so the name is the 4 characters
    // from 28, "File".
    const size_t separator = digits != NotFound && digits > 2 ? line.find_last_of("/|\\", digits - 3) : NotFound;
    const size_t close = separator != NotFound ? line.substr(0, separator).rfind(") ") : NotFound;
    auto frame = close != NotFound ? FindCall(line, close) : std::nullopt;
    if (!frame)
        return std::nullopt;

    // For an unknown file the frame keeps the class as its file and "0" as its line.
    if (const auto file = line.substr(separator + 1, digits - separator - 2); file != "<filename unknown>")
    {
        frame->file = file;
        // If the digits reach the end of the line the count is huge, and substr cuts it to what is
        // there.
        frame->line = line.substr(digits, line.find_first_not_of("0123456789", digits) - digits);
    }
    return frame;
}

} // namespace

std::vector<StackFrame> StackTraceParser::ParseStackTraceString(std::string_view stackTrace)
{
    std::vector<StackFrame> frames;
    for (size_t start = 0; start < stackTrace.size();)
    {
        const size_t end = std::min(stackTrace.find('\n', start), stackTrace.size());
        if (auto frame = ParseFrameString(stackTrace.substr(start, end - start)))
            frames.push_back(std::move(*frame));
        start = end + 1;
    }
    return frames;
}

std::optional<StackFrame> StackTraceParser::ParseFrameString(std::string_view line)
{
    auto frame = FindCallWithFile(line);
    if (const size_t close = line.rfind(')'); !frame && close != NotFound)
        frame = FindCall(line, close);
    // Drops the blank before "(at" as well: the example above gives "A.B.Method (int x)". The test
    // for 0 keeps marker - 1 from wrapping.
    if (const size_t marker = line.find("(at"); frame && marker != NotFound && marker > 0)
        frame->symbol = line.substr(0, marker - 1);
    return frame;
}

} // namespace brigade
