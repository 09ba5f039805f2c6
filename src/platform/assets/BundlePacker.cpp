/*
 * Sorts the files of a folder into bundles, writes them, and works out which bundles need which.
 * Pack first collects all assets, because a reference counts only if its name is among them. It
 * then goes bundle by bundle, noting the direct references while it packs the bytes. Only after
 * that are the direct needs complete, so that AddDependencies can follow them to the full lists
 * for the manifest, which is written last.
 */
#include "platform/assets/BundlePacker.h"

#include "platform/assets/AssetPath.h"
#include "platform/assets/BundleManifest.h"
#include "platform/io/Files.h"
#include "platform/io/Json.h"
#include "platform/io/Zip.h"

#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>
#include <vector>

namespace brigade
{

namespace
{

using Names = std::set<std::string>;
using Assets = std::map<std::string, std::string>; ///< the path of each asset's file, by the asset's name

Assets FindAssets(const std::filesystem::path& source)
{
    Assets assets;
    for (const auto& file : std::filesystem::recursive_directory_iterator(source))
    {
        if (!file.is_regular_file())
            continue;
        const std::string path = file.path().lexically_relative(source).generic_string();
        if (!assets.try_emplace(AssetPath::Normalise(path), file.path()).second)
            throw std::runtime_error("Another file differs only in case from " + path);
    }
    return assets;
}

std::string ReadFile(const std::string& path)
{
    auto bytes = Files::Read(path);
    if (!bytes)
        throw std::runtime_error("Cannot read " + path);
    return std::move(*bytes);
}

/// Adds the bundles of all assets that the value names.
void FindReferences(const JsonValue& value, const Assets& assets, Names& bundles)
{
    // A string counts at any depth, but the names of members do not. Text that is no asset's name
    // is passed over.
    if (value.IsObject())
        for (const auto& member : value.GetObject())
            FindReferences(member.value, assets, bundles);
    else if (value.IsArray())
        for (const JsonValue& element : value.GetArray())
            FindReferences(element, assets, bundles);
    else if (value.IsString())
        if (const std::string name = AssetPath::Normalise(value.GetString()); assets.contains(name))
            bundles.insert(AssetPath::BundleOf(name));
}

/// Lists what the bundle needs, each after what it needs itself.
void AddDependencies(const std::string& bundle, const std::map<std::string, Names>& direct, Names& seen,
                     std::vector<std::string>& list)
{
    // Depth first: with A needing B and B needing C, the list of A becomes C, B. Marking a bundle
    // before going into it ends cycles: if C needs A as well, A is already seen and left out.
    for (const std::string& needed : direct.at(bundle))
    {
        if (!seen.insert(needed).second)
            continue;
        AddDependencies(needed, direct, seen, list);
        list.push_back(needed);
    }
}

/// Makes a bundle file, in place of an older one.
void WriteBundle(const std::string& path, std::map<std::string, std::string> contents)
{
    std::filesystem::remove(path);
    ZipWriter writer(path, {}, ZipWriter::Time::None);
    // The map is sorted by name, so the order of the entries does not depend on how the folder was
    // listed.
    for (auto& [name, bytes] : contents)
        writer.Add(name, std::move(bytes));
    writer.Close();
}

} // namespace

void BundlePacker::Pack(const std::string& source, const std::string& target)
{
    const Assets assets = FindAssets(source);
    std::map<std::string, Assets> bundles;
    for (const auto& [name, path] : assets)
        bundles[AssetPath::BundleOf(name)][name] = path;

    std::filesystem::create_directories(target);
    std::map<std::string, Names> needed;
    for (const auto& [bundle, files] : bundles)
    {
        // Makes an entry even for a bundle without references, as AddDependencies looks it up with
        // at, which throws for a missing key.
        Names& references = needed[bundle];
        std::map<std::string, std::string> contents;
        for (const auto& [name, path] : files)
        {
            const std::string& bytes = contents[name] = ReadFile(path);
            if (const auto document = Json::Parse(bytes))
                FindReferences(*document, assets, references);
        }
        WriteBundle(target + "/" + bundle, std::move(contents));
    }

    BundleManifest::Dependencies dependencies;
    for (const auto& [bundle, files] : bundles)
    {
        // Starts with the bundle itself, so references within it, or back to it, do not list it.
        Names seen{bundle};
        AddDependencies(bundle, needed, seen, dependencies[bundle]);
    }
    const std::string manifest = BundleManifest(std::move(dependencies)).Write();
    WriteBundle(target + "/manifest", {{std::string(BundleManifest::FileName), manifest}});
}

} // namespace brigade
