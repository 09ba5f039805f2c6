/*
 * Calls the functions in the tables that BindAll adds to the globals of a script, at first with
 * nothing but nils, and passes as long as none of them crashes and enough calls come together. The
 * script reads from an error message which argument was wanted, puts a number there and calls
 * again, so that a function gets past its first check.
 */
#include "bindings/Bindings.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/device/Application.h"
#include "platform/io/Preferences.h"
#include "platform/script/ScriptMachine.h"
#include "platform/ui/EventSystem.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

class MissingArguments : public SceneTest
{
    // What the calls change beyond the scene.
    const SavedValue<bool> mInput{EventSystem::Enabled};
    const SavedValue<int> mDragThreshold{EventSystem::DragThreshold};
    const SavedValue<int> mFrameRate{Application::targetFrameRate};
    const SavedValue<LocalizationManager> mLanguage{*LocalizationManager::Instance()};
};

// Nil stands for no object, no text and no list. Whatever cannot do without must say so, and not crash.
TEST_F(MissingArguments, AreAnErrorOfTheScriptAtMost)
{
    const TemporaryFolder folder;
    const CapturedLog log;
    ScriptMachine scripts;
    // Has to come before BindAll: the names noted here are skipped later, so Lua's own tables are
    // left alone. standard notes itself too, as it exists before the loop starts.
    scripts.Run("standard = {}; for name in pairs(_G) do standard[name] = true end", "test");
    BindAll(scripts);
    // A message with '#2' and '(number expected' puts 1 at place 2 for the next try; any other
    // kind of message ends the tries for that function.
    scripts.Run(R"(
        GFUtils = nil -- quits
        HttpHelper, XQManager.Init, ConfigServer.Init, ConfigServer.ReInit = nil -- start what outlasts the test
        called = 0
        local function call(f)
            local arguments = {}
            for _ = 1, 20 do
                local _, message = pcall(f, table.unpack(arguments, 1, 10))
                called = called + 1
                local place, kind = tostring(message):match('#(%d+) .*%((.-) expected')
                if not place or not kind:find('number') then return end
                arguments[tonumber(place)] = 1
            end
        end
        for name, class in pairs(_G) do
            if not standard[name] and type(class) == 'table' then
                for _, f in pairs(class) do
                    if type(f) == 'function' then call(f) end
                end
            end
        end
    )",
                "test");
    EXPECT_GT(scripts.Global<int>("called"), 300);
}

} // namespace
} // namespace brigade
