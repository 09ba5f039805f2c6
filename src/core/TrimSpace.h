#pragma once

#include <string_view>

namespace brigade
{

/// The UTF-8 text without the white space around it.
std::string_view TrimSpace(std::string_view text);

} // namespace brigade
