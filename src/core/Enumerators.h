#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace brigade
{

/// Holds "Values = {brigade::Team::NoTeam, (brigade::Team)7}", with brackets that depend on the compiler.
template <auto... Values>
const char* EnumeratorSpelling()
{
    return __PRETTY_FUNCTION__;
}

/// The enumerators in the spelling of the values 0, 1, 2 ...; a number that has none is spelled as a cast.
std::map<std::string, int> EnumeratorsIn(std::string_view spelling);

/// The members of an enumeration by name, for scripts and texts. Only the values from 0 to Last are found.
template <auto Last>
std::map<std::string, int> EnumeratorsUpTo()
{
    return []<int... Numbers>(std::integer_sequence<int, Numbers...>)
    {
        return EnumeratorsIn(EnumeratorSpelling<static_cast<decltype(Last)>(Numbers)...>());
    }
    (std::make_integer_sequence<int, static_cast<int>(Last) + 1>());
}

} // namespace brigade
