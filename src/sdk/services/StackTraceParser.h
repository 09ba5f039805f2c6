#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// One frame of a crash report.
struct StackFrame
{
    std::string className;
    std::string method;
    std::string file;   ///< the class when it is not known
    std::string line;   ///< "0" when it is not known
    std::string symbol; ///< what stands before " (at"

    bool operator==(const StackFrame&) const = default;
};

/// Reads lines such as `A.B.Method (int x) (at path/File:42)`; what follows the arguments is optional.
class StackTraceParser
{
public:
    /// The frames of the lines that hold one.
    static std::vector<StackFrame> ParseStackTraceString(std::string_view stackTrace);

    static std::optional<StackFrame> ParseFrameString(std::string_view line);
};

} // namespace brigade
