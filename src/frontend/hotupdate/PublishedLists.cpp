/*
 * Describes the valid regular files directly in a folder and writes them as two zipped JSON lists,
 * the second a subset of the first. IsValidFile leaves out both lists, so a second run does not
 * list the output of the first.
 */
#include "frontend/hotupdate/PublishedLists.h"

#include "framework/io/ZipUtils.h"
#include "frontend/hotupdate/AbPathHelper.h"
#include "frontend/hotupdate/XmlHelper.h"
#include "platform/io/Files.h"

#include <filesystem>
#include <set>
#include <stdexcept>

namespace brigade
{

void PublishedLists::Write(const std::string& folder)
{
    // The set sorts the paths, since a directory is walked in no fixed order.
    std::set<std::string> paths;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.is_regular_file() && XmlHelper::IsValidFile(file.path()))
            paths.insert(file.path());

    BundleIndex all, checked;
    for (const std::string& path : paths)
        all.Put(ResInfo::GetInfo(path).value());
    // A checked bundle that the folder lacks is left out without an error.
    for (const std::string_view name : CheckedBundles)
        if (const ResInfo* const entry = all.Find(name))
            checked.Put(*entry);

    const auto write = [&](std::string_view name, const BundleIndex& index)
    {
        const std::string path = AbPathHelper::CombinePath({folder, name});
        if (!Files::Write(path, ZipUtils::Zip(XmlHelper::ListToJson(index))))
            throw std::runtime_error("Cannot write " + path);
    };
    write(CommonConstant::BundleListFileName, all);
    write(CommonConstant::BundleListCheckFileName, checked);
}

} // namespace brigade
