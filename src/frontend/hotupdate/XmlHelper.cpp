/*
 * Turns the text of a bundle list into a BundleIndex and back, and decides by name which files may
 * enter a list. The entries sit in the array "BundleList", and ResInfo reads and writes each of
 * them. Reading takes all or nothing, so a caller never gets part of a list.
 */
#include "frontend/hotupdate/XmlHelper.h"

#include "core/Debugger.h"
#include "framework/io/HashHelper.h"
#include "frontend/hotupdate/AbPathHelper.h"

#include <ctime>
#include <filesystem>
#include <fmt/chrono.h>

namespace brigade
{

std::optional<BundleIndex> XmlHelper::DocToList(std::string_view text)
{
    if (text.empty())
        return std::nullopt;
    const auto document = Json::Parse(text);
    const JsonValue* const list = document ? Json::Find(*document, "BundleList") : nullptr;
    if (!list || !list->IsArray())
    {
        Debugger::LogError("The text is no bundle list");
        return std::nullopt;
    }

    BundleIndex index;
    for (const JsonValue& entry : list->GetArray())
    {
        auto info = ResInfo::ParseJson(entry);
        if (!info)
        {
            Debugger::LogError("The bundle list is refused for its entry {0}", Json::Write(entry));
            return std::nullopt;
        }
        // When a name occurs twice, the later entry takes the place of the earlier one.
        index.Put(std::move(*info));
    }
    return index;
}

std::string XmlHelper::ListToJson(const BundleIndex& index)
{
    rapidjson::StringBuffer text;
    JsonWriter writer(text);
    writer.StartObject();

    // Nobody reads the version.
    writer.Key("version");
    writer.StartObject();
    writer.Key("hash");
    // The hash is that of a fixed word, so it is the same whatever the list holds.
    writer.String(HashHelper::MD5String("BundleList"));
    writer.Key("time");
    writer.String(fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::localtime(std::time(nullptr))));
    writer.EndObject();

    writer.Key("BundleList");
    writer.StartArray();
    for (const ResInfo& info : index)
        info.ToJsonNode(writer);
    writer.EndArray();
    writer.EndObject();
    return {text.GetString(), text.GetSize()};
}

bool XmlHelper::IsValidFile(const std::string& path)
{
    // Only the last part of the path counts, and the case of letters matters: "a.meta" is refused,
    // "a.META" is not.
    const std::string name = std::filesystem::path(path).filename();
    return !name.ends_with(".meta") && !name.ends_with(".xml") && !name.ends_with(".manifest") && name != ".DS_Store" &&
           name != "crashlytics-build.properties" && name != "LuaScripts.bndl" &&
           name != CommonConstant::BundleListFileName && name != CommonConstant::BundleListCheckFileName;
}

} // namespace brigade
