/*
 * Copies SDK configuration files between a platform's active file and its debug or release
 * variant. SetXQSDKConfig goes from variant to active file for all three platforms, and
 * CopyXQSDKConfigToEditor goes back for one. Both directions build their paths from StemOf, so the
 * two always agree on the names.
 */
#include "sdk/XQConfigServer.h"

#include "core/Console.h"
#include "platform/io/Files.h"
#include "sdk/records/SdkValue.h"

#include <fmt/core.h>

#include <stdexcept>

namespace brigade
{

namespace
{

const char* VariantSuffix(bool isDebug)
{
    return isDebug ? "_Debug.json" : "_Release.json";
}

} // namespace

void XQConfigServer::SetXQSDKConfig(bool isDebug)
{
    for (const int platform : {1, 2, 3})
        CopyEditorToXQSDKConfig(platform, isDebug);
    Console::Write(LogLevel::Info, "SetXQConfigServer Success");
}

void XQConfigServer::CopyEditorToXQSDKConfig(int platform, bool isDebug)
{
    const std::string source = StemOf(platform) + VariantSuffix(isDebug);
    const std::string destination = StemOf(platform) + ".json";
    // A platform without this variant is skipped silently, and its active file stays as it was.
    if (!Files::Exists(source))
        return;
    // A failed read ends the condition early, so the active file is not written then.
    if (const auto text = Files::Read(source); !text || !Files::Write(destination, *text))
        Console::Write(LogLevel::Error,
                       "CopyEditorToXQSDKConfig Error  sourceFileName:" + source + " , destFileName:" + destination);
}

void XQConfigServer::CopyXQSDKConfigToEditor(int platform)
{
    const std::string stem = StemOf(platform);
    if (stem.empty() || !Files::Exists(stem + ".json"))
        return;
    const std::string text = Files::Read(stem + ".json").value_or("");
    const auto document = SdkValue::ParseMap(text);
    const SdkValue* const section = document ? document->Find("Talvek") : nullptr;
    if (!section || !section->As<SdkMap>())
        return;

    // A file without the section is passed over, but a section without a boolean here throws
    // before anything is written.
    const SdkValue* const debug = section->As<SdkMap>()->Find("debug");
    if (!debug || !debug->As<bool>())
        throw std::invalid_argument("debug is not a boolean in " + stem + ".json");
    // Writes the text as it was read, so its layout survives. For platform 1 with "debug" true,
    // the target ends in SDKConfig_Android_Debug.json.
    if (!Files::Write(stem + VariantSuffix(*debug->As<bool>()), text))
        Console::Write(LogLevel::Error, fmt::format("CopyXQSDKConfigToEditor Error  platform:{0}", platform));
}

std::string XQConfigServer::StemOf(int platform)
{
    switch (platform)
    {
    case 1:
        return configPath_Android + "/SDKConfig_Android";
    case 2:
        return configPath_iOS + "/SDKConfig_iOS";
    case 3:
        return configPath_Editor + "/SDKConfig_Editor";
    default:
        Console::Write(LogLevel::Error, fmt::format("CopyXQSDKConfig error platform:{0}", platform));
        return {};
    }
}

} // namespace brigade
