#include "bindings/Bindings.h"
#include "frontend/ComponentClasses.h"
#include "platform/FrameLoop.h"
#include "platform/io/Files.h"
#include "platform/scene/SceneManager.h"
#include "platform/script/ScriptType.h"
#include "support/CapturedLog.h"
#include "support/TemporaryFolder.h"
#include "support/battle/ShownBattle.h"
#include "view/base/MonoMoveable.h"
#include "view/flow/MonoMoveableManager.h"

#include <cstdio>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace brigade
{
namespace
{

/// What the child process did last; the parent sees it too.
struct LastCall
{
    char text[400];
};
LastCall* sLastCall;
std::optional<ShownBattle> sHostileBattle;

void Note(const std::string& text)
{
    std::snprintf(sLastCall->text, sizeof sLastCall->text, "%s", text.c_str());
}

int NoteCall(lua_State* lua)
{
    std::string text;
    for (int i = 1; i <= lua_gettop(lua) && !lua_isthread(lua, i); ++i)
    {
        const ScriptBox* const box = ScriptBox::At(lua, i);
        text.append(box ? box->Class().Name() : luaL_tolstring(lua, i, nullptr)).append(" ");
        lua_pop(lua, box ? 0 : 1);
    }
    Note(text);
    return 0;
}

/// Makes the calls in a process of their own, then plays on and ends the battle there.
void Isolated(const ScriptFunction& calls)
{
    if (const pid_t child = fork())
    {
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_EQ(status, 0) << sLastCall->text;
        return;
    }

    constexpr unsigned HangSeconds = 20;
    alarm(HangSeconds);
    calls.Call();
    Note(std::string("after the calls that ended with ") + sLastCall->text);
    try
    {
        sHostileBattle->Play(3);
        sHostileBattle.reset();
        SceneManager::Clear();
    }
    catch (const std::exception&)
    {
        // The client catches these where a frame begins.
    }
    _exit(0);
}

TEST(HostileCalls, AreErrorsOfTheScriptAtMost)
{
    const TemporaryFolder folder;
    const CapturedLog log;
    SampleGame game;
    RegisterFrontendComponents();
    sHostileBattle.emplace(game, ShownBattle::ByRobots(getenv("STAGE") ? atoi(getenv("STAGE")) : Stages::ScoreRace)).Play(Seconds(12), 30);
    sLastCall = static_cast<LastCall*>(
        mmap(nullptr, sizeof(LastCall), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));

    ScriptMachine scripts;
    BindAll(scripts);
    lua_register(scripts.Lua(), "note", &NoteCall);
    lua_register(scripts.Lua(), "isolated", &ScriptEntry<&Isolated>);
    std::vector<int> guids;
    for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
        guids.push_back(guid);
    scripts.SetGlobal("guids", guids);

    // These quit, or reach files and hosts by their arguments.
    const std::string skipped = "GFUtils HttpHelper NoticeDownload";
    const auto run = scripts.Run<ScriptFunction>(*Files::Read(BRIGADE_HOSTILE_CALLS), "hostile_calls");
    EXPECT_GT(run.Call<int>(getenv("SEED") ? atoi(getenv("SEED")) : 1, skipped), 150);

    munmap(sLastCall, sizeof(LastCall));
    sHostileBattle.reset();
}

} // namespace
} // namespace brigade
