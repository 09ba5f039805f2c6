#pragma once

#include "core/TypeName.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace brigade
{

/// The members of an enumeration by name, for ScriptMachine::SetConstants. Only the values from 0 to Last are found.
template <auto Last>
std::map<std::string, int> EnumeratorsUpTo()
{
    std::map<std::string, int> members;
    const auto add = [&](std::string_view name, int value)
    {
        // The compiler prints a value without a name as a cast of its number.
        name.remove_prefix(name.find_last_of(":)") + 1);
        if (name.find_first_not_of("0123456789") != name.npos)
            members.emplace(name, value);
    };
    [&]<int... Values>(std::integer_sequence<int, Values...>)
    {
        (add(MemberName<static_cast<decltype(Last)>(Values)>(), Values), ...);
    }
    (std::make_integer_sequence<int, static_cast<int>(Last) + 1>());
    return members;
}

} // namespace brigade
