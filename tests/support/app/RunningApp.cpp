/*
 * Runs the whole game within this process, one frame at a time, as the caller asks for them. A
 * Session first prepares folders, device, configuration and log sink, and then the Game starts on
 * top of it. Actions such as Click and Press post input and run it through Frame, and waits such
 * as WaitForState repeat Frame by way of RunUntil. Frame also reports the errors that the log has
 * gathered, through onError or, without one, as an exception. Much of what the game keeps is
 * global, so it is reset before and after each session.
 */
#include "support/app/RunningApp.h"

#include "app/Game.h"
#include "battle/engine/room/GameRoom.h"
#include "client/config/ChannelManager.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/states/GameStateManager.h"
#include "client/states/LoadingScene.h"
#include "config/ConfigSource.h"
#include "config/DataManager.h"
#include "core/DebugModel.h"
#include "framework/resources/ResManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/FrameLoop.h"
#include "platform/assets/AssetSource.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Input.h"
#include "platform/input/Lifecycle.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Gestures.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/ScrollRect.h"
#include "screen/Screen.h"
#include "support/GraphicsDriver.h"
#include "support/TemporaryFolder.h"
#include "support/battle/LocalBattle.h"

#include "text.pb.h"

#include <fmt/ranges.h>

#include <mutex>
#include <optional>
#include <thread>

namespace brigade
{

namespace
{

using Kind = InputEvent::Kind;

/// Whether the object has the path's last name, and ancestors of the names before it.
bool HasPath(const Transform& node, std::string_view path)
{
    // Without a slash this is npos, and npos + 1 wraps to 0, so the whole path is compared as the
    // name.
    const std::size_t slash = path.rfind('/');
    if (node.Object().Name() != path.substr(slash + 1))
        return false;
    if (slash == std::string_view::npos)
        return true;
    // Ancestors between the names may be left out: "A/C" fits a C in a B in an A. Each ancestor is
    // tried with the rest of the path, so one that has the right name but the wrong ancestors does
    // not end the search.
    for (const Transform* above = node.Parent(); above; above = above->Parent())
        if (HasPath(*above, path.substr(0, slash)))
            return true;
    return false;
}

void ForEachActiveTransform(const std::function<void(const Transform&)>& visit)
{
    SceneManager::FindComponent<Transform>(
        [&](const Transform& node)
        {
            if (node.Object().ActiveInHierarchy())
                visit(node);
            // No node is ever accepted, which makes the search go on through all of them.
            return false;
        });
}

SceneObject& Require(const std::string& name)
{
    SceneObject* const object = RunningApp::Find(name);
    if (!object)
        throw std::runtime_error("nothing is named " + name);
    return *object;
}

void Describe(const Transform& node, int depth, std::string& text)
{
    // Its own flag is enough: the walk starts at a canvas active in the hierarchy and leaves out
    // what lies below a hidden node.
    if (!node.Object().IsAlive() || !node.Object().ActiveSelf())
        return;
    const Label* const label = node.GetComponent<Label>();
    text += std::string(depth * 2, ' ') + node.Object().Name() + (label ? " \"" + label->text + "\"" : "") + "\n";
    for (int i = 0; i < node.ChildCount(); ++i)
        Describe(*node.GetChild(i), depth + 1, text);
}

void OfferEveryStage()
{
    // Stages that the lobby already lists keep their entries, so running this again adds nothing.
    // Doubled braces are those of Lua, as fmt takes single ones for itself.
    RunningApp::Lua(fmt::format(R"(
        local Stages = require "@Lua.lobby.stages"
        for _, id in ipairs {{ {} }} do
            if not Stages.Find(id) then
                local mission = DataManager.Instance:Has("BM_School", id) and 1 or nil
                table.insert(Stages.All, {{ id = id, color = "FFFFFF", mission = mission }})
            end
        end)",
                                fmt::join(Stages::All, ", ")));
}

/// What a process forgets by ending, so that the next application in this one starts as the first did.
class FreshProcess
{
public:
    // The members below are initialised before this runs, so the sources of tables and assets are
    // already unplugged when the forgetting starts.
    FreshProcess() { Forget(); }

