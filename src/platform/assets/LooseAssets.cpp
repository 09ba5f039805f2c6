/*
 * Holds the content of files in memory and makes assets from it on demand. Add stores the bytes
 * under the normalised name, and Find, which AssetSource calls, parses them once and keeps the
 * result.
 */
#include "platform/assets/LooseAssets.h"

#include "platform/assets/AssetPath.h"
#include "platform/assets/Bundle.h"
#include "platform/io/Files.h"
#include "platform/io/JsonMistakes.h"

#include <filesystem>

namespace brigade
{

void LooseAssets::Add(std::string_view path, std::string bytes)
{
    const std::string name = AssetPath::Normalise(path);
    // Replacing an entry drops its parsed asset too, so the next Find reads the new bytes.
    mFiles[name] = {std::move(bytes), nullptr};
    JsonMistakes::Forget(name);
    // Another asset may have failed for want of this one, so all failures are forgotten.
    ForgetFailures();
}

void LooseAssets::AddFolder(const std::string& folder)
{
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            Add(file.path().lexically_relative(folder).generic_string(), Files::Read(file.path()).value_or(""));
}

std::shared_ptr<Asset> LooseAssets::Find(const std::string& name)
{
    const auto found = mFiles.find(name);
    if (found == mFiles.end())
        return nullptr;
    File& file = found->second;
    if (!file.asset)
        file.asset = Bundle::ReadAsset(name, file.bytes);
    return file.asset;
}

} // namespace brigade
