#include "framework/ui/ShortName.h"

#include <cctype>
#include <google/protobuf/descriptor.h>
#include <string_view>

namespace brigade
{

namespace
{

/// The rest of a value's name behind that of its enumeration, whatever their case and underscores; the whole name when
/// it does not begin so, or ends there.
std::string_view WithoutPrefix(std::string_view name, std::string_view enumeration)
{
    size_t place = 0;
    for (const char letter : enumeration)
    {
        if (letter == '_')
            continue;
        place = name.find_first_not_of('_', place);
        if (place == name.npos || std::tolower(name[place]) != std::tolower(letter))
            return name;
        ++place;
    }
    place = name.find_first_not_of('_', place);
    return place == name.npos ? name : name.substr(place);
}

} // namespace

std::string ShortName(const google::protobuf::EnumValueDescriptor& value)
{
    std::string result;
    char previous = '_';
    for (const char letter : WithoutPrefix(value.name(), value.type()->name()))
    {
        const bool beginsWord = previous == '_' || std::isdigit(previous);
        if (letter != '_')
            result += static_cast<char>(beginsWord               ? std::toupper(letter)
                                        : std::isupper(previous) ? std::tolower(letter)
                                                                 : letter);
        previous = letter;
    }
    return std::isdigit(result[0]) ? "_" + result : result;
}

} // namespace brigade