    ~FreshProcess()
    {
        // Forgets while the sources of this application may still be plugged in, and only then
        // puts back those from before.
        Forget();
        ConfigSource::Plug(mTables);
        AssetSource::Plug(mAssets);
        GFDebug::SetDebug(false);
    }

private:
    static void Forget()
    {
        Config::overrides.clear();
        Config::Unload();
        ChannelManager::Instance()->IsInit = false;
        GameRoom::Instance()->ClearRoom();
        DataManager::Instance()->Clear();
        ResManager::Instance()->IsInit = false;
        LocalizationManager& texts = *LocalizationManager::Instance();
        texts.CurLanguageType = {};
        texts.CurFont = texts.CurFontAsset = nullptr;
        Lifecycle::IsPaused = Lifecycle::IsQuitting = false;
        Lifecycle::HasFocus = true;
        Input::Reset();
        Gestures::Reset();
        EventSystem::Reset();
        EventSystem::Enabled = true;
        Clock::DriveByHand();
    }

    // Plug returns the source that it replaces, which is kept here for the destructor.
    ConfigSource* const mTables = ConfigSource::Plug(nullptr);
    AssetSource* const mAssets = AssetSource::Plug(nullptr);
    const SavedValue<Device> mDevice{Device::Current()};
    const SavedValue<int> mFrameRate{Application::targetFrameRate};
};

} // namespace

// All that one application needs around its Game. The order of the members matters, as they end in
// reverse: game and screen go before the process forgets, and the scratch folder outlasts them all
// but the options.
struct RunningApp::Session
{
    AppOptions options;
    TemporaryFolder scratch;
    FreshProcess process;
    std::unique_ptr<Screen> screen;
    std::optional<Game> game;
    std::chrono::steady_clock::time_point nextFrame = std::chrono::steady_clock::now();

    Console::Sink sinkBefore;
    const bool wasDebugLog = Debugger::isDebugLog;
    // Guards log and errors, which the sink fills from whichever thread writes a line.
    std::mutex logMutex;
    std::vector<std::string> log;
    std::vector<std::string> errors; ///< not yet reported
    // Parts of lines: an error that contains one of them is not reported.
    std::vector<std::string> expected;

    explicit Session(AppOptions given) : options(std::move(given))
    {
        if (options.dataFolder.empty())
            options.dataFolder = scratch / "data";
        if (options.packageFolder.empty())
            options.packageFolder = BRIGADE_PACKAGE;
        // The last argument keeps a value that the environment already has.
        setenv("SDL_AUDIODRIVER", "dummy", false);
        setenv("SDL_NO_SIGNAL_HANDLERS", "1", false); // nobody polls the event that Ctrl+C would become
        std::filesystem::create_directories(options.dataFolder);
        Files::SetFolders(options.dataFolder, options.packageFolder);
        Preferences::OfDevice() = Preferences(options.dataFolder + "/preferences.json");
        Device::Current().screenWidth = options.width;
        Device::Current().screenHeight = options.height;
        // Its servers are on this machine.
        Device::Current().assumedReachability = NetworkReachability::LocalArea;
        // FreshProcess, a member, has cleared the overrides before this body began, so those set
        // here last. They must be in place before the Game starts.
        WriteConfigurations();
        // The sink refers to this session, so the destructor has to take it out again.
        sinkBefore = Console::SetSink([this](LogLevel level, std::string_view line) { Keep(level, line); });
    }

    ~Session()
    {
        // The body runs before the members end. Lines logged while they are torn down thus go to
        // the earlier sink and not into lists that are gone.
        Console::SetSink(sinkBefore);
        Debugger::isDebugLog = wasDebugLog;
    }

