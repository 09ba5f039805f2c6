#pragma once

#include "core/Port.h"
#include "platform/assets/Asset.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>

namespace brigade
{

/// Where the assets come from that other assets name. The resource manager plugs its bundles in.
class AssetSource : public Port<AssetSource>
{
public:
    /// The asset of a path below the resource root. Null when it is missing, damaged or no T, which is logged once.
    template <class T>
    static std::shared_ptr<T> Load(std::string_view path)
    {
        return std::static_pointer_cast<T>(
            Instance().Fetch(path, [](const Asset& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }));
    }

protected:
    /// The asset of a normalised path; null when there is none. May throw.
    virtual std::shared_ptr<Asset> Find(const std::string& /*name*/) { return nullptr; }

    /// Has the assets that failed tried again.
    void ForgetFailures() { mFailed.clear(); }

private:
    std::shared_ptr<Asset> Fetch(std::string_view path, bool (*fits)(const Asset&));

    std::set<std::string> mFailed;
    std::set<std::string> mLoading;
};

} // namespace brigade
