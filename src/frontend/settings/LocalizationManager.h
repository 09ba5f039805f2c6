#pragma once

#include "core/Singleton.h"
#include "platform/input/SystemLanguage.h"

#include <memory>
#include <string>
#include <string_view>

namespace RES
{
enum LanguageType : int;
} // namespace RES

namespace brigade
{

class Font;

/// Holds the current language with its fonts, and turns keys into texts.
class LocalizationManager : public Singleton<LocalizationManager>
{
public:
    RES::LanguageType CurLanguageType{}; ///< Invalid until the first Init or ChangeLanguage
    std::shared_ptr<Font> CurFont;       ///< null when the language names none, or it did not load
    std::shared_ptr<Font> CurFontAsset;  ///< what labels use: the last font that loaded; null for the system's
    std::string CurPath;                 ///< the font's path without an extension; empty for the system's

    /// Switches to the language of the settings.
    void Init();

    /// Loads only the texts of that language, for the splash screen.
    void InitLanguage();

    /// Loads texts and fonts and raises "LanguageChange", unless the language is the current one.
    void ChangeLanguage(RES::LanguageType languageType);

    /// The text of a key, or the key itself when it has none. With `noShowError` that is only a warning.
    static std::string GetString(std::string_view key, bool noShowError = false);

    /// The language that a device starts in.
    static RES::LanguageType SysLanguageMapping(SystemLanguage lang);

    static std::string GetLanguageName(RES::LanguageType lan);
    std::string CurLanguageName() const { return GetLanguageName(CurLanguageType); }

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    void InitFont();
};

} // namespace brigade