    void WriteConfigurations()
    {
        const std::string content = scratch / "content";
        // Keeps a value that the caller has given. Unless the tutorial is offered, this leaves at
        // least one server key, so a server file is written even for default options.
        if (!options.offersTutorial)
            options.serverConfig.try_emplace("guide_skip", "true");
        // A caller who names a cdn_path has a server of his own, and nothing is written for him.
        const bool serves = !options.serverConfig.empty() && !options.localConfig.contains("cdn_path");
        if (serves)
            options.localConfig["cdn_path"] = "file://" + content;
        Config::overrides = options.localConfig;
        // The path is formed by the client's own function, from the plain folder, while the
        // override above names the same folder as a file URL.
        if (serves)
            Files::Write(ConfigServer::GetConfigUrl(content) + "/" + ConfigServer::CONFIG_SERVER,
                         ServerConfigText(options.serverConfig));
    }

    // Receives each line of the log. Lines stay in log for CountInLog, whereas errors are also
    // listed until they are reported. Printing under the lock keeps lines of several threads
    // apart.
    void Keep(LogLevel level, std::string_view line)
    {
        const std::lock_guard lock(logMutex);
        log.emplace_back(line);
        if (level == LogLevel::Error)
            errors.emplace_back(line);
        if (options.printsLog)
            fmt::print("{}\n", line);
    }

    std::vector<std::string> TakeUnexpectedErrors()
    {
        const std::lock_guard lock(logMutex);
        // An expectation is not used up: it drops every line that contains it, now and at later
        // calls.
        for (const std::string& text : expected)
            std::erase_if(errors, [&](const std::string& line) { return line.find(text) != std::string::npos; });
        // Leaves the list empty, so that no error is reported twice.
        return std::exchange(errors, {});
    }
};

RunningApp::RunningApp(AppOptions options) : mSession(std::make_unique<Session>(std::move(options)))
{
    // Starts when mSession is complete, with folders, configuration and sink in place, so that
    // errors of the start are gathered as well.
    mSession->game.emplace();
}

RunningApp::~RunningApp()
{
    // Ends while the sink is still in place, so that errors of the shutdown are gathered and
    // reported below.
    mSession->game.reset();
    // Unlike ReportErrors, this prints when there is no handler, as an exception that leaves a
    // destructor would end the process.
    for (const std::string& error : mSession->TakeUnexpectedErrors())
        if (mSession->options.onError)
            mSession->options.onError(error);
        else
            fmt::print(stderr, "{}\n", error);
}

void RunningApp::Frame(double seconds)
{
    if (mSession->options.isRealTime)
    {
        // After a long frame, such as a loading, the game is late: hurrying would carry it past its server.
        const auto now = std::chrono::steady_clock::now();
        // With a step of 0.02 s, a frame due at 10.00 is followed by one at 10.02. If it is 10.50
        // by then, the count goes on from 10.50, and the missed frames are not made up for.
        mSession->nextFrame =
            std::max(now, mSession->nextFrame + std::chrono::microseconds(static_cast<int64_t>(seconds * 1e6)));
        std::this_thread::sleep_until(mSession->nextFrame);
    }
    FrameLoop::Run(seconds);
    ReportErrors();
}

void RunningApp::ReportErrors()
{
    // Taken off the list before anything is thrown, so a caller who catches the exception does not
    // meet the same errors in the next frame.
    const std::vector<std::string> errors = mSession->TakeUnexpectedErrors();
    if (!errors.empty() && !mSession->options.onError)
        throw std::runtime_error(fmt::format("{}", fmt::join(errors, "\n")));
    for (const std::string& error : errors)
        mSession->options.onError(error);
}

void RunningApp::Run(double seconds)
{
    // Rounds, because a quotient may fall just short: 0.3 / 0.1 is slightly below 3 and would lose
    // a frame if cut off. Less than half a frame runs none.
    for (long frames = std::lround(seconds / FrameSeconds); frames > 0; --frames)
        Frame();
}

