#pragma once

#include "platform/io/Digest.h"

#include <string>
#include <string_view>

namespace brigade
{

/// The digests by which the client recognises data: 16 digits from the middle of the MD5 text.
class HashHelper
{
public:
    /// The whole digest of the bytes.
    static Digest::Bytes HashData(std::string_view bytes) { return Digest::Of(bytes); }

    static std::string MD5Data(std::string_view bytes) { return Digest::ShortText(Digest::Of(bytes)); }
    static std::string MD5String(std::string_view text) { return MD5Data(text); }

    /// The digest of a file's content; empty when there is no such file.
    static std::string MD5File(const std::string& path)
    {
        const auto digest = Digest::OfFile(path);
        return digest ? Digest::ShortText(*digest) : std::string();
    }
};

} // namespace brigade
