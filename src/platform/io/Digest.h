#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// MD5, by which the bundle lists tell whether a file is the one they name.
class Digest
{
public:
    using Bytes = std::array<uint8_t, 16>;

    /// The digest of the bytes.
    static Bytes Of(std::string_view bytes);

    /// The digest of a file's content; nothing when the file cannot be read.
    static std::optional<Bytes> OfFile(const std::string& path);

    /// The short form that the bundle lists use: bytes 4 to 11 as 16 lowercase hexadecimal digits.
    static std::string ShortText(const Bytes& digest);
};

} // namespace brigade
