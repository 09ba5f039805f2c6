#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// The compression of uploaded traces.
class Bzip2
{
public:
    /// One stream with the largest block size; a failure is logged and gives nothing.
    static std::optional<std::string> Compress(std::string_view bytes);
};

} // namespace brigade
