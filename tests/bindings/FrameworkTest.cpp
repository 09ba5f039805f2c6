/*
 * Drives the framework's components and managers from Lua, as the game's scripts would, and checks
 * what reaches the scripts and what changes in the scene. The fixture binds everything to one
 * ScriptMachine and shares the object "Screen" with it as a global. Scripts attach callbacks with
 * listen, the C++ side sends events or moves the scene on, and Heard returns the names of the
 * callbacks that ran. Globals carry state from one piece of Lua text to the next, since locals end
 * with their piece.
 */
#include "bindings/Bindings.h"
#include "events/EventBus.h"
#include "framework/ComponentClasses.h"
#include "framework/ports/SceneScreens.h"
#include "framework/ports/UiPicking.h"
#include "framework/script/LuaBindingComponent.h"
#include "framework/script/LuaComponent.h"
#include "framework/script/LuaEventHandler.h"
#include "framework/script/LuaPointerEventHandler.h"
#include "framework/script/LuaRaycast.h"
#include "framework/script/LuaSceneComponent.h"
#include "framework/sound/AudioManager.h"
#include "framework/ui/EventSystemManager.h"
#include "platform/render/Camera.h"
#include "platform/scene/Blueprint.h"
#include "platform/script/ScriptMachine.h"
#include "platform/ui/Image.h"
#include "support/CapturedLog.h"
#include "support/HttpServer.h"
#include "support/PackedAssets.h"
#include "support/Plugged.h"
#include "support/RunFrames.h"
#include "support/Scene.h"
#include "support/Tone.h"

#include <algorithm>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

PointerEvent At(float x, float y)
{
    PointerEvent event;
    event.position = {x, y};
    return event;
}

/// A scene object "Screen" whose script writes down what it hears.
class FrameworkBindings : public SceneTest
{
protected:
    FrameworkBindings()
    {
        RegisterFrameworkComponents();
        BindAll(scripts);
        scripts.SetGlobal("screen", &screen);
        // The callbacks look up the global heard when they run, so they go on working after Heard
        // has put a new table there. The inner ... holds the arguments of the callback, not the
        // names given to listen. Each call overwrites last, so it describes the latest callback
        // only.
        Run(R"(
            heard = {}
            function listen(component, ...)
                for _, name in ipairs({...}) do
                    component[name] = function(...)
                        table.insert(heard, name)
                        last = {...}
                    end
                end
            end
        )");
    }

    // Hides SceneTest::Run, which is why the tests write the base class out when they want the
    // scene to move on.
    void Run(const std::string& text) { scripts.Run(text, "test"); }

    // Takes the names and empties the list, so each expectation covers only what happened since
    // the one before.
    std::vector<std::string> Heard()
    {
        auto heard = scripts.Global<std::vector<std::string>>("heard");
        Run("heard = {}");
        return heard;
    }

    // Declared before the machine, so it is destroyed after it and is there for the machine's
    // whole life.
    CapturedLog log;
    ScriptMachine scripts;
    SceneObject& screen = SceneObject::Create("Screen");
};

TEST_F(FrameworkBindings, AScriptFollowsTheLifeOfAnObject)
{
    Run("life = screen:AddComponent('LuaLifecycleHandler')");
    Run("listen(life, 'onStart', 'onFrame', 'lateUpdate', 'onDisable', 'onRelease')");
    SceneTest::Run();
    EXPECT_THAT(Heard(), ElementsAre("onStart", "onFrame", "lateUpdate"));

    // Its last callbacks still reach what they clean up.
    Run(R"(
        life.onRelease = function() table.insert(heard, screen.name .. screen:GetComponent('LuaComponent'):InstanceId()) end
        id = life:InstanceId()
        screen:Destroy()
        assert(screen:IsNull() and life:IsNull())
    )");
    // The script already saw both objects as null right after Destroy. Even so, onRelease can
    // still read the object's name and find the component, whose id must be the one noted before.
    SceneTest::Run();
    EXPECT_THAT(Heard(), ElementsAre("onDisable", "Screen" + std::to_string(scripts.Global<int>("id"))));
    // The method is looked up outside pcall and called inside it, so finding it on a destroyed
    // component must work and only the call may fail.
    Run("assert(screen:IsNull() and life:IsNull() and not pcall(life.InstanceId, life))");
}

