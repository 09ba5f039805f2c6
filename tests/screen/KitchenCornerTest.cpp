/*
 * Plays a sample scene from input to picture: SDL events are pushed, polled and followed by a
 * frame, controls call their listeners, these steer the chef's Animator, and the result is read
 * from captured pixels, component values and the log. Open loads the scene and the panel and lets
 * them settle; Play advances time in fixed steps, so no test depends on the real clock. Objects
 * are found by name, which ties the tests to the names in the sample files. The last tests damage
 * those files and expect the rest to go on.
 */
#include "platform/animation/AnimationEventHandler.h"
#include "platform/animation/Animator.h"
#include "platform/collision/CharacterController.h"
#include "platform/collision/ViewPhysics.h"
#include "platform/input/Input.h"
#include "platform/io/Files.h"
#include "platform/render/Camera.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/EngineRandom.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Gestures.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/LoopScrollRect.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "support/AllocationCount.h"
#include "support/CapturedLog.h"
#include "support/ControlsPanel.h"
#include "support/ScreenTest.h"

#include <SDL.h>

#include <cmath>
#include <cstring>
#include <map>
#include <random>
#include <stdexcept>
#include <string>

namespace brigade
{
namespace
{

// Counts the animation events that reach its object, by name. It has to sit on the object of the
// Animator, which is why the test adds it to the chef. The map keeps names sorted, so the whole
// tally can be compared at once.
class EventTally : public Component, public AnimationEventHandler
{
public:
    void OnAnimationEvent(const AnimationEvent& event) override { ++counts[event.name]; }

    std::map<std::string, int> counts;
};

/// The whole way from the system's events to pixels: a panel that drives a chef beside a steaming pot.
class KitchenCorner : public ScreenTest
{
protected:
    static constexpr int Height = 720;
    static constexpr double FrameTime = 1.0 / 30;

    KitchenCorner() : ScreenTest(1280, Height)
    {
        // A fixed seed makes the engine's random numbers the same in each run; it has to be set
        // before the scene starts to use them.
        EngineRandom::Seed(1);
        assets.AddFolder(BRIGADE_SAMPLE_ASSETS);
    }

    // Input, gestures and event system are static and outlive the fixture. Without the reset a
    // pointer or focus left by one test would reach into the next.
    ~KitchenCorner() override
    {
        Input::Reset();
        Gestures::Reset();
        EventSystem::Reset();
    }

    static void Open()
    {
        AssetSource::Load<Blueprint>("Showroom/Corner.scene")->InstantiateScene();
        Make(ControlsPanel);
        // Sixty frames, so that layout and steam are under way before a test looks at them.
        Play(2);
    }

    static void Play(double seconds)
    {
        // Rounds to whole frames, because a division such as 1.1 / FrameTime need not come out
        // exact: 1.1 seconds are 33 frames, and FrameTime itself is one. Less than half a frame
        // runs nothing.
        for (long frame = std::lround(seconds / FrameTime); frame > 0; --frame)
            FrameLoop::Run(FrameTime);
    }

    template <class T = Transform>
    static T& Get(std::string_view name)
    {
        SceneObject* const object = SceneManager::Find(name);
        if (T* const component = object ? object->GetComponent<T>() : nullptr)
            return *component;
        // A wrong name ends the test with a readable message instead of a null dereference. An
        // object without the wanted component ends here too.
        throw std::runtime_error("there is no such component on " + std::string(name));
    }

    /// The colour in which a point of an object's own space shows.
    static Color Seen(const Texture& picture, std::string_view name, Vector3 point)
    {
        // The point is carried from the object's space through the world to the main camera's
        // pixels, so it follows the object as it moves. The picture must have been taken in the
        // same state, or the two no longer match.
        const Vector3 at = Camera::Main()->WorldToScreenPoint(Get(name).TransformPoint(point));
        return picture.GetPixel(static_cast<int>(at.x), static_cast<int>(at.y));
    }

    static bool IsRed(Color color) { return color.r > 0.6f && color.g < 0.5f && color.b < 0.5f; }

    static Vector2 CenterOf(const RectTransform& rect)
    {
        // Pivot and size give the rectangle in its own space; the frame turns it into the bounds
        // on the screen, so the centre is right wherever the pivot lies.
        return Canvas::FrameOf(rect).Bounds(UiRect::Around(rect.pivot, rect.Size())).Center();
    }

    static Vector2 CenterOf(std::string_view name) { return CenterOf(Get<RectTransform>(name)); }

