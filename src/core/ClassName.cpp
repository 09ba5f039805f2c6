/*
 * Turns runtime type information into short class names and builds failure lines from them.
 */
#include "core/ClassName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace brigade
{

std::string ClassName(const std::type_info& type)
{
    // The demangler allocates with malloc, hence std::free; when it fails, the mangled name is
    // used.
    const std::unique_ptr<char, void (*)(void*)> demangled(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           std::free);

    // Brackets hold template arguments, parameters, ABI tags and "anonymous namespace".
    std::string name;
    int depth = 0;
    // A colon at depth 0 drops what was gathered so far: a::B<c::D>::E leaves E.
    for (const char letter : std::string_view(demangled ? demangled.get() : type.name()))
        if (std::string_view("<([{").find(letter) != std::string_view::npos)
            ++depth;
        else if (std::string_view(">)]}").find(letter) != std::string_view::npos)
            --depth;
        else if (depth == 0 && letter == ':')
            name.clear();
        else if (depth == 0)
            name += letter;
    return name;
}

std::string FailureLine(std::string_view what, const std::exception& error)
{
    // Since std::exception is polymorphic, typeid gives the object's own class, not the base.
    return ClassName(typeid(error)).append(": ").append(what).append(" failed: ").append(error.what());
}

} // namespace brigade
