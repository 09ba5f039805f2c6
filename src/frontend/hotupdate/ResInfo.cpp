/*
 * Turns list entries and files on disk into ResInfo values, writes them back as JSON and compares
 * them. The version decides the place of a listed bundle: with one, it lies in a folder of that
 * version among the downloads; without one, in the package.
 */
#include "frontend/hotupdate/ResInfo.h"

#include "framework/io/HashHelper.h"
#include "frontend/hotupdate/AbPathHelper.h"

#include <charconv>
#include <filesystem>
#include <fmt/core.h>

namespace brigade
{

namespace
{

/// A member of any kind as text; nothing when it is missing or null.
std::optional<std::string> MemberText(const JsonValue& object, std::string_view key)
{
    const JsonValue* const value = Json::Find(object, key);
    if (!value || value->IsNull())
        return std::nullopt;
    // A number becomes its JSON text, so the sizes 12 and "12" are both read as 12.
    return value->IsString() ? value->Get<std::string>() : Json::Write(*value);
}

} // namespace

std::optional<ResInfo> ResInfo::ParseJson(const JsonValue& object)
{
    const auto name = MemberText(object, "N"), hash = MemberText(object, "H"), size = MemberText(object, "S");
    const std::string version = MemberText(object, "R").value_or("");
    // A missing version is allowed, but one that is present becomes a folder of the path and so
    // must be a plain name too.
    if (!name || !hash || !size || !AbPathHelper::IsPlainName(*name) ||
        (!version.empty() && !AbPathHelper::IsPlainName(version)))
        return std::nullopt;

    ResInfo info;
    // The whole text must be a number that fits 64 bits: "12" passes, "12a" stops before the end,
    // and "-1" is refused as negative.
    const char* const end = size->data() + size->size();
    if (const auto read = std::from_chars(size->data(), end, info.Size);
        read.ec != std::errc() || read.ptr != end || info.Size < 0)
        return std::nullopt;
    info.FileName = *name;
    info.Hash = *hash;
    info.ResNum = version;
    info.LocalPath = version.empty() ? AbPathHelper::ToStreamingPath(*name)
                                     : AbPathHelper::ToPersistantPath(AbPathHelper::CombinePath({version, *name}));
    return info;
}

void ResInfo::ToJsonNode(JsonWriter& writer) const
{
    writer.StartObject();
    if (inPersistentDataPath())
    {
        writer.Key("R");
        writer.String(ResNum);
    }
    writer.Key("N");
    // The name comes from the path and not from FileName, so LocalPath must be set and end in the
    // bundle's name.
    writer.String(std::filesystem::path(LocalPath).filename().string());
    writer.Key("H");
    writer.String(Hash);
    writer.Key("S");
    writer.Int64(Size);
    writer.EndObject();
}

std::optional<ResInfo> ResInfo::GetInfo(const std::string& path)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    if (error)
        return std::nullopt;
    return ResInfo{
        {}, path, HashHelper::MD5File(path), std::filesystem::path(path).filename(), static_cast<int64_t>(size)};
}

bool ResInfo::CheckInfo(const std::string& path, const ResInfo& target)
{
    const auto found = GetInfo(path);
    return !found || CheckInfo(*found, target);
}

void ResInfo::ResetLocalPath()
{
    // Without a version ToJsonNode writes no R, so the entry is read back as a packaged one.
    ResNum.clear();
    LocalPath = AbPathHelper::ToStreamingPath(FileName);
    Size = 0;
    Hash.clear();
}

std::string ResInfo::ToString() const
{
    return fmt::format("LocalPath:\t{0}, Hash:\t{1}, Size:\t{2}.", LocalPath, Hash, Size);
}

} // namespace brigade