    // One frame follows each event, so that a press and its release are never handled within the
    // same frame.
    void Send(SDL_Event event)
    {
        SDL_PushEvent(&event);
        screen->PollEvents();
        Play(FrameTime);
    }

    /// A press at one point and a release at another.
    void Drag(Vector2 from, Vector2 to)
    {
        const auto x = [](Vector2 at) { return static_cast<int>(at.x); };
        // SDL counts rows from the top, the canvas from the bottom: y = 0 becomes 719 and y = 719
        // becomes 0.
        const auto y = [](Vector2 at) { return Height - 1 - static_cast<int>(at.y); };
        Send({.button = {SDL_MOUSEBUTTONDOWN, 0, 0, 0, SDL_BUTTON_LEFT, SDL_PRESSED, 1, 0, x(from), y(from)}});
        // Stops halfway as well, so the controls see a movement in progress and not a single jump.
        // With press and release a drag takes four frames.
        for (const Vector2 at : {Lerp(from, to, 0.5f), to})
            Send({.motion = {SDL_MOUSEMOTION, 0, 0, 0, SDL_BUTTON_LMASK, x(at), y(at), 0, 0}});
        Send({.button = {SDL_MOUSEBUTTONUP, 0, 0, 0, SDL_BUTTON_LEFT, SDL_RELEASED, 1, 0, x(to), y(to)}});
    }

    // A drag over no distance: the two motions stay at the point of the press.
    void Click(Vector2 at) { Drag(at, at); }

    void Type(const char* text)
    {
        SDL_Event event{.text = {SDL_TEXTINPUT, 0, 0, {}}};
        // SDL's text buffer holds 32 bytes with the final zero, and a longer text would be cut.
        // Long input has to be sent in pieces.
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        Send(event);
    }

