/*
 * Turns a path into a shared asset, or into null with a line in the log the first time. Fetch asks
 * Find by the normalised name, and two sets steer it: names that failed are refused before Find,
 * and names still loading stop an asset that asks for itself.
 */
#include "platform/assets/AssetSource.h"

#include "core/Console.h"
#include "platform/assets/AssetPath.h"

#include <exception>

namespace brigade
{

std::shared_ptr<Asset> AssetSource::Fetch(std::string_view path, bool (*fits)(const Asset&))
{
    const std::string name = AssetPath::Normalise(path);
    if (path.empty() || mFailed.contains(name))
        return nullptr;

    std::shared_ptr<Asset> asset;
    std::string fault = "names itself";
    if (mLoading.insert(name).second)
    {
        try
        {
            asset = Find(name);
            fault = asset ? "is of another kind" : "is missing";
        }
        catch (const std::exception& error)
        {
            fault = std::string("does not load: ") + error.what();
        }
        // Also reached after an exception, so the name can be tried again after ForgetFailures.
        mLoading.erase(name);
    }
    if (asset && fits(*asset))
        return asset;

    // One of another kind is still good for those who ask for that kind.
    if (mFailed.insert(asset ? name + " (kind)" : name).second)
        Console::Write(LogLevel::Error, "The asset " + std::string(path) + " " + fault);
    return nullptr;
}

} // namespace brigade
