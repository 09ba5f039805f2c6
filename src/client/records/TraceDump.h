#pragma once

#include <string>

namespace brigade
{

/// Writes the records of the frame trace out, to a file or to the makers; docs/desync.md tells how to read them.
class TraceDump
{
public:
    /// What becomes of a file that is there already.
    enum class FileMode
    {
        Create,
        Append
    };

    /// The records from the oldest to the open one, little-endian, without a header.
    static std::string Bytes();

    /// Writes them to evo/<uuid>.bin in the writable folder.
    static void SaveEvolution(const std::string& uuid, FileMode mode);

    /// Uploads them, compressed, as <uuid>.bin.
    static void SaveEvolutionToServer(const std::string& uuid);

    /// The name of this battle's full trace: stage, resource version and members.
    static std::string GetAllEvolutionKey();

    /// The server found the hashes of a step different, or with -1 the results. Reports that, and uploads the trace
    /// when the server configuration wants one of this room and this device.
    static void OnHashInconsistent(int frame);
};

} // namespace brigade
