#pragma once

#include "core/Singleton.h"
#include "framework/resources/Theme.h"

namespace brigade
{

/// The theme of the current stage: set while the battle loads, cleared with its views.
class ThemeManager : public Singleton<ThemeManager>
{
public:
    void ChangeTheme(StageThemeType themeType) { mType = themeType; }
    void Clear() override { mType = StageThemeType::NoTheme; }

    /// Null without a theme.
    const Theme* CurrentTheme() const { return mType == StageThemeType::NoTheme ? nullptr : &mTheme; }
    StageThemeType CurrentThemeType() const { return mType; }

private:
    StageThemeType mType = StageThemeType::NoTheme;
    Theme mTheme;
};

} // namespace brigade
