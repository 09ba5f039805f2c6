/*
 * Maps the device's preferred SDL locale to the few languages that the client tells apart. Only
 * Chinese looks at the region.
 */
#include "platform/input/SystemLanguage.h"

#include <SDL_locale.h>

#include <memory>

namespace brigade
{

SystemLanguage LanguageOfLocale(std::string_view language, std::string_view region)
{
    if (language == "en")
        return SystemLanguage::English;
    if (language == "th")
        return SystemLanguage::Thai;
    if (language != "zh")
        return SystemLanguage::Unknown;
    if (region.empty())
        return SystemLanguage::Chinese;
    // "TW" gives traditional and "CN" simplified, as does any other region that is not listed
    // here.
    const bool isTraditional = region == "TW" || region == "HK" || region == "MO" || region.starts_with("Hant");
    return isTraditional ? SystemLanguage::ChineseTraditional : SystemLanguage::ChineseSimplified;
}

SystemLanguage DeviceLanguage()
{
    // SDL hands over the list to be freed by the caller; its first entry is the most preferred.
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locale(SDL_GetPreferredLocales(), &SDL_free);
    if (!locale || !locale->language)
        return SystemLanguage::Unknown;
    return LanguageOfLocale(locale->language, locale->country ? locale->country : "");
}

} // namespace brigade