bool RunningApp::RunUntil(const std::function<bool()>& isDone, double seconds)
{
    constexpr std::chrono::duration<double> StartupFrame = std::chrono::milliseconds(1);
    // The condition is asked before the time, so one that holds at once costs no frame, and one
    // met in the last frame still counts.
    for (const double end = Clock::RealTime() + seconds; !isDone();)
    {
        if (Clock::RealTime() >= end)
            return false;
        // Until there is a first state, each frame sleeps a millisecond and advances the game by
        // the same. Otherwise the limit, which is in game time, could run out in a moment while
        // the start still needs real time.
        const bool isStarting = State().empty();
        if (isStarting)
            std::this_thread::sleep_for(StartupFrame);
        Frame(isStarting ? StartupFrame.count() : FrameSeconds);
    }
    return true;
}

void RunningApp::WaitForState(const std::string& name, double seconds)
{
    const auto isThere = [&]
    {
        const LoadingScene* const loading = SceneManager::FindComponent<LoadingScene>();
        // The name alone is not enough, as the loading scene may still be at work in the new
        // state. Where there is no such scene, nothing is left to wait for.
        return State() == name && !(loading && loading->IsLoading());
    };
    if (!RunUntil(isThere, seconds))
        throw std::runtime_error(fmt::format("the state is \"{}\" and not {}", State(), name));
    // The list of stages belongs to the scripts, which are there once the login has loaded.
    if (name == "GameLogin" && mSession->options.offersEveryStage)
        OfferEveryStage();
}

std::string RunningApp::State()
{
    // Empty before the first state, which RunUntil and EnterLobby take as the sign that the game
    // is still starting.
    const auto state = GameStateManager::Instance()->GetCurState();
    return std::string(state ? state->Name() : "");
}

void RunningApp::EnterLobby()
{
    // Leaves the state at GameLogin, so the next branch then logs in. From the lobby itself,
    // neither branch acts; from any other state, such as a battle, the change is direct.
    if (State().empty())
        WaitForState("GameLogin");
    if (State() == "GameLogin")
        Click("Guest");
    else if (State() != "GameMain")
        GameStateManager::Instance()->ChangeState2GameMain();
    WaitForState("GameMain");
}

void RunningApp::EnterBattle(int stage)
{
    EnterLobby();
    GameRoom& room = *GameRoom::Instance();
    room.InitStandAloneRoom(stage, false);

    // The room draws its robots, and takes its seed from the clock.
    room.Seed = 1;
    // Seat 0 keeps its member. The others are replaced by plain ones of the same team, so that
    // every run has the same chefs.
    for (int seat = 1; seat < std::ssize(room.GetPlayer()); ++seat)
    {
        auto& member = room.GetPlayer()[seat];
        member = std::make_shared<RoomPlayer>(seat, seat, member->teamId);
    }
    // The rules go into the finished room, before the change of state starts the battle with it.
    Lua("require('@Lua.lobby.stages').SetRules(GameRoom.Instance)");
    GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Local);
    WaitForState("GamePlay");
}

SceneObject* RunningApp::Find(const std::string& name)
{
    SceneObject* newest = nullptr;
    ForEachActiveTransform(
        [&](const Transform& node)
        {
            // Goes on after a match, so of several objects with this path the last one visited is
            // returned.
            if (HasPath(node, name))
                newest = &node.Object();
        });
    return newest;
}

UiRect RunningApp::AreaOf(const RectTransform& rect)
{
    return Canvas::FrameOf(rect).Bounds(UiRect::Around(rect.pivot, rect.Size()));
}

Vector2 RunningApp::MiddleOf(const std::string& name)
{
    const RectTransform* const rect = Require(name).GetComponent<RectTransform>();
    if (!rect)
        throw std::runtime_error(name + " is no UI element");
    return AreaOf(*rect).Center();
}

