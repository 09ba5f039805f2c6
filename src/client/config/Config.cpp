/*
 * Answers reads of the local configuration from overrides first, then from gLocalConfig, which is
 * filled by the first read that needs it. GetList splits and filters what Get returns, so it obeys
 * the overrides too. Unload drops only the parsed text and leaves the overrides in force.
 */
#include "client/config/Config.h"

#include "client/config/INIParser.h"
#include "client/config/IniValues.h"
#include "core/Console.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"

namespace brigade
{

namespace
{

std::optional<INIParser> gLocalConfig;

std::optional<INIParser> LoadLocalConfig()
{
    INIParser parser;
    const std::string path = ResManager::persistentDataPath() + "/pre_config.bytes";
    if (Files::Exists(path))
        parser.Open(path);
    else if (const std::optional<std::string> packaged = INIParser::PackagedText("config"))
        parser.OpenFromString(*packaged);
    else
    {
        Console::Write(LogLevel::Error, "Config get config.bytes error");
        return std::nullopt;
    }
    return parser;
}

} // namespace

std::string Config::Get(const std::string& key)
{
    if (const auto found = overrides.find(key); found != overrides.end())
        return found->second;
    // A failed load leaves gLocalConfig empty, so the next read tries again and logs the error
    // again.
    if (!gLocalConfig)
        gLocalConfig = LoadLocalConfig();
    return gLocalConfig ? gLocalConfig->ReadValue("CONFIG", key, "") : "";
}

std::vector<std::string> Config::GetList(const std::string& key)
{
    std::vector<std::string> entries = IniValues::List(Get(key));
    std::erase(entries, "");
    return entries;
}

bool Config::HasObb()
{
    return INIParser::PackagedText("checkobb").has_value();
}

void Config::Unload()
{
    gLocalConfig.reset();
}

} // namespace brigade
