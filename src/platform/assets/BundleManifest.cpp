/*
 * Turns the table of bundle dependencies into JSON text and back: an object with a member for each
 * bundle, whose value is an array of names. Write and Parse have to agree on that form, and both
 * keep the order of the names, since it is the order of opening.
 */
#include "platform/assets/BundleManifest.h"

#include "platform/io/Json.h"

#include <stdexcept>

namespace brigade
{

std::shared_ptr<BundleManifest> BundleManifest::Parse(std::string_view text)
{
    const auto document = Json::Parse(text);
    if (!document)
        throw std::runtime_error("The bundle manifest is no JSON");

    Dependencies dependencies;
    for (const auto& [bundle, needed] : document->GetObject())
    {
        // Makes the entry even when the array is empty, so that Lists finds a bundle that needs
        // nothing.
        auto& list = dependencies[bundle.GetString()];
        for (const JsonValue& name : needed.GetArray())
            list.emplace_back(name.GetString());
    }
    return std::make_shared<BundleManifest>(std::move(dependencies));
}

std::string BundleManifest::Write() const
{
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    writer.StartObject();
    // The map is sorted, so equal dependencies give equal text.
    for (const auto& [bundle, needed] : mDependencies)
    {
        writer.Key(bundle.data(), bundle.size());
        writer.StartArray();
        for (const std::string& name : needed)
            writer.String(name);
        writer.EndArray();
    }
    writer.EndObject();
    return buffer.GetString();
}

const std::vector<std::string>& BundleManifest::DependenciesOf(std::string_view bundle) const
{
    const auto found = mDependencies.find(bundle);
    if (found == mDependencies.end())
        throw std::out_of_range("The manifest does not list the bundle " + std::string(bundle));
    return found->second;
}

} // namespace brigade