    // Captures from before the scene is loaded, so the tests can also judge what loading it
    // logged.
    CapturedLog log;
};

// The panel's controls have to steer the chef: the toggle makes him run, the button makes him cut,
// and the slider sets how fast.
TEST_F(KitchenCorner, TheChefRunsToTheWorktopAndChopsAsThePanelTellsHim)
{
    Open();
    Animator& chef = Get<Animator>("Chef");
    auto& events = chef.Object().AddComponent<EventTally>().counts;
    Get<Toggle>("Toggle").onValueChanged.AddListener([&](bool isOn) { chef.SetBool("Run", isOn); });
    Get<Button>("Button").onClick.AddListener([&] { chef.SetBool("Cut", true); });
    Get<Slider>("Slider").onValueChanged.AddListener([&](float value) { chef.SetFloat("CutSpeed", 2 * value); });
    // Remembers where the hat is in the world before the chef moves; the picture taken later must
    // no longer show it there.
    const Vector3 hat = Get("Puff").TransformPoint({0, 0.3f, 0});
    EXPECT_TRUE(IsRed(Seen(screen->Capture(), "Puff", {0, 0.3f, 0})));

    Click(CenterOf("Toggle"));
    for (int frame = 0; frame < 40; ++frame)
    {
        // Forty moves of 0.1 ask for 4 units, but he is expected to stand at about 1, because
        // something solid stops him there.
        Get<CharacterController>("Chef").Move({0.1f, 0, 0});
        Play(FrameTime);
    }
    Click(CenterOf("Toggle"));
    EXPECT_NEAR(Get("Chef").Position().x, 1, 0.02);
    EXPECT_NEAR(events["Foot_L"], 3, 1);
    EXPECT_FALSE(SceneManager::Find("Knife"));

    Click(CenterOf("Button"));
    // Pulls the handle far to the right of the slider's middle, which raises CutSpeed through the
    // listener above.
    Drag(CenterOf("Handle"), CenterOf("Slider") + Vector2{190, 0});
    // Forgets the footsteps and whatever was cut at the old speed, so that the next second is
    // counted by itself.
    events.clear();
    Play(1);
    // Matches the whole tally: six chops and no other event, so a footstep still firing would fail
    // as well.
    EXPECT_THAT(events, testing::ElementsAre(testing::Pair("PlayKnifeChop", 6)));

    // Puts the clip at a fixed moment, since the knife's place in the picture depends on it.
    chef.Play("Cut", 0, 0.4f);
    Play(FrameTime);
    const Texture picture = screen->Capture();
    const Vector3 left = Camera::Main()->WorldToScreenPoint(hat);
    EXPECT_FALSE(IsRed(picture.GetPixel(static_cast<int>(left.x), static_cast<int>(left.y))));
    EXPECT_TRUE(IsRed(Seen(picture, "Puff", {0, 0.3f, 0})));
    EXPECT_THAT(Seen(picture, "Knife", {0, -0.04f, 0.35f}), IsColor({0.7f, 0.72f, 0.76f}, 0.15f));

    // Goes to the screen and back: the body's point becomes a pixel, the pixel a ray, and the ray
    // must meet the chef's own collider. Without a hit, value() throws.
    const auto hit = ViewPhysics::Raycast(
        Camera::Main()->ScreenPointToRay(Camera::Main()->WorldToScreenPoint(Get("Body").TransformPoint({0, 0.5f, 0}))));
    EXPECT_EQ(&hit.value().collider->Object(), &chef.Object());
    EXPECT_TRUE(log.lines.empty());
}

// Compares the same spot with and without steam, then checks that a running scene allocates
// nothing and that a paused one stands still.
TEST_F(KitchenCorner, ThePotSteamsAndTheWorldCanBeHeldStill)
{
    Open();
    const Texture steaming = screen->Capture();
    Get<ParticleSystem>("Steam").Stop();
    // Stop ends the supply, and two seconds let the particles still in the air fade.
    Play(2);
    const Texture clear = screen->Capture();
    // The red pot behind has little blue, so whitish steam shows best in that channel.
    EXPECT_GT(Seen(steaming, "Steam", {0, 0.4f, 0}).b, Seen(clear, "Steam", {0, 0.4f, 0}).b + 0.15f);
    EXPECT_TRUE(IsRed(Seen(clear, "Pot", {0, 0.3f, 0})));

    Get<ParticleSystem>("Steam").Play();
    Get<Animator>("Chef").SetBool("Run", true);
    // Three seconds for buffers to grow to their full size; only after that must frames get by
    // without allocating.
    Play(3);
    const AllocationCount allocations;
    Play(1);
    EXPECT_EQ(allocations.SoFar(), 0u);

    Get<ParticleSystem>("Steam").Pause();
    Get<Animator>("Chef").speed = 0;
    const Vector3 foot = Get("FootL").Position();
    const Color steam = Seen(screen->Capture(), "Steam", {0, 0.4f, 0});
    Play(1.1);
    // Exact equality is intended: with speed 0 and a paused system not even a small drift is
    // allowed.
    EXPECT_EQ(Get("FootL").Position(), foot);
    EXPECT_EQ(Seen(screen->Capture(), "Steam", {0, 0.4f, 0}), steam);
}

TEST_F(KitchenCorner, ThePanelCoversTheSceneAndTakesChoicesTypingAndDrags)
{
    Open();
    int lastOrder = 0;
    auto& orders = Get<LoopScrollRect>("Orders");
    // Keeps the index of the item filled last, the only sign here of how far the list has been
    // scrolled.
    orders.onFillItem.AddListener([&](SceneObject*, int index) { lastOrder = index; });
    orders.SetTotalCount(1000);
    Play(FrameTime);
    const int lastAtFirst = lastOrder;
    // Pulling the content up by 200 pixels brings later orders into view, so higher indices are
    // filled.
    Drag(CenterOf("Orders"), CenterOf("Orders") + Vector2{0, 200});
    EXPECT_GT(lastOrder, lastAtFirst);

    Click(CenterOf("Dropdown"));
    // The click before opened the list; its last button is the third choice, hence the value 2.
    Click(CenterOf(*Get("List").Object().GetComponentsInChildren<Button>().back()->GetComponent<RectTransform>()));
    EXPECT_EQ(Get<Dropdown>("Dropdown").Value(), 2);

    // The field needs the focus first, or the typed text would go nowhere.
    Click(CenterOf("Name"));
    for (const char* text : {"Mia ", "小厨 ", "น้ำ"})
        Type(text);
    EXPECT_EQ(Get<InputField>("Name").Text(), "Mia 小厨 น้ำ");

    // Every line of the story, whatever its script, has left ink on the panel.
    const Texture picture = screen->Capture();
    // The rows are scanned from the lower left corner of the story's rectangle upwards, pixel by
    // pixel.
    const Vector2 size = Get<RectTransform>("Story").Size();
    const Vector2 corner = CenterOf("Story") - size * 0.5f;
    int blankRows = 0;
    for (int y = 0; y < size.y; ++y)
    {
        bool hasInk = false;
        for (int x = 0; x < size.x; ++x)
            hasInk |= picture.GetPixel(static_cast<int>(corner.x) + x, static_cast<int>(corner.y) + y).g < 0.5f;
        // Counts blank rows in succession and starts again at any ink. Normal gaps between lines
        // pass, but a line whose glyphs were not drawn leaves 19 or more rows empty.
        blankRows = hasInk ? 0 : blankRows + 1;
        ASSERT_LT(blankRows, 19) << y;
    }
    // Keeps the scan meaningful: a rectangle without height would have passed it without looking
    // at a single row.
    EXPECT_GT(size.y, 5 * 19);
    // Eight pixels left of the text there must be the panel's own colour, not the scene behind it.
    EXPECT_THAT(picture.GetPixel(static_cast<int>(corner.x) - 8, Height / 2), IsColor({1, 0.957f, 0.878f}));
    EXPECT_TRUE(log.lines.empty());
}

// Each damaged file may cost its own part, but the scene has to load, play and draw without it.
TEST_F(KitchenCorner, BrokenModelsClipsAndImagesLeaveTheRestStanding)
{
    // These entries take the place of the sample's files and must be added before Open loads them.
    // The first breaks off in the middle, the second makes the chef's arm contain the whole chef,
    // and the third has a number where tracks belong.
    assets.Add("@parts/Stove.model", R"({"shapes": [{"box": [1, )");
    assets.Add("Character/@chef/Arm.model", R"({"model": "Character/@chef/Chef.model"})");
    assets.Add("Character/@chef/Run.clip", R"({"tracks": 7})");
    // Sixty bytes are enough for the PNG signature and header, which take 33, but not for the
    // image data.
    assets.Add("Torn.png", Texture(64, 64).EncodeToPng().substr(0, 60));
    Open();
    Make(R"({"shapes": [{"box": 1}], "material": {"_MainTex": "Torn.png"},
             "ParticleSystem": {"rate": 9, "texture": "Torn.png"}})");
    Get<Animator>("Chef").SetBool("Run", true);
    Play(1);

