/*
 * Checks where settings, texts, fonts and the device's quality grade come from and what replaces
 * them when a source is absent. Settings are read from the stored preferences until the scripts
 * provide a function for them. Texts and fonts follow the language that LocalizationManager reads
 * in Init, and labels on screen are updated from there. The grade is measured on the first starts,
 * stored, and then kept.
 */
#include "framework/io/PlayerprefsManager.h"
#include "frontend/FrontendTest.h"
#include "frontend/settings/LocalizationText.h"
#include "frontend/settings/SettingManager.h"
#include "platform/ui/Label.h"
#include "sdk/ports/MonitoringService.h"
#include "support/RecordingSdk.h"

#include "language.pb.h"

namespace brigade
{
namespace
{

class Settings : public FrontendTest
{
protected:
    // The language is read from the preferences during Init, so it must be stored first. Calling
    // this again switches the language of labels already shown.
    static void Speak(RES::LanguageType language)
    {
        PlayerprefsManager::SetInt("Setting_Language", language);
        LocalizationManager::Instance()->Init();
    }
};

TEST_F(Settings, ComeFromTheScriptsOnceTheyAnswer)
{
    // Volumes are stored in thousandths: 1500 is read as 1.5.
    PlayerprefsManager::SetInt("Setting_VolumeMusic", 1500);
    PlayerprefsManager::SetInt("Setting_FrameRate", 1);
    PlayerprefsManager::SetInt("Setting_SavePowerMode", 1);
    EXPECT_EQ(SettingManager::GetSettingFloat(RES::SETTING_ITEM_TYPE_VolumeMusic), 1.5f);
    EXPECT_EQ(SettingManager::GetFrameTarget(false), 30);
    EXPECT_EQ(SettingManager::GetFrameTarget(true), 60);
    EXPECT_EQ(CountLogged("GetSettingSystemValue"), 0);

    // From here the script's answers win over the preferences: the frame rate is now 0 although 1
    // is stored, which lowers the target from 60 to 30.
    StartScripts("function GetSettingSystemValue(type) return type == SettingItemType.GraphicQuality and 1 or 0 end");
    EXPECT_EQ(SettingManager::GetFrameTarget(true), 30);
    EXPECT_EQ(SettingManager::GetGraphicsQualityString(), "middle");

    Lua("function GetSettingSystemValue(type) return setting_rows[type].value end");
    // LuaManager holds on to the function it fetched, so the new global takes effect only after
    // another Fetch.
    LuaManager::Instance()->GetSettingSystemValue.Fetch(*LuaManager::Instance()->luaEnv());
    EXPECT_EQ(SettingManager::GetFrameTarget(true), 60);
    EXPECT_EQ(SettingManager::GetSettingInt(RES::SETTING_ITEM_TYPE_Language), RES::LANGUAGE_TYPE_ENGLISH);
}

TEST_F(Settings, TextsFallBackToTheirKeys)
{
    assets.Open();
    Speak(RES::LANGUAGE_TYPE_ENGLISH);
    EXPECT_EQ(LocalizationManager::GetString("lines"), "a\nb");
    EXPECT_EQ(LocalizationManager::GetString(""), "");
    // The second argument suppresses the error for a missing key; the key itself is returned
    // either way.
    EXPECT_EQ(LocalizationManager::GetString("quiet", true), "quiet");
    EXPECT_EQ(LocalizationManager::GetString("loud"), "loud");
    EXPECT_FALSE(log.Has(LogLevel::Error, "quiet"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "loud"));
    EXPECT_EQ(LocalizationManager::GetLanguageName(RES::LANGUAGE_TYPE_THAI), "English");
    EXPECT_EQ(LocalizationManager::SysLanguageMapping(SystemLanguage::ChineseTraditional), RES::LANGUAGE_TYPE_ENGLISH);
}

TEST_F(Settings, LabelsFollowTheLanguageAlsoWhileHidden)
{
    assets.Open();
    Speak(RES::LANGUAGE_TYPE_ENGLISH);
    // Each entry overrides the font size for one language: 20 for English, 30 for Chinese.
    SceneObject& object = Show(R"({"RichLabel": {}, "LocalizationText": {"Alias": "hello", "Localizations": [
        {"language": 2, "_size": 20}, {"language": 1, "_size": 30}]}})");
    RichLabel& label = *object.GetComponent<RichLabel>();
    const auto shown = [&] { return fmt::format("{} {}", label.text, static_cast<int>(label.fontSize)); };
    EXPECT_EQ(shown(), "Hello 20");
    Speak(RES::LANGUAGE_TYPE_CHINESE);
    EXPECT_EQ(shown(), "你好 30");

    // A hidden label keeps its old text and size. Both the new language and the new alias are
    // applied when it is shown again.
    object.SetActive(false);
    Speak(RES::LANGUAGE_TYPE_ENGLISH);
    object.GetComponent<LocalizationText>()->SetAlias("lines");
    EXPECT_EQ(shown(), "你好 30");
    object.SetActive(true);
    EXPECT_EQ(shown(), "a\nb 20");

    // Neither the same language nor being shown again undoes what a script set.
    label.fontSize = 50;
    Speak(RES::LANGUAGE_TYPE_ENGLISH);
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(label.fontSize, 50);
}

