/*
 * Gives frontend tests a scene with their own assets, tables and Lua scripts. The constructor
 * registers the components and adds language tables; a test then adds its files and calls
 * StartScripts, or opens the assets itself. The order matters, because opening packs what has been
 * added so far. Lua and Give work on the one environment that LuaManager holds, so chunks and
 * globals see each other.
 */
#pragma once

#include "bindings/Bindings.h"
#include "framework/ComponentClasses.h"
#include "frontend/ComponentClasses.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ports/ScriptBindings.h"
#include "frontend/settings/LocalizationManager.h"
#include "frontend/ui/UIManager.h"
#include "support/CapturedLog.h"
#include "support/PackedTables.h"
#include "support/Plugged.h"
#include "support/UiScene.h"

#include <gmock/gmock.h>

namespace brigade
{

/// A scene with a package, bundles and tables that the test fills, and scripts that see all bindings.
class FrontendTest : public UiSceneTest, protected Plugged<ScriptBindings>
{
protected:
    FrontendTest()
    {
        RegisterFrameworkComponents();
        RegisterFrontendComponents();
        Files::SetFolders(assets.Folder().Path(), assets.Folder() / "package");
        assets.AddTable("lan_config", R"(
            items { type_key: LANGUAGE_TYPE_ENGLISH show_text: "English" keyword_table: "keyword_en" }
            items { type_key: LANGUAGE_TYPE_CHINESE show_text: "中文" keyword_table: "keyword_cn" })");
        // In this raw text the doubled backslash stands for one, so "lines" holds a backslash and
        // an n, not a line break. The Chinese table has "hello" alone.
        assets.AddTable("keyword_en", "PB_KeyWord", R"(items { key: "hello" text: "Hello" }
                                                       items { key: "lines" text: "a\\nb" }
                                                       items { key: "gift" text: "XXX for XXX" })");
        assets.AddTable("keyword_cn", "PB_KeyWord", R"(items { key: "hello" text: "你好" })");
    }

    ~FrontendTest() override
    {
        // The scenes go first, while assets and log still exist. The switch and the localization
        // below are shared by the whole process and would carry over into the next test.
        SceneManager::Clear();
        EventSystem::Enabled = true;
        *LocalizationManager::Instance() = {};
    }

    /// Gives an asset a resource id.
    void AddResource(int id, const std::string& path, std::string_view bytes)
    {
        assets.Add(path, bytes);
        // The table is handed over whole each time, so the earlier rows are collected here. All
        // three quality paths are the same, so the asset is found at whichever quality is chosen.
        // The path goes in unescaped and must not contain quotes.
        mResources +=
            fmt::format(R"(items {{ id_key: {0} high_path: "{1}" middle_path: "{1}" low_path: "{1}" }})", id, path);
        assets.AddTable("res", mResources);
    }

    /// Packs what was added, and starts the scripts with this main module.
    void StartScripts(const std::string& main = {})
    {
        // The empty InitLua comes first, so a main text that defines its own replaces it.
        assets.Add("@Lua/main.lua.txt", "function InitLua() end\n" + main);
        assets.Open();
        LuaManager::Instance()->Init();
    }

    template <class Result = void>
    static Result Lua(std::string_view chunk)
    {
        return LuaManager::Instance()->luaEnv()->Run<Result>(chunk, "test");
    }

    /// Gives the scripts a global.
    template <class T>
    static void Give(const char* name, T& object)
    {
        // Passes the address, so the object has to live as long as scripts may use the global.
        LuaManager::Instance()->luaEnv()->SetGlobal(name, &object);
    }

    static UIManager& ShowUiRoot()
    {
        Show(R"({"UIManager": {}, "children": [
            {"name": "NormalCanvas", "anchor": "fill", "Canvas": {}, "children": [{"name": "Rect", "anchor": "fill"}]},
            {"name": "PopUpCanvas", "anchor": "fill", "Canvas": {}, "children": [{"name": "PopUp", "anchor": "fill"}]},
            {"name": "LoadingCanvas", "anchor": "fill", "Canvas": {}, "children": [{"name": "Loading", "anchor": "fill"}]}]})");
        // Asked for after Show, since the layout above is what brings the UIManager component.
        return *UIManager::Instance();
    }

    int CountLogged(std::string_view text) const
    {
        // Counts lines, not occurrences: a line that has the text twice counts once.
        return static_cast<int>(std::ranges::count_if(log.lines, [&](const auto& line)
                                                      { return line.text.find(text) != std::string::npos; }));
    }

    CapturedLog log;
    PackedTables assets;

private:
    void BindTypes(ScriptMachine& scripts) override { BindAll(scripts); }

    std::string mResources;
};

} // namespace brigade