    EXPECT_TRUE(IsRed(Seen(screen->Capture(), "Puff", {0, 0.3f, 0})));
    // The loop through Arm.model is reported under the name of Chef.model, the model that ends up
    // inside itself.
    for (const char* name : {"Stove.model", "Chef.model holds itself", "Run.clip"})
        EXPECT_TRUE(log.Has(LogLevel::Error, name)) << name;
    EXPECT_TRUE(log.Has(LogLevel::Warning, "damaged"));
}

// There are no expectations on values: the test passes if twelve damaged scenes load, move and
// draw. Get throws if the chef is gone, so he at least has to survive.
TEST_F(KitchenCorner, AbsurdNumbersInItsFilesCrashNothing)
{
    // Zero, negative, tiny and huge numbers, one beyond the range of float, and two values that
    // are no numbers at all.
    constexpr const char* Absurd[] = {"0", "-1", "1e-40", "3e38", "-1e300", "2147483647", "null", "[]"};
    // With a fixed seed the same numbers are replaced in each run, so a crash can be repeated.
    std::mt19937 random(7);
    screen->FixQualityLevel(static_cast<int>(std::size(QualityGovernor::Levels)) - 1);
    for (int round = 0; round < 12; ++round)
    {
        for (const std::string path :
             {"Showroom/Corner.scene", "Character/@chef/Chef.model", "Character/@chef/Cut.clip",
              "Character/@chef/Run.clip", "Character/@chef/Chef.controller"})
        {
            // About one number in fifteen is replaced.
            std::string text = Files::Read(BRIGADE_SAMPLE_ASSETS "/" + path).value();
            // Looks for a number behind a space or an opening bracket. The index moves on by at
            // least one character each time, so the search ends even after "[]" has been put in.
            // In "[0, 12]" it stops at 0 and at 12.
            for (std::size_t at = 0; (at = text.find_first_of(" [", at)) != text.npos;)
            {
                const std::size_t length = std::strspn(&text[++at], "-.0123456789");
                if (length > 0 && random() % 15 == 0)
                    text.replace(at, length, Absurd[random() % std::size(Absurd)]);
            }
            assets.Add(path, text);
        }

        // Removes the previous round's objects; otherwise Get could find the old chef instead of
        // the new one.
        SceneManager::Clear();
        Open();
        for (const char* parameter : {"Run", "Cut"})
        {
            Get<Animator>("Chef").SetBool(parameter, true);
            Get<CharacterController>("Chef").Move({2, 0, 0});
            Play(0.5);
        }
        // Broken sizes and positions may do their harm only when drawn, so the picture is made as
        // well.
        screen->Draw();
    }
}

} // namespace
} // namespace brigade
