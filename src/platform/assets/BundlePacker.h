#pragma once

#include <string>

namespace brigade
{

/// Makes bundles out of a folder of assets.
class BundlePacker
{
public:
    /// Packs every file below `source`, which stands for the resource root, and writes the bundles and the manifest
    /// that tells which of them need each other into `target`. A bundle needs another when one of its assets is a JSON
    /// text that names an asset of the other. The same files always make the same bundles. Failures are thrown.
    static void Pack(const std::string& source, const std::string& target);
};

} // namespace brigade
