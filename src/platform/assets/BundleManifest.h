#pragma once

#include "platform/assets/Asset.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Which bundles each bundle needs open while its assets are loaded.
class BundleManifest : public Asset
{
public:
    /// The name of the manifest inside its own bundle.
    static constexpr std::string_view FileName = "bundles.manifest";

    /// For each bundle all others that it needs, directly or indirectly.
    using Dependencies = std::map<std::string, std::vector<std::string>, std::less<>>;

    explicit BundleManifest(Dependencies dependencies) : mDependencies(std::move(dependencies)) {}

    /// Reads what Write made; throws std::runtime_error for anything else.
    static std::shared_ptr<BundleManifest> Parse(std::string_view text);

    /// The manifest as text.
    std::string Write() const;

    bool Lists(std::string_view bundle) const { return mDependencies.contains(bundle); }

    /// All bundles that the bundle needs, in the order in which to open them. Throws std::out_of_range for a bundle
    /// that is not listed.
    const std::vector<std::string>& DependenciesOf(std::string_view bundle) const;

private:
    Dependencies mDependencies;
};

} // namespace brigade
