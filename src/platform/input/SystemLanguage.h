#pragma once

#include <string_view>

namespace brigade
{

/// The languages of a device that the client tells apart.
enum class SystemLanguage
{
    Unknown,
    English,
    Chinese, ///< neither script nor region is known
    ChineseSimplified,
    ChineseTraditional,
    Thai
};

/// The language of a locale, such as "zh" and "TW".
SystemLanguage LanguageOfLocale(std::string_view language, std::string_view region);

/// The language that the device is set to.
SystemLanguage DeviceLanguage();

} // namespace brigade
