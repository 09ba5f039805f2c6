#include "IsolatedCalls.h"
#include "bindings/Bindings.h"
#include "frontend/lua/LuaManager.h"
#include "platform/io/Files.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

// What downloaded scripts rely on, each with its arguments.
TEST(PublicNames, AllWorkWithTheirArguments)
{
    RunningApp app({.onError = [](const std::string&) {}});
    const std::string script = *Files::Read(BRIGADE_TEST_SCRIPTS "public_names.lua");
    for (const int stage : {1001, 1002, 1005, 1006})
    {
        app.EnterBattle(stage);
        app.Run(12);
        const auto prepare = LuaManager::Instance()->luaEnv()->Run<ScriptFunction>(script, "public_names");
        for (const ScriptFunction& calls : prepare.Call<std::vector<ScriptFunction>>(stage))
            IsolatedCalls::Run(app, calls);
    }
}

// A member whose parameter or result is of a class that is not bound compiles, but fails at every call.
TEST(PublicNames, TakeAndGiveOnlyBoundClasses)
{
    ScriptMachine scripts;
    BindAll(scripts);
    std::vector<std::string_view> unbound = ScriptClass::Unbound(scripts.Lua());
    std::erase(unbound, "Menu"); // a class of the tests
    EXPECT_THAT(unbound, testing::IsEmpty());
}

} // namespace
} // namespace brigade
