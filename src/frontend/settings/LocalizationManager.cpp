/*
 * Switches the language by loading its texts and font and then raising an event, and looks up keys
 * in the loaded texts. Init goes through ChangeLanguage, whereas InitLanguage loads texts without
 * setting CurLanguageType, so a later Init still makes the full switch.
 */
#include "frontend/settings/LocalizationManager.h"

#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/resources/ResManager.h"
#include "framework/scene/UtilsTime.h"
#include "frontend/settings/SettingManager.h"
#include "platform/text/Font.h"

#include <stdexcept>

#include "language.pb.h"
#include "text.pb.h"

namespace brigade
{

namespace
{

RES::LanguageType LanguageSetting()
{
    return static_cast<RES::LanguageType>(SettingManager::GetSettingInt(RES::SETTING_ITEM_TYPE_Language));
}

} // namespace

void LocalizationManager::Init()
{
    ChangeLanguage(LanguageSetting());
}

void LocalizationManager::InitLanguage()
{
    DataManager::Instance()->InitPB_KeyWord(LanguageSetting());
}

void LocalizationManager::ChangeLanguage(RES::LanguageType languageType)
{
    if (languageType == CurLanguageType)
        return;
    // Set before the event, which comes last: listeners such as LocalizationText read the
    // language, the font and the texts from here when they hear of it.
    CurLanguageType = languageType;
    DataManager::Instance()->InitPB_KeyWord(languageType);
    UtilsTime::Start("InitFont");
    InitFont();
    UtilsTime::Stop("InitFont");
    EventManager1::Instance()->TriggerEvent(BaseEventType::LanguageChange);
}

void LocalizationManager::InitFont()
{
    // The font goes by the setting, which the scripts store before they change the language.
    const auto* const row = DataManager::Instance()->Get<RES::PB_Language>(LanguageSetting());
    // Without a row the previous font and path stay in use.
    if (!row)
        return;
    if (row->font().empty())
    {
        CurPath.clear();
        CurFont = CurFontAsset = nullptr;
        return;
    }

    // A font named "A" gives "Fonts/@A/A". LocalizationText builds its material paths from this
    // too.
    CurPath = fmt::format("Fonts/@{0}/{0}", row->font());
    CurFont = ResManager::Load<Font>(CurPath + ".ttf", ResLoaderType::Add);
    // After a failed load CurFontAsset stays as it was, while CurFont is null.
    if (CurFont)
        CurFontAsset = CurFont; // it makes its own distance fields, glyph by glyph
    else
        Debugger::LogError("InitFont " + CurPath + ".ttf");
}

std::string LocalizationManager::GetString(std::string_view key, bool noShowError)
{
    if (key.empty())
        return {};
    const auto* const row =
        DataManager::Instance()->Get<RES::PB_KeyWord>(key, noShowError ? Missing::IsWarning : Missing::IsError);
    if (!row)
        return std::string(key);
    std::string result = row->text();
    // The table holds line breaks as a backslash and an "n"; these two characters become one. The
    // search may resume at the same place, since the new character cannot match again.
    for (size_t place = 0; (place = result.find("\\n", place)) != result.npos;)
        result.replace(place, 2, "\n");
    return result;
}

RES::LanguageType LocalizationManager::SysLanguageMapping(SystemLanguage lang)
{
    if (lang == SystemLanguage::Chinese || lang == SystemLanguage::ChineseSimplified)
        return RES::LANGUAGE_TYPE_CHINESE;
    return lang == SystemLanguage::Thai ? RES::LANGUAGE_TYPE_THAI : RES::LANGUAGE_TYPE_ENGLISH;
}

std::string LocalizationManager::GetLanguageName(RES::LanguageType lan)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_Language>(lan);
    return row ? row->show_text() : "English";
}

void LocalizationManager::Clear()
{
    throw std::logic_error("LocalizationManager::Clear is not implemented");
}

} // namespace brigade