TEST_F(FrameworkBindings, AScriptHearsThePointersOnItsElement)
{
    Run("drag = screen:AddComponent('LuaEventHandler'); listen(drag, 'onDrag', 'onPressDown', 'onPointerDown')");
    EventSystem::Send(screen, &PointerHandler::OnPointerDown, At(3, 4));
    // One pointer event sets off both callbacks, in this order, so last holds the arguments of
    // onPressDown: the event and then the element.
    EXPECT_THAT(Heard(), ElementsAre("onPointerDown", "onPressDown"));
    Run("assert(last[1].position.y == 4 and last[2] == screen)");

    // A drag sent while the event system is off is dropped, not kept for later: after switching it
    // on again, one onDrag is heard, not two.
    EventSystemManager::Instance()->SetEventSystemEnable(false);
    EventSystem::Send(screen, &DragHandler::OnDrag, {});
    EXPECT_THAT(Heard(), ElementsAre());
    EventSystemManager::Instance()->SetEventSystemEnable(true);
    EventSystem::Send(screen, &DragHandler::OnDrag, {});
    EXPECT_THAT(Heard(), ElementsAre("onDrag"));
}

TEST_F(FrameworkBindings, AnElementThatDisappearsUnderAFingerIsReleased)
{
    Run("listen(screen:AddComponent('LuaEventHandler'), 'onPointerUp')");
    Run("listen(screen:AddComponent('LuaPointerEventHandler'), 'onPointerUp', 'onPressUp')");
    // No press was sent before. Three callbacks are listening, yet just two may be heard, and they
    // get nil in place of an event, with the element still second.
    Run("screen:SetActive(false)");
    EXPECT_THAT(Heard(), ElementsAre("onPointerUp", "onPressUp"));
    Run("assert(last[1] == nil and last[2] == screen)");
}

