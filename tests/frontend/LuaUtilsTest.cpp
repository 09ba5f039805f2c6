/*
 * Exercises the static helpers that scripts and panels call through LuaUtils: pooled objects,
 * hiding and scrolling of elements, downloaded pictures, texts, skins, the loading indicator and
 * leaving a room. Most tests build a small scene from JSON, call a helper from C++ or from Lua,
 * let some frames run where the effect takes time, and then read the scene back. Give hands a C++
 * object to the scripts as a global, so StartScripts has to come before it.
 */
#include "frontend/ui/LuaUtils.h"
#include "battle/entities/player/Player.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/MusicManager.h"
#include "frontend/FrontendPorts.h"
#include "frontend/FrontendTest.h"
#include "frontend/ports/GameStates.h"
#include "platform/animation/Animator.h"
#include "platform/render/Material.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Layers.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/ScrollRect.h"
#include "support/HttpServer.h"
#include "support/Tone.h"
#include "support/battle/Kitchen.h"

#include <ctime>
#include <future>

namespace brigade
{
namespace
{

using Services = FrontendTest;

TEST_F(Services, PoolObjectsAndSetTheirLayers)
{
    AddResource(5, "Things/Pot.model", R"({"position": [1, 0, 0], "children": [{"name": "Lid", "active": false}]})");
    StartScripts();
    Give("shelf", Show(R"({"position": [10, 0, 0]})").GetTransform());
    // The shelf stands at 10 and the model at 1, so the pot lands at 11; with true as the last
    // argument the model's 1 is taken as the world position instead. ClearPoolChild returns the
    // pot to its pool, which is why the next CreateObj yields the same object, while ClearChild
    // destroys it. SetActive must accept even the destroyed pot. An alpha of 1 needs no
    // CanvasGroup, so setting it removes the component.
    Lua(R"(local pot = LuaUtils.CreateObj(5, shelf, 'UI')
           assert(pot.transform.position.x == 11 and pot.transform:Find('Lid').sceneObject.layer == 5)
           LuaUtils.ClearPoolChild(shelf)
           assert(shelf.childCount == 0)
           assert(LuaUtils.CreateObj('Things/Pot.model', shelf, '', true) == pot and pot.transform.position.x == 1)
           assert(not LuaUtils.CreateObj(6) and not LuaUtils.CreateObj('No.model'))

           LuaUtils.SetParent(pot, shelf)
           assert(pot.layer == 0)
           assert(LuaUtils.AddComponent(shelf, 'CanvasGroup') == LuaUtils.AddComponent(shelf, CanvasGroup))
           LuaUtils.SetCanvasGroupAlpha(shelf, 1)
           assert(not shelf:GetComponent('CanvasGroup'))
           LuaUtils.ClearChild(shelf)
           assert(pot:IsNull())
           LuaUtils.SetActive(pot, false))");
    EXPECT_TRUE(log.Has(LogLevel::Error, "not found PB_Res data, res_id = 6"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error Path: No.model"));
}

TEST_F(Services, HidingTwiceIsUndoneByShowingOnce)
{
    ShowOnCanvas(R"({"name": "Panel", "anchor": "fill"})");
    RectTransform& panel = Get("Panel");
    panel.SetOffsets({30, 0}, {-30, 0});
    Transform& model = Show(R"({"position": [2, 0, 0]})").GetTransform();
    // The cast gives both list entries one type, without which the loop could not deduce its list.
    for (Transform* const root : {static_cast<Transform*>(&panel), &model})
    {
        LuaUtils::Move(root, true);
        // The second hiding must not take the far-off place for the home position, or showing
        // would leave the element out there.
        LuaUtils::Move(root, true);
        EXPECT_GT(root->Position().x, 40000);
        EXPECT_EQ(root->GetComponent<CanvasGroup>()->alpha, 0);
        LuaUtils::Move(root, false);
        EXPECT_EQ(root->GetComponent<CanvasGroup>()->alpha, 1);
    }
    EXPECT_EQ(panel.OffsetMin().x, 30);
    EXPECT_EQ(panel.OffsetMax().x, -30);
    EXPECT_EQ(model.Position().x, 2);
}

TEST_F(Services, HidingKeepsSizeAndMargins)
{
    ShowOnCanvas(R"({"name": "Dialog", "size": [400, 300], "at": [50, -20]},
                    {"name": "Panel", "anchor": "fill", "margin": [10, 20, 30, 40]})");
    for (const char* const name : {"Dialog", "Panel"})
    {
        const UiRect before = RectOf(name);
        LuaUtils::Move(&Get(name), true);
        LuaUtils::Move(&Get(name), false);
        EXPECT_EQ(RectOf(name).min, before.min) << name;
        EXPECT_EQ(RectOf(name).max, before.max) << name;
    }

    // To the bit.
    Get("Dialog").anchoredPosition.x = 0.1f;
    // Floats beyond 32768 are at least 1/256 apart, so adding a large offset to 0.1f and
    // subtracting it again would not give the same bits. The old value has to be put back as it
    // was.
    LuaUtils::Move(&Get("Dialog"), true);
    LuaUtils::Move(&Get("Dialog"), false);
    EXPECT_EQ(Get("Dialog").anchoredPosition.x, 0.1f);

    // An animation may still bring it to its place.
    LuaUtils::Move(&Get("Dialog"), true);
    // A position set while hidden replaces the remembered one: showing leaves the dialog in the
    // middle of the 1280 x 720 canvas and not at its earlier offset.
    LuaUtils::SetAnchoredPosition(&Get("Dialog"), Vector2{0, 0});
    LuaUtils::Move(&Get("Dialog"), false);
    EXPECT_EQ(RectOf("Dialog").Center(), (Vector2{640, 360}));
    EXPECT_EQ(RectOf("Dialog").Size(), (Vector2{400, 300}));
}

TEST_F(Services, AreFreshForWhatAPoolBringsBackWhileHidden)
{
    AddResource(5, "Pot.model", R"({"position": [1, 0, 0]})");
    AddResource(6, "Note.model", R"({"anchor": "fill"})");
    StartScripts();
    Give("layer", ShowOnCanvas("").GetTransform());
    // What was remembered about hiding must not survive a stay in the pool. Otherwise the recycled
    // object would count as hidden at once, and showing it would move it from its fresh place. The
    // later nudge by 30 happens while hidden; the bound of home + 31 accepts a result with or
    // without it, but not one that is still far away. Id 5 is a plain transform, id 6 a stretched
    // element.
    Lua(R"(for id = 5, 6 do
               local object = LuaUtils.CreateObj(id, layer)
               local home = object.transform.position.x
               LuaUtils.Move(object.transform, true)
               LuaUtils.DestroyObj(object)
               assert(LuaUtils.CreateObj(id, layer) == object)
               LuaUtils.Move(object.transform, false)
               assert(object.transform.position.x == home)
               LuaUtils.Move(object.transform, true)
               assert(object.transform.position.x > 40000)
               LuaUtils.SetPosition(object, object.transform.position.x + 30, 0, 0)
               LuaUtils.Move(object.transform, true)
               LuaUtils.Move(object.transform, false)
               assert(object.transform.position.x < home + 31)
           end)");
}

TEST_F(Services, ScrollAnItemToTheMiddle)
{
    ShowOnCanvas(R"({"name": "List", "size": [200, 200], "ScrollRect": {}, "children": [
        {"name": "Mark", "size": 20, "at": [0, 30]},
        {"name": "Content", "size": [200, 1000], "children": [{"name": "Item", "size": 50, "at": [0, -300]}]}]})");
    // The content is 800 higher than the view, so it can move 400 either way from the middle.
    // Bringing the item from -300 to the list's centre takes 300 and to the mark at 30 takes 330,
    // both within reach.
    for (const char* const mark : {"List", "Mark"})
    {
        LuaUtils::CenterOnItem(&Get<ScrollRect>("List"), &Get(mark), &Get("Item"), 0.5f);
        Run(8);
        EXPECT_NEAR(RectOf("Item").Center().y, RectOf(mark).Center().y, 0.5);
        EXPECT_NEAR(RectOf("Item").Center().x, 640, 0.5);
    }

    // Nothing to scroll.
    for (const float height : {200.0f, 100.0f})
    {
        // Content as high as the view leaves a scroll range of 0, and lower content a negative
        // one; neither may move it or divide by that range.
        Get("Content").sizeDelta = {200, height};
        Run(8);
        const Vector2 before = RectOf("Content").min;
        LuaUtils::CenterOnItem(&Get<ScrollRect>("List"), &Get("Mark"), &Get("Item"), 0.5f);
        Run(8);
        EXPECT_EQ(RectOf("Content").min, before) << height;
    }
}

TEST_F(Services, ShowThePictureThatWasAskedForLast)
{
    std::promise<void> permission;
    const std::string slow = Sprite(3, 2).EncodeToPng(), fast = Sprite(5, 2).EncodeToPng();
    // Requests for /slow hang until the test gives permission, so their answers surely come after
    // whatever replaced them. The future is shared because several requests wait on it. The
    // pictures are told apart by width: 3 for slow, 5 for fast.
    const HttpServer server(
        [&, wait = permission.get_future().share()](const HttpServer::Request& request)
        {
            if (request.head.starts_with("GET /fast"))
                return HttpServer::Answer{fast};
            wait.wait();
            return HttpServer::Answer{slow};
        });
    StartScripts();
    for (const std::string name : {"Portrait", "Bytes", "Field", "Empty", "Other"})
        ShowOnCanvas(R"({"size": 9, "Image": {}, "name": ")" + name + R"("})");
    const auto widthOf = [](const char* name)
    {
        const auto& sprite = Get<Image>(name).sprite;
        return sprite ? sprite->Width() : 0;
    };
    LuaUtils::SetImageFromUrl(&Get<Image>("Portrait"), server.Url() + "/slow");
    LuaUtils::SetImageFromUrl(&Get<Image>("Portrait"), server.Url() + "/fast");
    while (!widthOf("Portrait"))
        Run();
    const auto picture = Get<Image>("Portrait").sprite;
    Get<Image>("Field").sprite = picture;
    for (const char* const name : {"Bytes", "Field", "Empty"})
        LuaUtils::SetImageFromUrl(&Get<Image>(name), server.Url() + "/slow");
    LuaUtils::SetImageBytes(&Get<Image>("Bytes"), fast);
    // A reused element often gets the picture that it already has.
    Give("image", Get<Image>("Field"));
    // Assigning the very same sprite changes nothing visible, yet it has to cancel the pending
    // download like any other newer picture.
    Lua("image.sprite = image.sprite");
    LuaUtils::SetSpriteAtlasInfo(&Get<Image>("Empty"), 0);

    permission.set_value();
    // This request is sent last, so its arrival serves as the sign that the earlier slow answers
    // have had their chance too. A few more frames let late ones do their harm before the widths
    // are compared.
    LuaUtils::SetImageFromUrl(&Get<Image>("Other"), server.Url() + "/slow");
    while (!widthOf("Other"))
        Run();
    Run(3);
    for (const auto& [name, width] : {std::pair{"Portrait", 5}, {"Bytes", 5}, {"Field", 5}, {"Empty", 0}})
        EXPECT_EQ(widthOf(name), width) << name;
}

TEST_F(Services, AnchorAnElementOverAPointOfTheScene)
{
    Resize(2560, 1440);
    Transform* const layer = ShowUiRoot().NormalCanvas();
    Show(R"({"position": [0, 0, -10], "Camera": {"isMain": true, "isOrthographic": true, "orthographicSize": 5}})");
    RectTransform& mark = *Show(R"({"size": 10})").GetComponent<RectTransform>();
    mark.SetParent(layer, false);
    // With an orthographic size of 5, a height of 2.5 is halfway from the centre to the top edge.
    // That is 360 pixels in this window but 180 in the canvas, whose units are two pixels wide
    // here.
    LuaUtils::SetAnchorPosInNomalCanvas(&mark, &Show(R"({"position": [0, 2.5, 0]})").GetTransform());
    EXPECT_NEAR(mark.anchoredPosition.y, 180, 0.01);

    // Pixel 1080 of 1440 is again halfway up the upper half, which gives 2.5 on the plane at z =
    // 3. Without an active main camera the answer is the zero vector.
    EXPECT_NEAR(LuaUtils::PlaneRaycast({{0, 0, 1}, {0, 0, 3}}, {1280, 1080, 0}).y, 2.5, 0.001);
    LuaUtils::SetMainCameraActive(false);
    EXPECT_EQ(LuaUtils::PlaneRaycast({{0, 0, 1}, {0, 0, 3}}, {1280, 1080, 0}), Vector3());
    LuaUtils::SetMainCameraActive(true);
    EXPECT_TRUE(Camera::Main());
}

TEST_F(Services, MeasureAndWrapTexts)
{
    // Each kana counts as two and the Latin letter as one: 2 + 2 + 1 = 5.
    EXPECT_EQ(LuaUtils::CheckStringLength("かなa"), 5);
    EXPECT_EQ(LuaUtils::CheckStringLength("，😀"), 3);
    EXPECT_EQ(LuaUtils::GetStringPlaceholder("，😀é"), 5);

    // Lines hold a width of 4, and a wrapped line starts with a carriage return, so "\refghi" is
    // that character followed by "efghi". The emoji counts as two: after "abc" it would reach 5
    // and moves down whole. Text that has its own line break is not wrapped; its long first line
    // is cut and marked with dots.
    const std::pair<const char*, const char*> cases[] = {{"", "\n"},
                                                         {"abcd", "abcd\n"},
                                                         {"abcdefghijklm", "abcd\n\refghi...\n"},
                                                         {"abc😀d", "abc\n\r😀d\n"},
                                                         {"abcdef\ngh", "abcd...\ngh\n"}};
    for (const auto& [text, wrapped] : cases)
        EXPECT_EQ(LuaUtils::GetChatLineBreakString(text, 4), wrapped);

    ShowOnCanvas(
        R"({"name": "Name", "size": [200, 40], "Image": {}, "InputField": {}, "children": [{"name": "Text", "Label": {}}]})");
    LuaUtils::LimitInputField(&Get<InputField>("Name"), 4);
    Click("Name");
    // The limit counts widths, not characters. After "a好" the width is 3; a second 好 would make 5
    // and is refused, but b still fits and makes 4.
    Type("a好好b");
    EXPECT_EQ(Get<InputField>("Name").Text(), "a好b");
}

TEST_F(Services, FormatTextsAndColours)
{
    PlayerprefsManager::SetInt("Setting_Language", 2);
    StartScripts("LocalizationManager.Instance:Init()");
    Give("label", *Show(R"({"RichLabel": {}})").GetComponent<RichLabel>());
    // The text for 'gift' has XXX twice, and the XXX within an inserted 'XXXL' must not be
    // replaced again. Likewise the '{0}' that {1} inserts stays as it is. Format indexes count
    // from 0 although Lua tables start at 1; {0,3} pads on the left, {0,-2} on the right, and
    // doubled braces give one. Colours are RRGGBB with optional AA, so 80 means 128 / 255. The bit
    // map is read in pairs from the low end: 39 is 10 01 11 in binary, hence 3, 1, 2.
    Lua(R"(LuaUtils.ReplaceText(label, 'gift', 'XXXL')
           LuaUtils.AppendText(label, nil, '!')
           assert(label.text == 'XXXL for XXXL!')
           LuaUtils.SetText(label, 'hello', true)
           assert(label.text == 'Hello')

           local format = LuaUtils.GetStringFormatByTable
           assert(format('{1}{{{0,3}|{0,-2:D}}}', {'a', '{0}'}) == '{0}{  a|a }' and format(nil) == nil)
           for _, bad in ipairs{'{2}', '{', '}', '{x}', '{0,}'} do assert(not pcall(format, bad, {'a'}), bad) end

           LuaUtils.SetColor(label, 'FF000080')
           assert(label.color.r == 1 and math.abs(label.color.a - 128 / 255) < 1e-6 and LuaUtils.HexToColor('00ff00').a == 1)
           for _, bad in ipairs{'FF00', 'GG0000', 'FF00008'} do assert(not pcall(LuaUtils.HexToColor, bad), bad) end
           assert(table.concat(LuaUtils.GetActivityStatusByBitMap(39, 3)) == '312')
           assert(LuaUtils.GetSprite(1) == nil and LuaUtils.EnumToInt() == 0))");
}

TEST_F(Services, KeepTheTextThatAPanelShowedBefore)
{
    PlayerprefsManager::SetInt("Setting_Language", 2);
    StartScripts("LocalizationManager.Instance:Init()");
    const struct
    {
        const char* call;
        const char* shown;
        const char* shownAgain;
    } cases[] = {{"LuaUtils.ReplaceText(label, 'gift', '5')", "5 for 5", "5 for 5"},
                 {"LuaUtils.AppendText(label, 'hello', '!')", "Hello!", "Hello!"},
                 {"LuaUtils.Set3dText(label, 'hello', true)", "Hello", "Hello"},
                 {"LuaUtils.Set3dText(label, 'Ann', false)", "Ann", "Ann"},
                 // The next call needs the placeholders again.
                 {"LuaUtils.ReplaceText(label, nil, '5')", "5 for 5", "XXX for XXX"}};
    for (const auto& [call, shown, shownAgain] : cases)
    {
        SCOPED_TRACE(call);
        auto& label = *Show(R"({"RichLabel": {}, "LocalizationText": {"Alias": "gift"}})").GetComponent<RichLabel>();
        Give("label", label);
        Lua(call);
        EXPECT_EQ(label.text, shown);
        // Switching the object off and on makes its LocalizationText write the text for its alias
        // again. A call that names a key or text must survive this, but one with nil works on what
        // is shown and gives way.
        label.Object().SetActive(false);
        label.Object().SetActive(true);
        EXPECT_EQ(label.text, shownAgain);
    }
}

TEST_F(Services, DressAModelInASkin)
{
    AddResource(7, "Hero/Red.png", Sprite(2, 2).EncodeToPng());
    AddResource(8, "Hero/Gold.mat", "{}");
    assets.Add("Hero/Body_01.mat", "{}");
    assets.AddTable("hero_skin_prop",
                    R"(items { Id_key: 1 Material_1: "Body" Texture_1: 7 ExtraMaterialAp: "Hat" ExtraMaterial: 8 })");
    assets.Open();
    SceneObject& hero = Show(
        R"({"MeshRenderer": {"material": "Hero/Body_01.mat"}, "children": [{"name": "Hat", "MeshRenderer": {}}]})");
    // The skin must dress this model alone: its renderer gets a material of its own with the
    // texture, and the shared one, which other models may use, stays without.
    const auto shared = hero.GetComponent<Renderer>()->SharedMaterial();
    LuaUtils::SetDisplay(&hero.GetTransform(), 1);
    EXPECT_TRUE(hero.GetComponent<Renderer>()->SharedMaterial()->MainTexture());
    EXPECT_FALSE(shared->MainTexture());
    EXPECT_THAT(Get<Renderer>("Hat").SharedMaterial()->Name(), testing::EndsWith("gold.mat"));

    Image& image = hero.AddComponent<Image>();
    LuaUtils::SetImageBytes(&image, Sprite(3, 2).EncodeToPng());
    // Bytes that cannot be decoded leave the earlier picture in place.
    LuaUtils::SetImageBytes(&image, "no picture");
    EXPECT_EQ(image.sprite->Width(), 3);
}

TEST_F(Services, BlockInputAtOnceAndShowTheSpinnerLater)
{
    AddResource(10001010, "UI/Wait.model", R"({"name": "Wait", "size": 50})");
    assets.Open();
    const Transform& layer = *ShowUiRoot().LoadingCanvas();
    // The spinner may stay as a hidden child after closing, so being shown means that it exists
    // and is active.
    const auto isShown = [&] { return layer.ChildCount() == 1 && layer.GetChild(0)->Object().ActiveSelf(); };
    const FrontendPorts ports;

    LoadingIndicator::Instance().OpenCmdLoading(1.5f);
    Run(8);
    EXPECT_FALSE(EventSystem::Enabled || isShown() || LuaUtils::IsScenePointer());
    // Closing before the delay is over must also cancel it; the frames that follow would otherwise
    // bring up a spinner that nobody closes.
    LuaUtils::CloseCmdLoading();
    Run(8);
    EXPECT_TRUE(EventSystem::Enabled && !isShown() && LuaUtils::IsScenePointer());

    // The delay has to run in real time, since a paused game with time scale 0 still waits for its
    // server.
    Clock::SetTimeScale(0);
    LuaUtils::OpenCmdLoading(0.25f);
    Run(3);
    EXPECT_TRUE(isShown());
    // Openings are not counted: one close ends both this one and the one before.
    LuaUtils::OpenCmdLoading(0);
    LuaUtils::CloseCmdLoading();
    EXPECT_TRUE(EventSystem::Enabled && !isShown());
}

TEST_F(Services, LeaveARoomButNotTheLobby)
{
    struct States : brigade::Plugged<GameStates>
    {
        State Current() override { return state; }
        void LoadLobby() override { ++loads; }
        State state = State::Main;
        int loads = 0;
    } states;
    Clock::SetTimeScale(0);
    const auto tone = AudioClip::Parse(Tone(10));
    MusicManager::Instance()->Play(tone);
    const AudioSource& sound = *AudioManager::Instance()->PlaySound(tone, AudioSourceType::Effect, true, 0);
    const AudioSource& music = *AudioManager::Instance()->GetBgmSource();
    EXPECT_TRUE(sound.IsPlaying() && music.IsPlaying());
    // Outside a match LeaveRoom still silences effects and music but loads nothing, since the
    // lobby is already there. From Play it loads the lobby once. The time scale is back at 1 in
    // the end, so a paused match does not freeze what follows.
    LuaUtils::LeaveRoom();
    EXPECT_FALSE(sound.IsPlaying() || music.IsPlaying());
    EXPECT_EQ(states.loads, 0);
    states.state = GameStates::State::Play;
    LuaUtils::LeaveRoom();
    EXPECT_EQ(states.loads, 1);
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(Services, TellTheTimeSinceADate)
{
    const auto difference = [](int days, int minutes, const char* flag)
    {
        const std::time_t now = std::time(nullptr);
        std::tm date{};
        // timegm reads the local wall clock as if it were UTC, and gmtime_r writes it back the
        // same way. The date is thus in local time, and a clock change between the two days cannot
        // shift it by an hour.
        const std::time_t then = timegm(localtime_r(&now, &date)) - days * 86400 - minutes * 60;
        char written[32];
        std::strftime(written, sizeof(written), "%Y-%m-%d %H:%M:%S", gmtime_r(&then, &date));
        return LuaUtils::GetTimeDifference(written, flag);
    };
    // "h" takes the hours left over after whole days, so 2 days and 5 minutes have 0 of them,
    // reported as at least 1. The sign is dropped for dates to come. For months, 75 and 45 days
    // both give 2, which fits 2.5 and 1.5 rounded to the even number. The extra minutes keep
    // results off a boundary while the test runs.
    EXPECT_EQ(difference(2, 5, "h"), 1);
    EXPECT_EQ(difference(-2, -5, "d"), 2);
    EXPECT_EQ(difference(0, 185, "h"), 3);
    EXPECT_EQ(difference(75, 5, "M"), 2);
    EXPECT_EQ(difference(45, 5, "M"), 2);
    EXPECT_THROW(LuaUtils::GetTimeDifference("soon", "d"), std::invalid_argument);
}

TEST_F(Services, CallWhenAClipWouldBeOver)
{
    assets.Add("Hero/Bow.clip", R"({"length": 1})");
    assets.Add("Hero/Bow.controller", R"({"states": {"Bow": {"clip": "Hero/Bow.clip", "speed": 2}}})");
    StartScripts();
    Give("animator", *Show(R"({"Animator": {"controller": "Hero/Bow.controller"}})").GetComponent<Animator>());
    // An unknown state has no clip to wait for, so its callback runs without that wait. The clip
    // of length 1 at speed 2 is over after 0.5, which falls between the two checks.
    Lua(R"(calls = ''
           assert(not LuaUtils.SetAnimatorCallBack(animator, 'Missing', function() calls = calls .. 'now' end))
           LuaUtils.SetAnimatorCallBack(animator, 'Bow', function() calls = calls .. ' later' end))");
    Run(3);
    EXPECT_EQ(Lua<std::string>("return calls"), "now");
    Run(2);
    EXPECT_EQ(Lua<std::string>("return calls"), "now later");
}

TEST(BattleServices, AChefOnTheFloorTouchesTheGround)
{
    const Kitchen kitchen(RoomSetup{.stage = Stages::School});
    PhysicsComponent* const chef = kitchen.Chef().GetPhysicsComponent();
    EXPECT_TRUE(LuaUtils::IsContactGround(chef));
    // No step of the simulation follows the move, so the contact test has to go by the body's
    // present place.
    chef->Body()->SetTransform({500, 500}, 0);
    EXPECT_FALSE(LuaUtils::IsContactGround(chef));
}

} // namespace
} // namespace brigade
