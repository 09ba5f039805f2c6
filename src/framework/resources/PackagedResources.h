#pragma once

#include "platform/assets/Asset.h"

#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// The assets that are installed as plain files, in "Resources" of the packaged folder. They load before any bundle.
class PackagedResources
{
public:
    /// The asset of a file, named with its extension. Null when it is missing or no T; a damaged one is logged too.
    template <class T>
    static std::shared_ptr<T> Load(const std::string& path)
    {
        return std::dynamic_pointer_cast<T>(Read(path));
    }

private:
    static std::shared_ptr<Asset> Read(const std::string& path);
};

} // namespace brigade