TEST_F(Settings, AMissingFontKeepsTheOneBefore)
{
    // The font is read from the system's folder, so it has to be installed where the tests run.
    // Only English gets font files here, while the table below names a font for Chinese too.
    assets.Add("Fonts/@EN/EN.ttf", *Files::Read("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"));
    assets.Add("Fonts/@EN/EN_Normal.mat", "{}");
    assets.AddTable("lan_config", R"(items { type_key: LANGUAGE_TYPE_ENGLISH keyword_table: "keyword_en" font: "EN" }
                                     items { type_key: LANGUAGE_TYPE_CHINESE keyword_table: "keyword_cn" font: "CN" })");
    assets.AddTable("font_template", "items { type_key: 1 items { type: LANGUAGE_TYPE_ENGLISH size: 33 } }");
    assets.Open();
    Speak(RES::LANGUAGE_TYPE_ENGLISH);
    const RichLabel& label =
        *Show(R"({"RichLabel": {}, "LocalizationText": {"fontType": 1}})").GetComponent<RichLabel>();
    EXPECT_TRUE(label.font && label.material);

    // The Chinese font cannot be loaded, which is logged, and the English one stays in use. The
    // template has no Chinese size either, so the label keeps 33.
    Speak(RES::LANGUAGE_TYPE_CHINESE);
    EXPECT_TRUE(log.Has(LogLevel::Error, "InitFont Fonts/@CN/CN.ttf"));
    EXPECT_EQ(LocalizationManager::Instance()->CurFontAsset, label.font);
    EXPECT_EQ(label.fontSize, 33);
}

class DeviceCheck : public RecordingSdkTest
{
protected:
    /// The clock stands still, so the arithmetic takes no time and the limits decide.
    std::string Check(int highLimit, int lowLimit, const std::string& devices = {})
    {
        tables.AddTable("device", devices);
        tables.AddTable("common_option", fmt::format(R"(
            items {{ common_key: COMMON_QUALITY_TEST_COUNT value: 10 }} items {{ common_key: COMMON_QUALITY_TEST_TOTAL_COUNT value: 4 }}
            items {{ common_key: COMMON_QUALITY_TEST_HIGH value: {} }} items {{ common_key: COMMON_QUALITY_TEST_LOW value: {} }})",
                                                     highLimit, lowLimit));
        tables.Open();
        SettingManager::CheckDeviceQuality();
        return SettingManager::GetDeviceQualityString();
    }

    PackedTables tables;
};

// The measured time is 0. It is high when below the high limit (0 < 1), low when above the low
// limit (0 > -1), and middle otherwise, as with both limits at 0. Four checks are graded; the
// fifth would be high by its limits but returns the fourth's low.
TEST_F(DeviceCheck, GradesOnTheFirstStartsAndThenKeepsTheLastGrade)
{
    using testing::Contains, testing::HasSubstr;
    Start();
    Device::Current().model = "Slate";
    EXPECT_EQ(Check(1, 1), "high");
    // Taking the events out of the record lets the last line prove that the later checks sent no
    // such event.
    EXPECT_THAT(std::exchange(monitoring, {}), Contains(HasSubstr("DEVICE_GRAPHIC_LEVEL_EVENT")));
    EXPECT_EQ(Check(0, 0), "middle");
    // A row for the device's model wins over the measurement, which would have given high.
    EXPECT_EQ(Check(1, 1, R"(items { name_key: "Slate" Level: Max })"), "max");
    EXPECT_THAT(bridge->calls, testing::Not(Contains(HasSubstr("INCONSISTENT"))));
    // Differing grades are reported only with the fourth check, the last one that
    // COMMON_QUALITY_TEST_TOTAL_COUNT allows.
    EXPECT_EQ(Check(0, -1), "low");
    EXPECT_THAT(bridge->calls, Contains(HasSubstr("CHECK_DEVICE_QUALITY_INCONSISTENT")));
    EXPECT_EQ(Check(1, 1), "low");
    EXPECT_EQ(PlayerprefsManager::GetInt("T_KEY_check_device_quality_num2", -1), 1);
    EXPECT_THAT(monitoring, testing::Not(Contains(HasSubstr("DEVICE_GRAPHIC_LEVEL_EVENT"))));
}

} // namespace
} // namespace brigade
