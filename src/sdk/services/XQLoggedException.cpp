/*
 * Turns an exception into the named record with message and stack frames that a crash report
 * holds.
 */
#include "sdk/services/XQLoggedException.h"

#include "core/ClassName.h"

namespace brigade
{

// The frames are parsed from the member, because the parameter has been moved from by then.
// CustomStackTrace must therefore stay declared before ParsedStackTrace.
XQLoggedException::XQLoggedException(std::string name, const std::string& message, std::string stackTrace)
    : std::runtime_error(message), Name(std::move(name)), CustomStackTrace(std::move(stackTrace)),
      ParsedStackTrace(StackTraceParser::ParseStackTraceString(CustomStackTrace))
{
}

XQLoggedException XQLoggedException::FromException(const std::exception& exception)
{
    if (const auto* logged = dynamic_cast<const XQLoggedException*>(&exception))
        return *logged;
    return {ClassName(typeid(exception)), exception.what()};
}

} // namespace brigade
