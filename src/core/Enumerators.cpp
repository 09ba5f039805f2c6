/*
 * Parses enumerator names and their positions out of a text that lists them.
 */
#include "core/Enumerators.h"

#include <algorithm>

namespace brigade
{

std::map<std::string, int> EnumeratorsIn(std::string_view spelling)
{
    std::map<std::string, int> enumerators;
    // The 10 covers the nine characters of the marker and the opening bracket.
    spelling.remove_prefix(spelling.find("Values = ") + 10);
    spelling = spelling.substr(0, spelling.find_first_of("}>"));
    for (int number = 0; !spelling.empty(); ++number)
    {
        const std::string_view value = spelling.substr(0, spelling.find(','));
        // Unnamed values are skipped but still counted: {E::A, (E)1, E::B} gives A 0 and B 2.
        if (value.find('(') == value.npos && value.find(':') != value.npos)
            enumerators.emplace(value.substr(value.rfind(':') + 1), number);
        spelling.remove_prefix(std::min(value.size() + 1, spelling.size()));
    }
    return enumerators;
}

} // namespace brigade
