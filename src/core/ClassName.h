#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <typeinfo>

namespace brigade
{

/// The short name of a class, without what it is declared in and without template arguments: "out_of_range".
std::string ClassName(const std::type_info& type);

/// The log's line about a caught exception: "out_of_range: A routine failed: no such pan". The crash reporter files it
/// under the class before the first colon.
std::string FailureLine(std::string_view what, const std::exception& error);

} // namespace brigade
