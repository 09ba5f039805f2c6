/*
 * Packs a whole buffer in one call to libbz2, with output room for the worst case, so that no
 * retry is needed.
 */
#include "client/records/Bzip2.h"

#include "core/Debugger.h"

#include <bzlib.h>
#include <limits>

namespace brigade
{

std::optional<std::string> Bzip2::Compress(std::string_view bytes)
{
    constexpr int BlockSize = 9; // times 100,000 bytes

    // The library's own bound for the worst case.
    const size_t room = bytes.size() + bytes.size() / 100 + 600;
    // The library counts in unsigned int, so larger sizes would be cut off by the casts below. For
    // 1000 bytes the room is 1000 + 10 + 600 = 1610.
    if (room > std::numeric_limits<unsigned>::max())
    {
        Debugger::LogError("{0} bytes are too many for bzip2", bytes.size());
        return std::nullopt;
    }

    std::string packed(room, '\0');
    // Goes in as the capacity and comes back as the packed length.
    auto size = static_cast<unsigned>(room);
    char* const source = const_cast<char*>(bytes.empty() ? "" : bytes.data()); // only read, but never null
    const int status =
        BZ2_bzBuffToBuffCompress(packed.data(), &size, source, static_cast<unsigned>(bytes.size()), BlockSize, 0, 0);
    if (status != BZ_OK)
    {
        Debugger::LogError("bzip2 failed with status {0}", status);
        return std::nullopt;
    }
    packed.resize(size);
    return packed;
}

} // namespace brigade
