/*
 * Joins path parts with '/' into the places of packaged and downloaded bundles, and cuts the same
 * two root folders off a path again. Joining checks nothing, so names from a list must pass
 * IsPlainName first.
 */
#include "frontend/hotupdate/AbPathHelper.h"

#include "framework/resources/ResManager.h"

#include <algorithm>

namespace brigade
{

std::string AbPathHelper::CombinePath(std::initializer_list<std::string_view> parts)
{
    std::string path;
    for (const std::string_view& part : parts)
    {
        // The address tells the first part, so an empty one still gives a leading separator: {"",
        // "a"} makes "/a", but {"a", "", "b"} makes "a/b".
        if (&part != parts.begin() && !part.empty())
            path += CommonConstant::Separator;
        path += part;
    }
    return path;
}

std::string AbPathHelper::ToStreamingPath(std::string_view relative)
{
    return CombinePath({ResManager::streamingAssetsPath(), "assetbundle", relative});
}

std::string AbPathHelper::ToPersistantPath(std::string_view relative)
{
    return CombinePath({ResManager::persistentDataPath(), "assetbundle", relative});
}

std::string AbPathHelper::GetRaletivePath(std::string path)
{
    for (const std::string& folder : {ResManager::persistentDataPath(), ResManager::streamingAssetsPath()})
        if (const size_t place = path.find(folder); place != path.npos)
            path.erase(0, place + folder.size());
    std::ranges::replace(path, '\\', '/');
    return path.empty() ? "/" : path;
}

bool AbPathHelper::IsPlainName(std::string_view name)
{
    // The explicit length keeps the NUL in the set; without it the set would end after the
    // backslash.
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

} // namespace brigade
