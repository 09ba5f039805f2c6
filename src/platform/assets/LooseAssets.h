#pragma once

#include "platform/assets/AssetSource.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// Assets that are not packed, for tools and tests. They are the AssetSource while this lives.
class LooseAssets : public AssetSource
{
public:
    /// Adds an asset by its path below the resource root and the content of its file.
    void Add(std::string_view path, std::string bytes);

    /// Adds every file below a folder that stands for the resource root.
    void AddFolder(const std::string& folder);

private:
    struct File
    {
        std::string bytes;
        std::shared_ptr<Asset> asset; ///< null until it is asked for
    };

    std::shared_ptr<Asset> Find(const std::string& name) override;

    std::map<std::string, File> mFiles;
    ScopedPlug<AssetSource> mPlug{*this};
};

} // namespace brigade
