#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// How assets are named, and which bundle holds them. The loader and the packer must agree on it.
class AssetPath
{
public:
    static constexpr std::string_view Root = "assets/abresources/";
    static constexpr std::string_view BundleExtension = ".bundle";

    /// In lower case and with the root in front: the asset's name inside its bundle.
    static std::string Normalise(std::string_view path);

    /// The bundle of a normalised path: everything below the first folder with an "@" shares that folder's bundle,
    /// every other file has its own. Throws std::invalid_argument for a file with an "@" in its own name only.
    static std::string BundleOf(std::string_view normalisedPath);
};

} // namespace brigade
