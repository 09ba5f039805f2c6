/*
 * Reads an asset straight from a file in the packaged folder, with no bundle or manifest involved.
 */
#include "framework/resources/PackagedResources.h"

#include "core/Debugger.h"
#include "platform/assets/Bundle.h"
#include "platform/io/Files.h"

namespace brigade
{

std::shared_ptr<Asset> PackagedResources::Read(const std::string& path)
{
    const std::string file = Files::PackagedFolder() + "/Resources/" + path;
    // A missing file and one that cannot be read both end as an empty optional, so neither is
    // logged; only a failure to decode is.
    std::optional<std::string> bytes = Files::Exists(file) ? Files::Read(file) : std::nullopt;
    if (!bytes)
        return nullptr;
    try
    {
        return Bundle::ReadAsset(path, std::move(*bytes));
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("The packaged resource {0} is damaged: {1}", path, error.what());
        return nullptr;
    }
}

} // namespace brigade
