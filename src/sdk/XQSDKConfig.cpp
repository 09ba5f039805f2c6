/*
 * Looks up configuration values in steps, from document to section to value, where a missing step
 * yields nothing for the next one instead of an error.
 */
#include "sdk/XQSDKConfig.h"

#include "core/Console.h"
#include "sdk/XQInternal.h"

namespace brigade
{

std::optional<SdkMap> XQSDKConfig::Config()
{
    return SdkValue::ParseMap(XQInternal::ConfigAttrs().value_or(""));
}

std::optional<SdkMap> XQSDKConfig::Section(const std::string& name)
{
    const auto document = Config();
    const SdkValue* const section = document ? document->Find(name) : nullptr;
    // The section is copied out, because the parsed document ends with this call.
    return section && section->As<SdkMap>() ? std::optional(*section->As<SdkMap>()) : std::nullopt;
}

SdkText XQSDKConfig::Text(const std::string& section, const std::string& key)
{
    const auto members = Section(section);
    const SdkValue* const value = members ? members->Find(key) : nullptr;
    // A JSON null counts as a missing key.
    return value && !value->IsNull() ? SdkText(value->ToText()) : std::nullopt;
}

bool XQSDKConfig::Flag(const std::string& section, const std::string& key, bool fallback)
{
    const SdkText text = Text(section, key);
    const auto flag = SdkValue(text).ToBool();
    // A missing key takes the fallback silently; only a text that is present but unreadable is
    // logged.
    if (text && !flag)
        Console::Write(LogLevel::Error, "[XQSDK] config " + section + "." + key + " is not a boolean");
    return flag.value_or(fallback);
}

} // namespace brigade
