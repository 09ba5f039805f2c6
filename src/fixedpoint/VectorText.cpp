/*
 * Joins any number of components into one bracketed text, through float, so it suits display and
 * not simulation.
 */
#include "fixedpoint/VectorText.h"

#include <array>
#include <charconv>

namespace brigade
{

std::string VectorText(std::initializer_list<FP> components)
{
    std::string text = "(";
    for (const FP component : components)
    {
        // A length of one means that only the bracket is there, so no comma comes first.
        if (text.size() > 1)
            text += ", ";
        std::array<char, 32> digits; // the integer part has ten at the most
        const auto end =
            std::to_chars(digits.begin(), digits.end(), component.AsFloat(), std::chars_format::fixed, 1).ptr;
        text.append(digits.begin(), end);
    }
    return text + ")";
}

} // namespace brigade
