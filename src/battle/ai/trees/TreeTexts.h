#pragma once

#include <span>
#include <string_view>

namespace brigade
{

/// The text of a behaviour tree, in the notation of README.md.
struct TreeText
{
    std::string_view name;
    std::string_view text;
};

/// The trees in data/, which the build copies into the program.
std::span<const TreeText> BuiltInTrees();

/// The fields that they share, from the same folder.
std::string_view BuiltInTreeFields();

} // namespace brigade
