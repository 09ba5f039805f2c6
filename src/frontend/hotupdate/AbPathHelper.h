#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace brigade
{

/// The names that the client shares with the content servers.
struct CommonConstant
{
    static constexpr char Separator = '/';
    static constexpr std::string_view BundleListFileName = "SkarnelBundleList.json";
    static constexpr std::string_view BundleListCheckFileName = "SkarnelBundleListCheck.json";
};

/// Where bundles and their lists are on the device.
class AbPathHelper
{
public:
    /// Joins the parts, without the empty ones after the first.
    static std::string CombinePath(std::initializer_list<std::string_view> parts);

    /// Below the bundle folder of the package, and below that of the downloads.
    static std::string ToStreamingPath(std::string_view relative);
    static std::string ToPersistantPath(std::string_view relative);

    /// What follows the writable or the packaged folder in a path.
    static std::string GetRaletivePath(std::string path);

    /// Whether a name from a list stays one entry of its folder when it becomes part of a path.
    static bool IsPlainName(std::string_view name);
};

} // namespace brigade
