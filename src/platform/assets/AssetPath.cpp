/*
 * Turns a path into an asset's name and that name into its bundle's file name; BundleOf counts on
 * Normalise having run first.
 */
#include "platform/assets/AssetPath.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

std::string AssetPath::Normalise(std::string_view path)
{
    std::string normalised(path);
    for (char& letter : normalised)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    // A path that holds the root anywhere is taken as complete.
    if (normalised.find(Root) == std::string::npos)
        normalised.insert(0, Root);
    return normalised;
}

std::string AssetPath::BundleOf(std::string_view normalisedPath)
{
    size_t end;
    if (const size_t mark = normalisedPath.find('@'); mark != std::string_view::npos)
    {
        end = normalisedPath.find('/', mark);
        if (end == std::string_view::npos)
            throw std::invalid_argument("No folder has the \"@\" of " + std::string(normalisedPath));
    }
    else
    {
        const size_t name = normalisedPath.find_last_of("/\\") + 1;
        const size_t dot = normalisedPath.rfind('.');
        // A dot in a folder's name starts no extension: "v1.2/readme" is kept whole.
        end = dot != std::string_view::npos && dot >= name ? dot : normalisedPath.size();
    }

    std::string bundle(normalisedPath.substr(0, end));
    std::replace(bundle.begin(), bundle.end(), '/', '_');
    std::replace(bundle.begin(), bundle.end(), '\\', '_');
    return bundle.append(BundleExtension);
}

} // namespace brigade
