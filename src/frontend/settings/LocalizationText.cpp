/*
 * Keeps two things of a label up to date, separately: SetTextFormat sets the font, size and
 * material, and RefreshText sets the text. Awake applies the format, OnEnable starts listening for
 * language changes and catches up on missed ones, and OnDisable stops listening. The text comes
 * from the key in Alias, or from ExampleContent if there is no key.
 */
#include "frontend/settings/LocalizationText.h"

#include "config/DataManager.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/resources/ResManager.h"
#include "platform/render/Material.h"
#include "platform/scene/Fields.h"
#include "platform/ui/Label.h"

#include <algorithm>

#include "language.pb.h"

namespace brigade
{

void NewLocalization::Describe(Fields& fields)
{
    fields("language", language);
    fields("_size", _size);
    fields("_lineSpacing", _lineSpacing);
    fields("autoSize", autoSize);
    fields("autoSizeOptionMin", autoSizeOptionMin);
    fields("autoSizeOptionMax", autoSizeOptionMax);
}

void LocalizationText::Describe(Fields& fields)
{
    fields("fontType", fontType);
    fields("Alias", Alias);
    fields("ExampleContent", ExampleContent);
    fields("materialType", materialType);
    fields("Localizations", Localizations);
}

void LocalizationText::OnEnable()
{
    EventManager1::Instance()->AddEvent(BaseEventType::LanguageChange,
                                        Listen<&LocalizationText::OnLanguageChange>(this));
    // It did not hear of a change while it was disabled.
    if (language != LocalizationManager::Instance()->CurLanguageType)
        SetTextFormat();
    // Needed even if the language is the same, because SetAlias and SetContent leave the labels
    // alone while the object is inactive.
    RefreshText();
}

void LocalizationText::OnDisable()
{
    EventManager1::Instance()->RemoveEvent(BaseEventType::LanguageChange,
                                           Listen<&LocalizationText::OnLanguageChange>(this));
}

void LocalizationText::SetAlias(const std::string& key)
{
    Alias = key;
    // With a key this is just a copy, since RefreshText looks the key up again. An empty key gives
    // an empty text here, and that is what the labels then show.
    ExampleContent = LocalizationManager::GetString(key);
    if (Object().ActiveInHierarchy())
        RefreshText();
}

void LocalizationText::SetContent(std::string content)
{
    // With a key left in place, RefreshText would show its text instead of the literal one.
    Alias.clear();
    ExampleContent = std::move(content);
    if (Object().ActiveInHierarchy())
        RefreshText();
}

void LocalizationText::RefreshText()
{
    for (RichLabel* const label : Object().GetComponents<RichLabel>())
        label->text = Alias.empty() ? ExampleContent : LocalizationManager::GetString(Alias);
}

std::optional<NewLocalization> LocalizationText::GetCurLocalizationData() const
{
    const RES::LanguageType current = LocalizationManager::Instance()->CurLanguageType;
    if (fontType != 0)
    {
        if (const auto* const row = DataManager::Instance()->Get<RES::PB_FontTemplate>(fontType))
            for (const auto& item : row->items())
                if (item.type() == current)
                    return NewLocalization{current, item.size(), item.linespace()};
        // A template without an entry for the language does not fall back to Localizations.
        return std::nullopt;
    }
    if (Localizations.empty())
        return std::nullopt;
    const auto found = std::ranges::find(Localizations, current, &NewLocalization::language);
    // The first entry doubles as the default: with formats for Chinese and English, a switch to
    // Thai uses the one listed first.
    return found != Localizations.end() ? *found : Localizations.front();
}

void LocalizationText::OnLanguageChange()
{
    SetTextFormat();
    RefreshText();
}

void LocalizationText::SetTextFormat()
{
    const LocalizationManager& manager = *LocalizationManager::Instance();
    // Recorded even if no format is found, so OnEnable does not try again until the language
    // changes.
    language = manager.CurLanguageType;
    const auto format = GetCurLocalizationData();
    if (!format)
        return;
    for (RichLabel* const label : Object().GetComponents<RichLabel>())
    {
        label->font = manager.CurFontAsset;
        label->lineSpacing = format->_lineSpacing;
        label->fontSize = static_cast<float>(format->_size);
        label->autoSize = format->autoSize;
        label->fontSizeMin = format->autoSizeOptionMin;
        label->fontSizeMax = format->autoSizeOptionMax;
        // The path "Fonts/@A/A" and the type "Normal" give "Fonts/@A/A_Normal.mat". The system's
        // font has an empty path and gets no material.
        label->material =
            manager.CurPath.empty()
                ? nullptr
                : ResManager::Load<Material>(manager.CurPath + "_" + materialType + ".mat", ResLoaderType::Add);
    }
}

void LocalizationText::AddLanguage(const NewLocalization& localization)
{
    // Replacing in place keeps the order, and with it the entry that serves as the default.
    const auto found = std::ranges::find(Localizations, localization.language, &NewLocalization::language);
    if (found != Localizations.end())
        *found = localization;
    else
        Localizations.push_back(localization);
}

void LocalizationText::RemoveLanguage()
{
    if (Localizations.size() > 3)
        Localizations.pop_back();
}

} // namespace brigade
