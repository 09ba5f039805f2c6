#pragma once

#include "support/app/RunningApp.h"
#include "support/battle/SampleTables.h"

#include <gtest/gtest.h>

#include <optional>

namespace brigade
{

/// A test of the whole application, which every unexpected error line fails.
class AppTest : public testing::Test
{
protected:
    /// Closes the application that runs, if one does, and starts another.
    RunningApp& Start(AppOptions options = {})
    {
        options.onError = [](const std::string& line) { ADD_FAILURE() << line; };
        options.offersEveryStage = true;
        Close();
        return app.emplace(std::move(options));
    }

    /// From here on, all goes by the numbers that tests count on, and computer chefs are as quick in each stage. Before
    /// its login, the client reads its own again.
    SampleTables& UseTestTables()
    {
        app->Lua("for _, stage in ipairs(require('@Lua.lobby.stages').All) do stage.mate, stage.rivals = nil end");
        tables.emplace(BRIGADE_SAMPLE_FILES).UseTestTables();
        return *tables;
    }

    /// Has the settings offer English and Chinese, the latter by `Language1`.
    void OfferTwoLanguages()
    {
        UseTestTables().Replace("lan_config", R"(
            items { type_key: LANGUAGE_TYPE_ENGLISH is_show_in_setting: true keyword_table: "keyword_en" }
            items { type_key: LANGUAGE_TYPE_CHINESE is_show_in_setting: true keyword_table: "keyword_zh" })");
    }

    static bool IsChinese()
    {
        return RunningApp::Lua("return LocalizationManager.Instance.CurLanguageType == LanguageType.Chinese") == "true";
    }

    /// Starts in the lobby.
    SampleTables& StartWithTestTables(AppOptions options = {})
    {
        Start(std::move(options)).EnterLobby();
        return UseTestTables();
    }

    void Close()
    {
        tables.reset();
        app.reset();
    }

    std::optional<RunningApp> app;
    std::optional<SampleTables> tables;
};

} // namespace brigade
