#pragma once

#include "platform/io/Zip.h"
#include "platform/scene/Routine.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Packs files for sending and unpacks what was received. Failures are thrown.
class ZipUtils
{
public:
    /// Whether the zip operations log sizes.
    static inline bool isDebugLog = false;

    /// Puts the files, by their bare names, into one archive when `maximum` is -1. Otherwise makes parts "name_1.zip",
    /// "name_2.zip" ..., each closed as soon as it has reached that many bytes, and takes what is packed off the list.
    static void Zip(const std::string& output, std::vector<std::string>& paths, int64_t maximum,
                    const std::string& password);

    /// Unpacks one file a frame, and then tells how much is done, from 0 to 1. What would land outside of the folder is
    /// left out.
    static Routine<> UnZip(std::string archive, std::string folder, std::function<void(float)> progress,
                           std::string password);

    /// One text in the gzip format, and back.
    static std::string Zip(std::string_view bytes) { return Gzip::Compress(bytes); }
    static std::string UnZip(std::string_view bytes) { return Gzip::Decompress(bytes); }
};

} // namespace brigade
