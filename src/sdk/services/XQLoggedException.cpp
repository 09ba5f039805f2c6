#include "sdk/services/XQLoggedException.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

namespace brigade
{

XQLoggedException::XQLoggedException(std::string name, const std::string& message, std::string stackTrace)
    : std::runtime_error(message), Name(std::move(name)), CustomStackTrace(std::move(stackTrace)),
      ParsedStackTrace(StackTraceParser::ParseStackTraceString(CustomStackTrace))
{
}

XQLoggedException XQLoggedException::FromException(const std::exception& exception)
{
    if (const auto* logged = dynamic_cast<const XQLoggedException*>(&exception))
        return *logged;

    const char* const mangled = typeid(exception).name();
    const std::unique_ptr<char, void (*)(void*)> demangled(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                           std::free);
    std::string name = demangled ? demangled.get() : mangled;
    name.erase(0, name.rfind(':', name.find('<')) + 1);
    return {name, exception.what()};
}

} // namespace brigade
