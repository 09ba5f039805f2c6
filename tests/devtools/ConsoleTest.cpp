/*
 * Drives the debug console and its windows in a running application. Most tests use HeadlessGui,
 * which owns an ImGui context, activates controls by their labels and reads the text shown; the
 * application then runs a frame so that the effects reach the game. The last test instead draws
 * through a render pipeline and compares pictures. Windows are selected by path through the
 * DebuggerComponent of the scene, so StartInLobby has to come before Open.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/LogicStageManager.h"
#include "core/Debugger.h"
#include "devtools/DeveloperTest.h"
#include "devtools/console/DebuggerComponent.h"
#include "devtools/console/GameInfoRecorderDebugTool.h"
#include "devtools/console/SkarnelWindowBattle.h"
#include "devtools/console/SkarnelWindowGM.h"
#include "devtools/harness/TestPipeline.h"
#include "framework/io/PlayerprefsManager.h"
#include "frontend/lua/LuaManager.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <imgui.h>
#include <imgui_internal.h>
#include <set>

namespace brigade
{
namespace
{

/// Runs the debug windows without a screen.
class HeadlessGui
{
public:
    HeadlessGui()
    {
        ImGui::CreateContext();
        // Without a file name ImGui neither loads nor saves a layout, so no run depends on an
        // earlier one.
        ImGui::GetIO().IniFilename = nullptr;
        // Tall enough for the 3900 that Activate gives the debugger window.
        ImGui::GetIO().DisplaySize = {1280, 4000};
        // No renderer is there to build the font atlas, which NewFrame needs.
        ImGui::GetIO().Fonts->Build();
    }

    ~HeadlessGui() { ImGui::DestroyContext(); }

    static void Pass()
    {
        ImGui::NewFrame();
        for (DebugWindow* window : DebugWindow::All())
            window->OnGUI();
        ImGui::Render();
    }

    /// The text of the first window.
    static std::string Read()
    {
        ImGui::NewFrame();
        // Logging has to start inside the frame. ImGui ends it with the first window that is not a
        // child, and the text reaches the clipboard then.
        ImGui::LogToClipboard();
        for (DebugWindow* window : DebugWindow::All())
            window->OnGUI();
        ImGui::Render();
        const char* const text = ImGui::GetClipboardText();
        return text ? text : "";
    }

    /// A control's id comes from its label and its window, so each window is tried.
    static void Activate(const char* label)
    {
        // The first pass creates the window, which SetWindowSize finds by name; the pass after the
        // resize lays out the controls anew.
        Pass();
        // What is scrolled out of sight does not answer.
        ImGui::SetWindowSize("Debugger", {780, 3900});
        Pass();
        // Collected beforehand, because a pass can add windows to the list being walked.
        std::vector<ImGuiID> ids;
        for (ImGuiWindow* window : ImGui::GetCurrentContext()->Windows)
            ids.push_back(ImHashStr(label, 0, window->ID));
        for (const ImGuiID id : ids)
        {
            // The request is taken up by the next frame: one pass activates the control, and the
            // second runs the windows with the changed state.
            ImGui::GetCurrentContext()->NavNextActivateId = id;
            Pass();
            Pass();
        }
    }
};

class DebugConsole : public DeveloperTest
{
protected:
    static DebuggerComponent& Host() { return *SceneManager::FindComponent<DebuggerComponent>(); }

    template <class Window = ScrollableDebuggerWindow>
    static Window& Open(const char* path)
    {
        Host().isOpen = true;
        // A path that leads to another kind of window throws std::bad_cast, which fails the test.
        return dynamic_cast<Window&>(*Host().SelectDebuggerWindow(path));
    }

    // The labels are activated in order, so earlier ones can open what holds the later ones.
    void Activate(std::initializer_list<const char*> labels)
    {
        for (const char* label : labels)
            HeadlessGui::Activate(label);
        app->Frame();
    }
};

TEST_F(DebugConsole, SwitchesAreStoredWhenTheyChangeAndAppliedAtTheStart)
{
    const HeadlessGui gui;
    // Both starts share this folder, which is how the preferences of the first reach the second.
    const TemporaryFolder device;
    const auto skipsTutorial = [&] { return app->Lua("return require('@Lua.core.profile').skipsTutorial"); };
    StartInLobby({.dataFolder = device.Path()});
    EXPECT_TRUE(Debugger::isDebugLog);
    EXPECT_EQ(skipsTutorial(), "false") << "in place of the server's";

    Activate({"###Open", "Skarnel", "开关"});
    // Opening the switches stores nothing; only a change does.
    EXPECT_FALSE(PlayerprefsManager::HasKey("Debugger.Console.0"));
    Activate({"Debug Log", "Skip Guide", "本地网络"});
    EXPECT_FALSE(Debugger::isDebugLog);
    EXPECT_TRUE(LocalNetwork::Enable);
    // The default of -1 tells a missing key from a stored 0.
    EXPECT_EQ(PlayerprefsManager::GetInt("Debugger.Console.6", -1), 1);
    EXPECT_FALSE(PlayerprefsManager::HasKey("Debugger.Console.1"));
    Activate({"本地网络"});
    EXPECT_FALSE(LocalNetwork::Enable);

    StartInLobby({.dataFolder = device.Path()});
    EXPECT_FALSE(Debugger::isDebugLog);
    EXPECT_EQ(skipsTutorial(), "true");
}

TEST_F(DebugConsole, ShowsTheLogWithoutColourTagsAndOnlyErrorsOnceItIsOff)
{
    const HeadlessGui gui;
    StartInLobby();
    Open("Console");
    // The tags have to go while the single "<" of "1 < 2" stays.
    Debugger::Log("<color=#FF0000>Too</color> hot, 1 < 2");
    Debugger::isDebugLog = false;
    // Written past Debugger, whose switch would hold the line back before the window could leave
    // it out.
    Console::Write(LogLevel::Info, "a report");
    app->ExpectError("a failure");
    Console::Write(LogLevel::Error, "a failure");
    HeadlessGui::Pass();
    EXPECT_THAT(HeadlessGui::Read(),
                testing::AllOf(testing::HasSubstr("Too hot, 1 < 2"), testing::HasSubstr("a failure"),
                               testing::Not(testing::HasSubstr("a report"))));
}

TEST_F(DebugConsole, TemplatesFillTheCommandLineWhichGoesToTheGameServer)
{
    const HeadlessGui gui;
    StartInLobby();
    // The stub decodes each packet and notes its command. For a message without one it inserts
    // nil, which leaves the list as it was.
    app->Lua(R"(sent = {}
        function local_network_receive(_, packet)
            local body = require("pb").decode("ProtoPkg.Msg", packet).cs_body
            table.insert(sent, body.gm_cmd_req and body.gm_cmd_req.gm_cmd)
        end)");
    LocalNetwork::InitLua(*LuaManager::Instance()->luaEnv());
    LocalNetwork::Enable = true;

    Open("Skarnel/GM命令");
    // The command is what follows the two spaces, up to and including the first "#":
    // "currency#currency_type#value" becomes "currency#". The third row has nothing there and
    // sends nothing. The fourth has three spaces, so a single space is left over and is sent,
    // which is the last entry expected below.
    for (const char* row : {"设置货币  currency#currency_type#value", "增加所有英雄  allhero", "增减玩家菜系熟练度  ",
                            "好友列表随意添加recent人员数量   "})
        Activate({row, "GM命令"});
    EXPECT_EQ(app->Lua("return table.concat(sent, '|')"), "currency#|allhero| ");

    EXPECT_THROW(SkarnelWindowGM().Initialize({}), std::invalid_argument);
}

TEST_F(DebugConsole, TheBattleWindowCheatsAndSets)
{
    const HeadlessGui gui;
    StartInLobby();
    app->ExpectError("Frame Evolution To Log");
    auto& window = Open<SkarnelWindowBattle>("Skarnel/Battle GM");
    // The fraction is cut off: the button reads 37%, and the speed is later multiplied by 1.37.
    window.SpeedUpPercent = 37.9f;
    window.LocalStageIdTxt = "1003";
    window.AudioDeviceName = "phones";
    // Still in the lobby, so the buttons for speed and time have no battle to act on and must do
    // no harm; the others set values that need none.
    Activate({"提升自己速度37%", "延长2v2时间24H", "修改本地地图id", "修改AudioDevice", "Prediction Enable",
              "开启全日志记录"});
    EXPECT_EQ(room.LocalStageId, 1003);
    EXPECT_EQ(PlayerprefsManager::GetString("AudioDeviceName", ""), "phones");
    EXPECT_FALSE(engine.PredictionEnable());
    EXPECT_TRUE(EvolutionManager::GetAllEvolutionStatus());

    const LogicStageManager& stage = *LogicStageManager::Instance();
    app->EnterBattle(1002);
    Activate({"延长2v2时间24H"});
    // A day would be 24 * 60 * 60 * 1000 = 86'400'000, so staying below a million shows that the
    // button left this race alone.
    EXPECT_LT(stage.RaceMode()->Seconds(), 1'000'000) << "a customer race";

    app->EnterBattle(1001);
    // A reference to the player's live data, so reading the property again after the click gives
    // the raised speed.
    const PropertyData& own = *MoveableManager::Instance()->GetSelfPlayer()->Data();
    const double speed = own.GetPropertyValue(CPropType::PlayerMoveSpeed).AsDouble();
    Activate({"提升自己速度37%", "延长2v2时间24H"});
    EXPECT_NEAR(own.GetPropertyValue(CPropType::PlayerMoveSpeed).AsDouble(), speed * 1.37, 1e-6);
    EXPECT_EQ(stage.GetOverObservers().front()->Limit(), 86'400'000);
}

TEST_F(DebugConsole, TheRecordersToolLogsTheModeAndRefusesWhatIsNoNumber)
{
    const HeadlessGui gui;
    StartInLobby();
    // The tool reports the mode and the time of the battle, so one has to be running.
    EnterRunningBattle(1001);
    for (const char* line : {"-: ScoreRace", "数据格式不对！"})
        app->ExpectError(line);
    const int second = LogicStageManager::Instance()->ElapsedTime() / 1000;
    for (const int shown : {second, second + 1}) // it may end while the key is pressed
        app->ExpectError("-: " + std::to_string(shown));
    auto& tool = SceneObject::Create("Tool").AddComponent<GameInfoRecorderDebugTool>();
    app->Press(Key::W);
    // The number is accepted silently and the word is refused, hence a single complaint in the log
    // for two clicks.
    for (const char* text : {"12", "twelve"})
    {
        tool.paText = text;
        Activate({"设置"});
    }
    EXPECT_EQ(app->CountInLog("-: ScoreRace"), 1);
    EXPECT_EQ(app->CountInLog("数据格式不对！"), 1);
}

TEST_F(DebugConsole, EveryWindowShowsOnTheScreen)
{
    StartInLobby();
    const TemporaryFolder pictures;
    TestPipeline pipeline = TestPipelineAsset().CreatePipeline();
    // Declared after the pipeline, so it is unplugged before the pipeline is destroyed.
    const ScopedPlug<RenderPipeline> plug(pipeline);

    std::set<std::string> seen;
    const auto draw = [&]
    {
        app->Draw(pictures / "screen.png");
        // True only if the picture differs from every earlier one, byte for byte.
        return seen.insert(Files::Read(pictures / "screen.png").value()).second;
    };
    // The screen before a window is opened. A window that drew nothing would repeat this picture
    // and fail.
    draw();
    for (const char* path : {"Console", "Information", "Skarnel/GM命令", "Skarnel/开关", "Skarnel/Battle GM"})
    {
        Open(path);
        EXPECT_TRUE(draw()) << path;
    }
}

} // namespace
} // namespace brigade
