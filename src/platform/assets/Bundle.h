#pragma once

#include "platform/assets/Asset.h"
#include "platform/io/Zip.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// An open bundle: one file with the assets of a folder, or with a single asset.
class Bundle
{
public:
    /// Opens the file; null, with a line in the log, when it is missing or damaged.
    static std::shared_ptr<Bundle> Open(const std::string& path);

    /// The names of all assets, in the order in which they were packed.
    const std::vector<std::string>& AssetNames() const { return mNames; }

    /// The asset of that name if it is a T, else null. It is read once, and then stays the same object as long as the
    /// bundle is open. Throws when the file is damaged.
    template <typename T>
    std::shared_ptr<T> Load(std::string_view name)
    {
        return std::dynamic_pointer_cast<T>(Find(name));
    }

    /// Every asset that is a T.
    template <typename T>
    std::vector<std::shared_ptr<T>> LoadAll()
    {
        std::vector<std::shared_ptr<T>> assets;
        for (const std::string& name : mNames)
            if (auto asset = Load<T>(name))
                assets.push_back(std::move(asset));
        return assets;
    }

    /// Reads an asset that is in no bundle, by the extension of its name. Throws when it is damaged.
    static std::shared_ptr<Asset> ReadAsset(std::string_view name, std::string bytes);

    /// Evicts the cached assets that nobody else holds; they are read again on demand.
    void UnloadUnused();

    /// Reads an asset by its extension. Defined in platform/BuiltInAssets.cpp, which stands above every room.
    static std::shared_ptr<Asset> MakeAsset(std::string_view name, std::string bytes);

private:
    struct CacheEntry
    {
        size_t index;                 ///< of the zip entry
        std::shared_ptr<Asset> asset; ///< null until it is asked for
    };

    explicit Bundle(const std::string& path);

    std::shared_ptr<Asset> Find(std::string_view name);

    ZipReader mFile;
    std::vector<std::string> mNames;
    std::map<std::string, CacheEntry, std::less<>> mAssets;
};

} // namespace brigade