bool RunningApp::CanClick(const std::string& name)
{
    const SceneObject* const control = Find(name);
    // Asked for only when the control exists, as MiddleOf throws otherwise.
    const Vector2 middle = control ? MiddleOf(name) : Vector2();
    const Device& device = Device::Current();
    const UiRect screen{{}, {float(device.screenWidth), float(device.screenHeight)}};
    const SceneObject* const hit = control && screen.Contains(middle) ? EventSystem::ElementAt(middle) : nullptr;
    // A press may hit a child, such as the label on a button, so the way up from there must meet
    // the control. If something else covers it, that way misses it and the answer is false.
    for (const Transform* node = hit ? &hit->GetTransform() : nullptr; node; node = node->Parent())
        if (&node->Object() == control)
            return EventSystem::Enabled;
    return false;
}

void RunningApp::ScrollTo(const std::string& name)
{
    const SceneObject* const control = Find(name);
    const Transform* list = control ? &control->GetTransform() : nullptr;
    // Stops at the nearest ScrollRect, the control itself included.
    while (list && !list->GetComponent<ScrollRect>())
        list = list->Parent();
    if (!list)
        return;
    const UiRect view = AreaOf(*list->GetComponent<RectTransform>());
    const float y = MiddleOf(name).y;
    if (y >= view.min.y && y <= view.max.y)
        return;
    // The wheel event carries no position, so the pointer is first put over the list.
    Input::Post({.kind = Kind::PointerMove, .position = view.Center()});
    // One notch a call; Click calls again in each frame until the control can be pressed. With a
    // view from 100 to 500, a middle at 700 gives 1 and one at 40 gives -1.
    Input::Post({.kind = Kind::Wheel, .wheel = y > view.max.y ? 1.0F : -1.0F});
}

void RunningApp::Click(const std::string& name)
{
    // It must also have come to rest, or the release would miss it.
    std::optional<Vector2> before;
    const auto isReady = [&]
    {
        if (!CanClick(name))
        {
            ScrollTo(name);
            return false;
        }
        const Vector2 now = MiddleOf(name);
        const auto last = std::exchange(before, now);
        // Needs two looks at which it could be clicked, less than 2 pixels apart; the first has
        // nothing to compare with and so fails.
        return last && std::hypot(now.x - last->x, now.y - last->y) < 2;
    };
    if (RunUntil(isReady, 5))
        return Click(*before);
    // Throws its own message when nothing has the name, so the one below is about a control that
    // is there but out of reach.
    const Vector2 middle = MiddleOf(name);
    const SceneObject* const cover = EventSystem::ElementAt(middle);
    throw std::runtime_error(fmt::format("{} cannot be clicked at {:.0f}, {:.0f}: a press goes to {}", name, middle.x,
                                         middle.y, cover ? cover->Name() : "nothing"));
}

void RunningApp::Click(Vector2 position)
{
    for (const Kind kind : {Kind::PointerDown, Kind::PointerUp})
    {
        Input::Post({.kind = kind, .position = position});
        // Press and release get a frame each, so that the game sees the pointer down before it
        // goes up.
        Frame();
    }
}

void RunningApp::Drag(Vector2 from, Vector2 to)
{
    // Four frames: a drag from (0, 0) to (100, 0) passes (50, 0), so the pointer moves in steps
    // and does not jump.
    for (const auto& [kind, position] : {std::pair{Kind::PointerDown, from},
                                         {Kind::PointerMove, (from + to) * 0.5f},
                                         {Kind::PointerMove, to},
                                         {Kind::PointerUp, to}})
    {
        Input::Post({.kind = kind, .position = position});
        Frame();
    }
}

void RunningApp::Press(Key key)
{
    Hold(key);
    Release(key);
}

void RunningApp::Hold(Key key)
{
    Input::Post({.kind = Kind::KeyDown, .key = key});
    Frame();
}

void RunningApp::Release(Key key)
{
    Input::Post({.kind = Kind::KeyUp, .key = key});
    Frame();
}

