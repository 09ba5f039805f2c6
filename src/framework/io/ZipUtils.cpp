/*
 * Packs lists of files into one or several archives and unpacks an archive over many frames.
 * Packing adds one file at a time and measures the archive after each, which is how a part knows
 * when it is full. Unpacking first sums the sizes of all entries, then writes them in order,
 * reporting the share done and yielding after each file. File errors surface as exceptions, so
 * whatever was written before one stays on disk.
 */
#include "framework/io/ZipUtils.h"

#include "core/DebugModel.h"
#include "platform/io/Files.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace brigade
{

namespace
{

namespace fs = std::filesystem;

/// Adds a file to an archive and returns how long the archive is now.
int64_t AddFile(const std::string& archive, const std::string& path, const std::string& password)
{
    auto bytes = Files::Read(path);
    if (!bytes)
        throw std::runtime_error("Cannot pack " + path);
    ZipWriter writer(archive, password);
    writer.Add(fs::path(path).filename(), std::move(*bytes));
    // The writer is closed before the archive is measured, so that the length covers the file just
    // added.
    writer.Close();
    return static_cast<int64_t>(fs::file_size(archive));
}

/// Puts files into a new archive until it has reached the length; returns how many it took.
size_t MakeArchive(const std::string& archive, const std::vector<std::string>& paths, int64_t maximum,
                   const std::string& password)
{
    // Each file is added by reopening the archive, so one left from an earlier run must go first
    // or its entries could mix with the new ones.
    fs::remove(archive);
    int64_t length = 0;
    size_t count = 0;
    // The limit is checked before a file is added, so a part may exceed it: with a maximum of 100
    // and lengths of 60 and then 130, it closes at 130. The first file is taken regardless, which
    // makes sure that the loop in Zip advances.
    while (count < paths.size() && (count == 0 || maximum == -1 || length < maximum))
        length = AddFile(archive, paths[count++], password);
    if (ZipUtils::isDebugLog)
        GFDebug::model.Log("{0} Length : {1}", archive, length);
    return count;
}

/// Where an entry belongs below the folder; empty when that would be outside.
std::string PlaceInside(const std::string& folder, std::string entry)
{
    std::replace(entry.begin(), entry.end(), '\\', '/');
    const fs::path relative = fs::path(entry).lexically_normal();
    // Judged after normalising: "a/../b" becomes "b" and is accepted, while "a/../../b" becomes
    // "../b" and is refused.
    const bool isOutside = relative.is_absolute() || relative.empty() || *relative.begin() == "..";
    return isOutside ? std::string() : (folder / relative).string();
}

} // namespace

void ZipUtils::Zip(const std::string& output, std::vector<std::string>& paths, int64_t maximum,
                   const std::string& password)
{
    if (paths.empty())
        return;
    if (maximum == -1)
    {
        MakeArchive(output, paths, maximum, password);
        return;
    }

    const fs::path path(output);
    for (int part = 1; !paths.empty(); part++)
    {
        const std::string name = path.stem().string() + "_" + std::to_string(part) + path.extension().string();
        const size_t count = MakeArchive(path.parent_path() / name, paths, maximum, password);
        // Files leave the list only once their part is complete; if packing throws, those of the
        // current part are still on it.
        paths.erase(paths.begin(), paths.begin() + static_cast<std::ptrdiff_t>(count));
    }
}

Routine<> ZipUtils::UnZip(std::string archive, std::string folder, std::function<void(float)> progress,
                          std::string password)
{
    if (archive.empty())
        co_return;
    fs::create_directories(folder);

    const ZipReader reader(archive, password);
    uint64_t total = 0;
    for (const ZipReader::Entry& entry : reader.Entries())
        total += entry.size;

    uint64_t extracted = 0;
    for (size_t i = 0; i < reader.Entries().size(); i++)
    {
        const ZipReader::Entry& entry = reader.Entries()[i];
        const std::string place = PlaceInside(folder, entry.name);
        if (place.empty())
            continue;
        // The raw name is tested, hence both separators. Folders neither report progress nor cost
        // a frame.
        if (entry.name.ends_with('/') || entry.name.ends_with('\\'))
        {
            fs::create_directories(place);
            continue;
        }

        if (!Files::Write(place, reader.Read(i)))
            throw std::runtime_error("Cannot unpack " + entry.name);
        extracted += entry.size;
        // When all files are empty the total is 0, and the division is avoided by reporting 1.
        progress(total == 0 ? 1 : static_cast<float>(extracted) / static_cast<float>(total));
        co_await NextFrame();
    }
    if (isDebugLog)
        GFDebug::model.Log("UnZip : {0}", archive);
}

} // namespace brigade
