#pragma once

#include "sdk/services/StackTraceParser.h"

#include <stdexcept>

namespace brigade
{

/// What the crash reporter records; `what()` is the reason.
class XQLoggedException : public std::runtime_error
{
public:
    XQLoggedException(std::string name, const std::string& message, std::string stackTrace = {});

    /// One of these stays as it is; any other is named after its class, without the namespace.
    static XQLoggedException FromException(const std::exception& exception);

    std::string Name;
    std::string CustomStackTrace;
    std::vector<StackFrame> ParsedStackTrace;
};

} // namespace brigade