TEST_F(FrameworkBindings, AKeptListOfBindingsGrows)
{
    auto& component = screen.AddComponent<LuaBindingComponent>();
    scripts.SetGlobal("holder", &component);
    // The list is fetched once, while empty, and must follow the component: one entry after
    // AddComponet, none after Init. It counts from 1 and gives nil past its end, and both ipairs
    // and pairs must stop after the single entry.
    Run(R"(
        list = holder:GetBindingsComponents()
        holder:AddComponet(screen.transform, 'root')
        assert(#list == 1 and list[1].name == 'root' and list[1].component == screen.transform and list[2] == nil)
        for _, walk in ipairs {ipairs, pairs} do
            local walked = 0
            for i, binding in walk(list) do
                walked = walked + 1
                assert(i == 1 and binding.name == 'root')
            end
            assert(walked == 1)
        end
        holder:Init()
        assert(#list == 0)
    )");
}

TEST_F(FrameworkBindings, AModelAndItsCopyBindTheSameComponents)
{
    // Both images sit on the same object, so the type alone cannot tell them apart. The binding
    // without a place gets the first, and place 1 gets the second.
    SceneObject& panel = Blueprint::Parse(R"({
        "LuaBindingComponent": {"bindings": [{"object": "Card", "type": "Image", "name": "frame"},
                                             {"object": "Card", "type": "Image", "place": 1, "name": "picture"}]},
        "children": [{"name": "Card", "components": [{"type": "Image"}, {"type": "Image"}]}]})")
                             ->Instantiate();
    SceneObject& copy = Blueprint::Of(panel)->Instantiate();
    // The expected images are looked up under each object itself, so a copy still bound to the
    // images of the panel would fail.
    for (const SceneObject* each : {&panel, &copy})
    {
        const auto images = each->GetComponentsInChildren<Image>();
        const auto& bindings = each->GetComponent<LuaBindingComponent>()->bindings;
        EXPECT_THAT(bindings, ElementsAre(testing::Field(&Binding::component, images.at(0)),
                                          testing::Field(&Binding::component, images.at(1))));
        EXPECT_EQ(bindings.back().name, "picture");
    }
}

/// A client with a UI camera that sees one object.
class FakeClient : public Plugged<SceneScreens, UiPicking>
{
public:
    // Only a position right of zero hits, so a default event misses and At(1, 0) finds the object.
    SceneObject* HitFromUiCamera(Vector3 screenPosition, float /*distance*/) override
    {
        return screenPosition.x > 0 ? seen : nullptr;
    }
    void ShowPanel(int panelType) override { calls.push_back("panel " + std::to_string(panelType)); }
    void CloseSplash() override { calls.push_back("splash"); }

    SceneObject* seen = nullptr;
    std::vector<std::string> calls;
};

TEST_F(FrameworkBindings, ARaycastTellsWhatLiesBehindTheElement)
{
    // The client is never handed to anything. Being alive is enough for the framework to reach it,
    // so it must exist before the calls that need it.
    FakeClient client;
    client.seen = &SceneObject::Create("Pot");
    scripts.SetGlobal("ray", &screen.AddComponent<LuaRaycast>());
    Run("listen(ray, 'OnRaycastHit')");
    EventSystem::Send(screen, &PointerHandler::OnPointerClick, {});
    EXPECT_THAT(Heard(), ElementsAre());
    EventSystem::Send(screen, &PointerHandler::OnPointerClick, At(1, 0));
    Run("ray:CheckRaycast(Vector3(1, 0, 0)); assert(last[1].name == 'Pot')");
    // One hit comes from the click and one from the direct CheckRaycast. The earlier click that
    // missed called nothing.
    EXPECT_EQ(Heard().size(), 2u);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Pot"));
}

TEST_F(FrameworkBindings, ASceneOpensItsPanelAndEndsTheSplash)
{
    FakeClient client;
    Blueprint::Parse(R"({"components": [{"type": "LuaSceneComponent", "panelType": 7}]})")->Instantiate();
    screen.AddComponent<LuaSceneComponent>();
    // Both components end the splash as soon as they are created, but the one without a panelType
    // opens no panel.
    EXPECT_THAT(client.calls, ElementsAre("panel 7", "splash", "splash"));
}

TEST_F(FrameworkBindings, TheFrameworkServesScripts)
{
    // The defaults passed to GetBool and GetInt differ from the stored value, so a lost entry
    // cannot pass. An MD5 digest is 16 bytes, so the length shows that scripts get the raw bytes
    // and not hex text. For nil, MD5Data gives an empty string but HashData gives nil.
    Run(R"(
        PlayerprefsManager.SetBool('T_KEY_test', true)
        assert(PlayerprefsManager.GetBool('T_KEY_test', false) and PlayerprefsManager.GetInt('T_KEY_test', 0) == 1)
        PlayerprefsManager.Delete('T_KEY_test')
        UtilsTime.SetGameServerTime(1000)
        assert(UtilsTime.GetGameServerTime() == 1000 and TimeTools.Time2TimeStr(59, 1) == '00:59')
        assert(#HashHelper.MD5String('soup') == 16 and #HashHelper.HashData('') == 16)
        assert(HashHelper.MD5Data(nil) == '' and HashHelper.HashData(nil) == nil)
        AudioManager.Instance:StopAll()
        local music = AudioManager.Instance:GetBgmSource()
        AudioManager.Instance.PlayerManager:DoFade(music, 0, 0, 0)
        assert(not VoiceManager.Instance:IsSelfSpeaking())
        assert(ResManager.Load == nil and ResManager.LoadLua('missing', ResLoaderType.Add) == nil)
        TweenUtil.DelayCallBack('later', 0.2, function() table.insert(heard, 'later') end, false)
        TweenUtil.PosMoveToTarget(screen.transform, 0.2, 1, 2, 3, function() table.insert(heard, 'there') end)
    )");
    SceneTest::Run(3);
    EXPECT_THAT(Heard(), ElementsAre("later", "there"));
    Run("assert(screen.transform.position == Vector3(1, 2, 3))");
}

TEST_F(FrameworkBindings, AScriptHearsThatItsPostHasEnded)
{
    // Written by the server's handler while the test polls it, hence atomic.
    std::atomic<int> received = 0;
    const HttpServer server(
        [&](const HttpServer::Request& request) -> HttpServer::Answer
        {
            received += request.body == "{}";
            return {"", request.head.starts_with("POST /gone ") ? "404 Not Found" : "200 OK"};
        });
    scripts.SetGlobal("url", server.Url());
    // A callback runs without arguments however its post ends, be it 200, 404 or no connection.
    // Four of the five posts have one, so ended reaches 4. The server also gets four: all but the
    // third, which goes elsewhere. The failing callback counts before it raises its error, which
    // must end up in the log.
    Run(R"(
        ended = 0
        local function count(...) ended = ended + 1; assert(select('#', ...) == 0) end
        GFUtils.HttpPost(url .. '/here', '{}', count)
        GFUtils.HttpPost(url .. '/gone', '{}', count)
        GFUtils.HttpPost('http://127.0.0.1:9', '{}', count)
        GFUtils.HttpPost(url .. '/here', '{}', function() count(); error('a mistake') end)
        GFUtils.HttpPost(url .. '/here', '{}')
    )");
    EXPECT_TRUE(RunFramesUntil([&] { return scripts.Global<int>("ended") == 4 && received == 4; }));
    EXPECT_TRUE(log.Has(LogLevel::Error, "a mistake"));
}

TEST_F(FrameworkBindings, AMenuFollowsItsFocusAtAnOffset)
{
    SceneObject::Create("Eye").AddComponent<Camera>().isMain = true;
    // The place without an offset depends on the camera, so only the difference between the two
    // calls is checked. A focus given as a transform is kept as its object.
    Run(R"(
        local eye, menu = SceneObject.Find('Eye'):GetComponent('Camera'), screen:AddComponent('UIFollowingMenu')
        local pot = SceneObject.Create('Pot')
        pot.transform.position = Vector3(0, 0, 5)
        for _, focus in ipairs { pot, pot.transform } do
            menu:SetFocus(focus, eye)
            local place = screen.transform.localPosition
            menu:SetFocus(focus, eye, Vector2(2, 3))
            local moved = screen.transform.localPosition - place
            assert(math.abs(moved.x - 2) < 0.01 and math.abs(moved.y - 3) < 0.01 and menu._focus == pot)
        end
    )");
}

TEST_F(FrameworkBindings, AScriptPlacesAModelAndLoadsASceneInTheBackground)
{
    PackedAssets assets;
    assets.Add("Models/@radio/radio.model", R"({"name": "Radio"})");
    assets.Add("Scenes/yard.scene", R"({"children": [{"name": "Gate"}]})");
    assets.Open();
    // Loading in the background must create nothing before the scene moves on, so Gate is still
    // absent here and is looked for after the runs below.
    Run(R"(
        local model = ResManager.LoadLua('Models/@radio/radio.model', ResLoaderType.Add)
        local radio = ResManager.Instantiate(model, Vector3(1, 2, 3), Quaternion.Euler(0, 90, 0))
        assert(radio.transform.position == Vector3(1, 2, 3) and math.abs(radio.transform.eulerAngles.y - 90) < 0.01)
        loading = ResManager.LoadSceneAsync('Scenes/yard.scene')
        assert(not loading.isDone and SceneObject.Find('Gate') == nil)
    )");
    SceneTest::Run(3);
    Run("assert(loading.isDone and loading.progress == 1 and SceneObject.Find('Gate'))");
    Run("assert(Color(1, 0, 0) == Color(1, 0, 0, 1) and Color(1, 0, 0) ~= Color(1, 0, 1))");
    Run(R"(
        ResManager.Instance:RemoveScene('Scenes/yard.scene')
        ResManager.Instance:LoadScene('Scenes/yard.scene')
        assert(SceneObject.Find('Gate'))
        assert(not ResManager.Instance:LoadSceneAsync('Scenes/yard.scene').isDone)
        assert(ResManager.GetABPath('assets_abresources_scenes_yard.bundle'):find('yard'))
        assert(ResManager.GetABPath('none') == nil)
    )");
    // Gives the load that was just started time to go on while the assets are still in scope.
    SceneTest::Run(3);
}

TEST_F(FrameworkBindings, AScriptCopiesAComponentWithItsObjectAndDestroysItAlone)
{
    // Copying a component copies its whole object and returns the matching component of the copy.
    // Here that is the second Image, with 0.5. GetComponent finds the first one, frame, which is
    // still at 1.
    Run(R"(
        local frame = screen:AddComponent('Image')
        picture = screen:AddComponent('Image')
        picture.fillAmount = 0.5
        local copy = ResManager.Instantiate(picture, screen.transform, false)
        assert(copy ~= picture and copy.fillAmount == 0.5 and copy.transform.parent == screen.transform)
        assert(ResManager.Instantiate(copy.transform, nil, false).sceneObject:GetComponent('Image').fillAmount == 1)
        ResManager.Destroy(picture, 0.25)
    )");
    // Not yet enough for the delay of 0.25, but the two further runs are. Only picture goes then,
    // and frame stays on the object.
    SceneTest::Run();
    Run("assert(not picture:IsNull())");
    SceneTest::Run(2);
    Run("assert(picture:IsNull() and screen:GetComponent('Image'))");
    // A component counts as gone right after Destroy, so copying it gives nil. The count taken
    // before shows, after a run, that no half-made copy stays among the children.
    Run(R"(
        local count = screen.transform.childCount
        local gone = screen:AddComponent('Button')
        ResManager.Destroy(gone)
        assert(ResManager.Instantiate(gone, screen.transform, false) == nil)
        childrenLeft = function() return screen.transform.childCount - count end
    )");
    SceneTest::Run();
    Run("assert(childrenLeft() == 0)");
}

TEST_F(FrameworkBindings, BundlesBringAScriptThatListensAndAModelThatSounds)
{
    PackedAssets assets;
    assets.Add("@lua/main.lua.txt",
               "function hear(guid) print('heard', guid) end; EventManager.AddEventListener(7, hear)");
    // The model names this clip in lower case and with a longer path, and must find it all the
    // same.
    assets.Add("SoundClips/Effect/@radio/song.wav", Tone(1));
    assets.Add("Models/@radio/radio.model", R"({"name": "Radio", "components": [
        {"type": "AudioCue", "clip": "assets/abresources/soundclips/effect/@radio/song.wav", "autoPlay": true}]})");
    assets.Open();
    // Turns the name given to require into an asset path: '@lua/main' becomes '@lua/main.lua.txt'.
    // An empty optional means that there is no such module.
    scripts.SetLoader(
        [](std::string& module) -> std::optional<std::string>
        {
            const auto script = ResManager::Load<TextAsset>(module + ".lua.txt", ResLoaderType::PersistentAB);
            return script ? std::optional(script->Bytes()) : std::nullopt;
        });
    Run("require '@lua/main'");
    EventManager.DispatchEvent(7, 10000);
    Run("EventManager.RemoveListener(7, hear)");
    EXPECT_TRUE(log.Has(LogLevel::Info, "heard\t10000"));

    // The sound comes from a bundle that the model's depends on, and plays on when both are closed.
    ResManager::Load<Blueprint>("Models/@radio/radio.model", ResLoaderType::Add)->Instantiate();
    // The playing sources belong to the object of the AudioManager, not to the model. They are
    // collected before the bundles are closed and asked afterwards.
    const auto sources = AudioManager::Instance()->Object().GetComponentsInChildren<AudioSource>();
    ResManager::Instance()->ClearLoading();
    EXPECT_TRUE(
        std::any_of(sources.begin(), sources.end(), [](const AudioSource* source) { return source->IsPlaying(); }));
}

} // namespace
} // namespace brigade
