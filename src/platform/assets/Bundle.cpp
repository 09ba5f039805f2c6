/*
 * Serves assets out of one zip file and keeps those it has read. The constructor only lists the
 * entries; Find reads an entry when its name is first asked for and hands out the cached object
 * from then on, until UnloadUnused drops it.
 */
#include "platform/assets/Bundle.h"

#include "core/Console.h"

#include <exception>

namespace brigade
{

std::shared_ptr<Bundle> Bundle::Open(const std::string& path)
{
    try
    {
        return std::shared_ptr<Bundle>(new Bundle(path));
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, "The bundle " + path + " does not open: " + error.what());
        return nullptr;
    }
}

Bundle::Bundle(const std::string& path) : mFile(path)
{
    for (const ZipReader::Entry& entry : mFile.Entries())
    {
        // The size of mNames before the push is the position of the entry, by which Find reads it
        // later. Of two entries with one name, the first stays.
        mAssets.try_emplace(entry.name, CacheEntry{mNames.size(), nullptr});
        mNames.push_back(entry.name);
    }
}

void Bundle::UnloadUnused()
{
    // A count of one means that the cache is the only owner. The entry itself stays, so Find can
    // read the asset again.
    for (auto& [name, cached] : mAssets)
        if (cached.asset.use_count() == 1)
            cached.asset.reset();
}

std::shared_ptr<Asset> Bundle::Find(std::string_view name)
{
    const auto found = mAssets.find(name);
    if (found == mAssets.end())
        return nullptr;

    auto& [index, asset] = found->second;
    if (!asset)
        asset = ReadAsset(name, mFile.Read(index));
    return asset;
}

std::shared_ptr<Asset> Bundle::ReadAsset(std::string_view name, std::string bytes)
{
    // Some editors put a byte order mark before a text. No picture, sound, font or message begins with one.
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    if (bytes.starts_with(mark))
        bytes.erase(0, mark.size());
    auto asset = MakeAsset(name, std::move(bytes));
    asset->mName = name;
    return asset;
}

} // namespace brigade
