/*
 * Puts the client together, starts it and takes it down. The constructor first builds the
 * services, which plug the ports, then registers the component classes, adds the packaged scenes
 * and loads the first of them. The destructor leaves the current state, shuts down what holds
 * script functions, clears the scenes and saves; the services themselves end only after that, with
 * mServices. The two static queries ask the singletons whether a loading runs and whether further
 * frames would be of use.
 */
#include "app/Game.h"

#include "authoring/AuthoringComponent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "bindings/Bindings.h"
#include "bindings/battle/ScriptedBattle.h"
#include "client/ClientServices.h"
#include "client/ShellPorts.h"
#include "client/boot/Main.h"
#include "client/boot/OBBMono.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/net/LocalNetwork.h"
#include "client/net/NetManager.h"
#include "client/states/GameLoading.h"
#include "client/states/GameStateManager.h"
#include "client/states/LoadingScene.h"
#include "devtools/DeveloperPorts.h"
#include "framework/ComponentClasses.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "framework/ui/TweenUtil.h"
#include "frontend/ComponentClasses.h"
#include "frontend/FrontendPorts.h"
#include "frontend/ports/ScriptBindings.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/io/Files.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/MainThread.h"
#include "sdk/XQManager.h"
#include "telemetry/Telemetry.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialPorts.h"
#include "view/BattleViewBridge.h"
#include "view/ViewComponents.h"

namespace brigade
{

namespace
{

class AllBindings : public ScriptBindings
{
    void BindTypes(ScriptMachine& scripts) override { BindAll(scripts); }
    void DropGlobals() override { LocalNetwork::DropLua(); }

    void FetchGlobals(ScriptMachine& scripts) override
    {
        TutorialCallLua::Init(scripts);
        LocalNetwork::InitLua(scripts);
    }
};

/// Makes a scene of the package loadable by its name, for as long as the result is held.
std::shared_ptr<Blueprint> AddPackagedScene(const std::string& name)
{
    auto scene = PackagedResources::Load<Blueprint>("Scenes/" + name + ".scene");
    if (!scene)
        throw std::runtime_error("The package " + Files::PackagedFolder() + " lacks the scene " + name);
    SceneManager::AddScene(name, scene);
    return scene;
}

/// Whether the battle has steps to run that have already happened elsewhere.
bool IsCatchingUp()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    // The server's count has to have reached the client's: with 120 against 100 there is something
    // to catch up, with 99 against 100 there isn't.
    return engine.CheckNeedServer() && !engine.EngineLoadingReady() && engine.CheckLoadingReady() >= 0 &&
           LockStepActionManager::Instance()->StepCountServer() >= engine.StepCountClient();
}

} // namespace

// The members are built from top to bottom and end in reverse. Each plug follows the object it
// refers to, so it ends first.
struct Game::Services
{
    Telemetry telemetry;
    FrontendPorts frontend;
    TutorialPorts tutorial;
    ClientServices client;
    ShellPorts shell;
    DeveloperPorts developerTools;
    BattleViewBridge view;
    ScopedPlug<BattleView> viewPlug{view};
    ScriptedBattle skills;
    AllBindings bindings;
    ScopedPlug<ScriptBindings> bindingsPlug{bindings};

    // Held here so that the scenes stay loadable by name until the game ends.
    std::vector<std::shared_ptr<Blueprint>> scenes;
    int pauseListener = 0;
};

Game::Game() : mServices(std::make_unique<Services>())
{
    // The classes have to be known before a scene made of them loads.
    RegisterFrameworkComponents();
    RegisterAuthoringComponents();
    RegisterFrontendComponents();
    RegisterViewComponents();
    for (const char* const scene : {OBBMono::Scene, Main::Scene, GameLoading::Scene})
        mServices->scenes.push_back(AddPackagedScene(scene));

    // A content server that is a folder of this machine needs no network.
    if (Config::Get("cdn_path").starts_with("file://") && Device::Reachability() == NetworkReachability::None)
        Device::Current().assumedReachability = NetworkReachability::LocalArea;

    // A phone may end a paused application without another word.
    mServices->pauseListener = Lifecycle::OnPause.AddListener(
        [](bool isPaused)
        {
            if (isPaused)
                PlayerprefsManager::Save();
        });
    SceneManager::LoadScene(OBBMono::Scene);
}

Game::~Game()
{
    // From here on a pause no longer saves; the last line of this destructor does.
    Lifecycle::OnPause.RemoveListener(mServices->pauseListener);
    GameStateManager::Instance()->Shutdown();

    // These hold script functions; the scripts end with the scene.
    NetManager::Instance()->Shutdown();
    ConfigServer::Shutdown();
    XQManager::Shutdown();
    TweenUtil::Clear();
    // Only now may the scripts end: the calls above have let go of their functions.
    SceneManager::Clear();

    ResManager::Instance()->Clear();
    // Work posted during the shutdown gets its turn here, as no frame follows, and before the
    // preferences are saved.
    MainThread::RunPosted();
    PlayerprefsManager::Save();
}

bool Game::IsLoading()
{
    // Having no state yet counts as loading, and then the loading scene isn't asked.
    return !GameStateManager::Instance()->GetCurState() || LoadingScene::Instance()->IsLoading();
}

bool Game::HasPendingWork()
{
    // Waiting for players rules out only the loading; a battle that catches up still counts.
    return (IsLoading() && !LoadingScene::Instance()->IsWaitingForPlayers()) || IsCatchingUp();
}

} // namespace brigade
