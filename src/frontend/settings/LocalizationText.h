#pragma once

#include "frontend/settings/LocalizationManager.h"
#include "platform/scene/Component.h"

#include <optional>
#include <string>
#include <vector>

namespace brigade
{

class RichLabel;

/// How a label is set in one language.
struct NewLocalization
{
    RES::LanguageType language{};
    int _size = 0;
    float _lineSpacing = 0;
    bool autoSize = false;
    float autoSizeOptionMin = 0;
    float autoSizeOptionMax = 0;

    void Describe(Fields& fields);
};

/// Keeps the text, font and size of its object's rich labels in the current language.
class LocalizationText : public Component
{
public:
    int fontType = 0;           ///< a row of the font templates; 0 for Localizations
    std::string Alias;          ///< the key of the text; empty for a literal one
    std::string ExampleContent; ///< shown without a key
    std::string materialType = "Normal";
    std::vector<NewLocalization> Localizations;
    RES::LanguageType language{}; ///< the one whose format the labels have

    /// Shows the text of a key.
    void SetAlias(const std::string& key);

    /// Shows a literal text.
    void SetContent(std::string content);

    void RefreshText();

    /// The format for the current language; nothing leaves the labels' own.
    std::optional<NewLocalization> GetCurLocalizationData() const;

    void OnLanguageChange();

    /// Adds the format of a language, or replaces it.
    void AddLanguage(const NewLocalization& localization);

    /// Removes the last format, unless there are only three.
    void RemoveLanguage();

protected:
    void Describe(Fields& fields) override;
    void Awake() override { SetTextFormat(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetTextFormat();
};

} // namespace brigade
