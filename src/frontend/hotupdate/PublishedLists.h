#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// The two lists that turn a folder of bundles into a package, or into a resource version of a content server.
class PublishedLists
{
public:
    /// What the check list names: the tables and the scripts.
    static constexpr std::string_view CheckedBundles[] = {"assets_abresources_data_@db.bundle",
                                                          "assets_abresources_@lua.bundle"};

    /// Writes the full list and the check list of a folder into it. Failures are thrown.
    static void Write(const std::string& folder);
};

} // namespace brigade