std::string RunningApp::Lua(const std::string& chunk)
{
    ScriptMachine* const scripts = LuaManager::Instance()->luaEnv();
    if (!scripts)
        throw std::runtime_error("the scripts have not started");
    // The chunk becomes the body of a function, so its return works, and the line break after it
    // lets it end in a comment. Packing keeps the count, so nil survives: "return 1, nil, true"
    // gives the three words 1, nil and true with tabs between. A chunk that returns nothing gives
    // an empty string.
    return scripts->Run<std::string>("local results = table.pack((function() " + chunk + R"(
        end)())
        for i = 1, results.n do results[i] = tostring(results[i]) end
        return table.concat(results, "\t"))",
                                     "driver");
}

std::string RunningApp::TextOf(const std::string& name)
{
    // The label may be on the element itself or below it; the first one found counts.
    const std::vector<Label*> labels = Require(name).GetComponentsInChildren<Label>();
    return labels.empty() ? "" : labels.front()->text;
}

std::string RunningApp::Text(const std::string& key, const std::vector<std::string>& values)
{
    // Asks with a mere warning, so that an unknown key ends in this exception and not in an error
    // line as well.
    if (!DataManager::Instance()->Get<RES::PB_KeyWord>(key, Missing::IsWarning))
        throw std::runtime_error("no text " + key);
    return *LuaUtils::GetStringFormatByTable(LocalizationManager::GetString(key), values);
}

std::string RunningApp::DescribeUi()
{
    std::string text;
    ForEachActiveTransform(
        [&](const Transform& node)
        {
            const Transform* const parent = node.Parent();
            // A canvas inside another UI element is left out here, since Describe reaches it
            // through its parent and it would show twice.
            if (node.GetComponent<Canvas>() && !(parent && parent->GetComponent<RectTransform>()))
                Describe(node, 0, text);
        });
    return text;
}

void RunningApp::Draw(const std::string& pngFile)
{
    // Opened for the first picture and kept for the next, so runs that draw nothing need no
    // OpenGL.
    if (!mSession->screen)
    {
        KeepGraphicsDriverLoaded();
        mSession->screen = Screen::Open({"Brigade", mSession->options.width, mSession->options.height, true});
        if (!mSession->screen)
            throw std::runtime_error("there is no OpenGL");
        mSession->screen->FixQualityLevel(0);
    }
    // What is drawn into textures is drawn in a frame, or with the picture before.
    Frame(0);
    // This result is dropped: drawing it fills the textures that the second capture then shows.
    mSession->screen->Capture();
    Files::Write(std::filesystem::absolute(pngFile), mSession->screen->Capture().EncodeToPng());
    // Frame has reported before the drawing, so errors of the captures are still waiting.
    ReportErrors();
}

void RunningApp::ExpectError(std::string text)
{
    // Applies when errors are next taken, so this must come before the frame that logs the line.
    mSession->expected.push_back(std::move(text));
}

int RunningApp::CountInLog(const std::string& text) const
{
    const std::lock_guard lock(mSession->logMutex);
    // Counts lines and not occurrences, including errors that were expected or already reported.
    return std::ranges::count_if(mSession->log,
                                 [&](const std::string& line) { return line.find(text) != std::string::npos; });
}

const std::string& RunningApp::DataFolder() const
{
    return mSession->options.dataFolder;
}

std::string RunningApp::ServerConfigText(const AppOptions::Keys& keys)
{
    AppOptions::Keys all = keys;
    all.try_emplace("guide_skip", "true");

    // The first line of a key counts, and the first section of a name.
    const std::string header = "[CONFIG]\n";
    std::string text = Files::Read(BRIGADE_SERVER_CONFIG).value_or(header);
    // Goes in right below the header and so ahead of the file's own lines: with a=1 in the file
    // and a=2 given, a=2 comes first and wins.
    for (const auto& [key, value] : all)
        text.insert(text.find(header) + header.size(), key + "=" + value + "\n");
    return text;
}

} // namespace brigade
