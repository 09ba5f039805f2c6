/*
 * Lays out interface elements from JSON on a canvas measured in pixels, sends SDL events through
 * the same queue as real input, and reads back pixels, clicks and text. An event takes effect in
 * two steps, polling and then a frame, and several tests depend on what falls between them. The
 * picture counts y from the bottom, while SDL and ImGui count from the top. Input, gestures and
 * the event system keep static state, which the fixture resets after each test.
 */
#include "core/Clock.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Input.h"
#include "platform/input/Lifecycle.h"
#include "platform/render/Camera.h"
#include "platform/render/Sprite.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/Utf8.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Gestures.h"
#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "platform/ui/RawImage.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/InputField.h"
#include "screen/DebugWindow.h"
#include "support/ScreenTest.h"

#include <SDL.h>
#include <imgui.h>

#include <cstring>
#include <utility>

namespace brigade
{
namespace
{

constexpr Color Black{0, 0, 0, 1}, White{1, 1, 1, 1}, Red{1, 0, 0, 1}, Green{0, 1, 0, 1};

class UiOnScreen : public ScreenTest
{
protected:
    ~UiOnScreen() override
    {
        Input::Reset();
        Input::TouchSupported = false;
        Gestures::Reset();
        EventSystem::Reset();
    }

    /// Makes a canvas whose units are pixels, of elements that are separated by commas.
    static void Show(const std::string& elements)
    {
        Make(R"({"anchor": "fill", "Canvas": {"referenceResolution": 0}, "children": [)" + elements + "]}");
        Run();
    }

    template <class T>
    static T& Get(std::string_view name)
    {
        // The name must be in the scene and carry the component, as neither result is checked.
        return *SceneManager::Find(name)->GetComponent<T>();
    }

    /// How many pixels between two columns have that colour.
    int Count(Color color, int left = 0, int right = 320) const
    {
        const Texture picture = screen->Capture();
        int count = 0;
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = left; x < right; ++x)
                count += picture.Pixels()[y * picture.Width() + x] == Color32::Of(color);
        return count;
    }

    /// An event of the system, and a frame.
    template <class Event>
    void Send(const Event& event)
    {
        // SDL_Event is a union, so copying the smaller event to its start fills in the type and
        // the fields that belong to it, and the rest stays zero. SDL copies the event again when
        // it is pushed.
        SDL_Event whole{};
        std::memcpy(&whole, &event, sizeof event);
        SDL_PushEvent(&whole);
        screen->PollEvents();
        Run();
    }

    static SDL_WindowEvent WindowEvent(SDL_WindowEventID what)
    {
        return {SDL_WINDOWEVENT, 0, 0, static_cast<Uint8>(what), 0, 0, 0, 0, 0};
    }

    // Places are pixels from the top left. The last argument tells a real mouse, 0, from the mouse
    // events that SDL makes up out of touches.
    void Mouse(Uint32 type, int x, int y, Uint32 which = 0)
    {
        Send(SDL_MouseButtonEvent{type, 0, 0, which, SDL_BUTTON_LEFT, 0, 1, 0, x, y});
    }

    // Places are fractions of the window, as SDL gives them for touches: (0.1, 0.1) is pixel (32,
    // 18).
    void Finger(Uint32 type, SDL_FingerID finger, float x, float y)
    {
        Send(SDL_TouchFingerEvent{type, 0, 1, finger, x, y, 0, 0, 1, 0});
    }
};

TEST_F(UiOnScreen, ShapesAreRoundedBorderedFilledFadedAndClipped)
{
    assets.Add("Gray.mat", R"({"keywords": ["GRAY"]})");
    Show(R"(
        {"anchor": "bottomLeft", "size": 80, "Image": {"color": "#FF0000", "radius": 30, "border": 4}},
        {"anchor": "bottom", "size": 80, "Image": {"fillMethod": "radial", "fillAmount": 0.25}},
        {"anchor": "bottomRight", "size": 80, "CanvasGroup": {"alpha": 0.5}, "children": [{"Image": {"fillAmount": 0.5}}]},
        {"anchor": "topLeft", "size": 40, "Mask": {}, "children": [{"size": 90, "Image": {"color": "#00FF00"}}]},
        {"anchor": "topRight", "size": 40, "Image": {"color": "#00FF00", "material": "Gray.mat"}})");
    const Texture picture = screen->Capture();
    // Two neighbours on either side of an edge show where it runs. The mask covers 40 by 40 in the
    // top left corner, so (39, 140) is its last pixel and (40, 140) and (39, 139) are just
    // outside. The radial quarter starts at the top and runs clockwise, leaving only the upper
    // right. Green turned gray is 0.587, its weight in brightness.
    const struct
    {
        int x, y;
        Color color;
    } cases[] = {{40, 40, Red},    {40, 1, White},   {3, 3, Black},    {180, 60, White},
                 {140, 60, Black}, {180, 20, Black}, {290, 40, Black}, {270, 40, {0.5f, 0.5f, 0.5f}},
                 {39, 140, Green}, {40, 140, Black}, {39, 139, Black}, {300, 160, {0.587f, 0.587f, 0.587f}}};
    for (const auto& [x, y, color] : cases)
        EXPECT_THAT(picture.GetPixel(x, y), IsColor(color)) << x << ", " << y;
}

// The same elements go through both ways of drawing and must agree at each pixel. The software way
// needs several calls, the other a single one for shapes, shadow and text together.
TEST_F(UiOnScreen, AGraphicsCardDrawsTheSameInOneCall)
{
    Show(R"({"anchor": "left", "size": 80, "Image": {"color": "#FF0000", "radius": 30, "border": 4, "shadow": 8}},
            {"size": 90, "Label": {"text": "Soup", "size": 40, "outline": 2}},
            {"anchor": "right", "size": 80, "Image": {"fillMethod": "radial", "fillAmount": 0.7}})");
    Device::Current().hasSoftwareGraphics = true;
    const Texture picture = screen->Capture();
    EXPECT_GT(screen->DrawCalls(), 1);
    Device::Current().hasSoftwareGraphics = false;
    const Texture again = screen->Capture();
    EXPECT_EQ(screen->DrawCalls(), 1);
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            ASSERT_THAT(again.GetPixel(x, y), IsColor(picture.GetPixel(x, y))) << x << ", " << y;
}

TEST_F(UiOnScreen, EachImageShowsItsOwnSpriteUpright)
{
    Show(R"({"name": "A", "anchor": "left", "size": 80, "Image": {}}, {"name": "B", "size": 80, "Image": {}})");
    for (const auto& [name, top] : {std::pair("A", Red), std::pair("B", Green)})
    {
        Sprite& sprite = *(Get<Image>(name).sprite = std::make_shared<Sprite>(1, 2));
        // Row 1 is the upper one. Its colour must appear in the upper half of the image and the
        // unset row stay dark, which a sprite drawn upside down would reverse. Both sprites
        // differ, so neither image may use the other's.
        sprite.SetPixel(0, 1, top);
        sprite.Apply();
    }
    const Texture picture = screen->Capture();
    EXPECT_THAT(picture.GetPixel(40, 120), IsColor(Red));
    EXPECT_THAT(picture.GetPixel(160, 120), IsColor(Green));
    EXPECT_THAT(picture.GetPixel(160, 60), IsColor(Black));
}

TEST_F(UiOnScreen, ARawImageShowsWhatACameraSeesOverWhatIsBehind)
{
    Make(R"({"name": "Eye", "position": [0, 0, -5], "Camera": {}})");
    Make(R"({"position": [0, 1.5, 0], "WorldLabel": {"text": "H", "color": "#00FF00", "fontSize": 300}})");
    Show(R"({"Image": {"color": "#FF0000"}}, {"name": "It", "anchor": "left", "size": 128, "RawImage": {}})");
    // The camera draws into the very texture that the image shows, so it has to be done before the
    // canvas is drawn.
    Get<RawImage>("It").texture = Get<Camera>("Eye").targetTexture = std::make_shared<RenderTexture>(128, 128);
    EXPECT_GT(Count(Green, 0, 128), 200);
    // The left 128 columns hold 23040 pixels, and the raw image covers 16384 of them. More than
    // 20480 must be red, so the background shows through wherever the camera saw nothing.
    EXPECT_GT(Count(Red, 0, 128), 128 * 160);
}

TEST_F(UiOnScreen, GlyphsOfEveryScriptReachTheScreenWithTheirOutlines)
{
    Show(R"({"name": "It", "Label": {"fontSize": 80, "outline": 0.05, "outlineColor": "#FF0000"}})");
    EXPECT_EQ(Count(White), 0);
    // Latin, Chinese, and Thai with marks stacked above the letter. The text changes on a label
    // that has already been drawn, so new glyphs must arrive by the next capture. Columns 0 to 99
    // stay black: nothing strays out of place.
    for (const char* text : {"Q", "汤", "น้ำ"})
    {
        Get<Label>("It").text = text;
        EXPECT_GT(Count(White, 110, 210), 500) << text;
        EXPECT_GT(Count(Red, 110, 210), 500) << text;
        EXPECT_EQ(Count(Black, 0, 100), 100 * 180) << text;
    }
}

// The left label gets its outline from two material properties. The other material only sets a
// keyword, so no outline may appear, and none in white on either.
TEST_F(UiOnScreen, OnlyAMaterialThatSaysSoOutlinesALabel)
{
    Show(R"({"anchor": "left", "size": 160, "Label": {"text": "H", "fontSize": 80, "color": "#00FF00",
                 "material": {"_OutlineWidth": 0.1, "_OutlineColor": "#FF0000"}}},
            {"anchor": "right", "size": 160, "Label": {"text": "H", "fontSize": 80, "color": "#00FF00",
                 "material": {"keywords": ["GRAY"]}}})");
    EXPECT_GT(Count(Red, 0, 160), 1000);
    EXPECT_EQ(Count(White), 0);
}

TEST_F(UiOnScreen, MoreGlyphsThanTheAtlasHoldsAreAllDrawnRight)
{
    Show(R"({"name": "First", "anchor": "left", "size": 100, "Label": {"text": "汤", "fontSize": 80}},
            {"name": "Many", "anchor": "right", "size": [200, 180], "Label": {"alignment": "top"}})");
    // The ink of one glyph drawn early on serves as the measure: if its place in the atlas were
    // reused while it is still shown, this number would change.
    const int ink = Count(White, 0, 100);
    const GlyphAtlas& atlas = GlyphAtlas::Instance();
    const int placed = atlas.Version();
    auto& many = Get<Label>("Many");
    for (char32_t character = 0x5000; character < 0x5000 + 1400; ++character)
        Utf8::Append(many.text, character);
    screen->Capture();
    // The version rises as the atlas changes. At the default size most of the 1400 characters run
    // out of the label, and those must not be placed.
    EXPECT_LT(atlas.Version() - placed, 100) << "what is out of sight takes no room";

    // At size 4 about 50 characters fit into a row of 200 pixels, so the whole text needs some 28
    // rows and comes into sight at once.
    many.fontSize = 4;
    EXPECT_NEAR(Count(White, 0, 100), ink, 5);
    const int settled = atlas.Version();
    screen->Capture();
    // Drawing the same again must change nothing; otherwise glyphs would push each other out in
    // each frame.
    EXPECT_EQ(atlas.Version(), settled);
}

TEST_F(UiOnScreen, ADebugWindowKeepsItsClicksAndTypingFromTheGame)
{
    struct Form : DebugWindow
    {
        char text[32] = "";

        void OnGUI() override
        {
            ImGui::SetNextWindowPos({0, 0});
            ImGui::SetNextWindowSize({160, 90});
            ImGui::Begin("Form", nullptr, ImGuiWindowFlags_NoTitleBar);
            ImGui::InputText("名字", text, sizeof text);
            ImGui::End();
        }
    } form;
    Show(R"({"name": "It", "Graphic": {}, "Button": {}})");
    int clicks = 0;
    Get<Button>("It").onClick.AddListener([&] { ++clicks; });
    const auto click = [&](int x, int y)
    {
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        {
            // ImGui works out in its own frame whether it wants the mouse, and it must see the
            // press and the release in separate frames. A drawn frame before each event gives it
            // both.
            screen->Draw();
            Mouse(type, x, y);
        }
        screen->Draw();
    };
    click(300, 170);
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(SDL_IsTextInputActive()) << "a phone would show its keyboard";

    click(30, 18);
    Send(SDL_TextInputEvent{SDL_TEXTINPUT, 0, 0, "番茄"});
    EXPECT_TRUE(SDL_IsTextInputActive());
    EXPECT_TRUE(Input::Events().empty());
    // The typed text waits until ImGui's next frame, so the field is still empty before this.
    screen->Draw();
    EXPECT_STREQ(form.text, "番茄");
    EXPECT_EQ(clicks, 1);

    // Fingers do not hover.
    for (const float place : {0.9f, 0.4f})
        for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP})
            Finger(type, 1, place, place);
    EXPECT_EQ(clicks, 2);
}

// The box stands between the camera and the label and begins at x = 0, the middle of the picture.
// It hides the second H and leaves the first.
TEST_F(UiOnScreen, AWorldLabelHidesBehindWhatIsNearer)
{
    Make(R"({"position": [0, 0, -5], "Camera": {}})");
    Make(R"({"WorldLabel": {"text": "<color=#00FF00>H H</color>", "fontSize": 300}})");
    Make(R"({"position": [2, 0, -1], "shapes": [{"box": [4, 6, 0.2]}]})");
    EXPECT_GT(Count(Green, 0, 160), 300);
    EXPECT_EQ(Count(Green, 160, 320), 0);
}

TEST_F(UiOnScreen, TheMouseAndFingersPressButtons)
{
    Show(R"({"name": "It", "anchor": "topLeft", "size": 40, "Image": {}, "Button": {"pressedColor": "#FF0000"}})");
    int clicks = 0;
    Get<Button>("It").onClick.AddListener([&] { ++clicks; });
    Mouse(SDL_MOUSEBUTTONDOWN, 39, 39);
    // The button ends at pixel 39, so the press on its last pixel counts, and the pressed colour
    // fills all 1600 pixels.
    EXPECT_EQ(Count(Red), 40 * 40);
    Mouse(SDL_MOUSEBUTTONUP, 0, 0);
    EXPECT_EQ(clicks, 1);

    Finger(SDL_FINGERDOWN, 777, 0.9f, 0.9f);
    Finger(SDL_FINGERDOWN, 555, 0.1f, 0.1f);
    // SDL also reports a touch as a mouse event. If that were taken as well, one tap would click
    // twice and the count below would be 3.
    Mouse(SDL_MOUSEBUTTONDOWN, 32, 18, SDL_TOUCH_MOUSEID);
    EXPECT_FALSE(EventSystem::IsPointerOverUI(0));
    // Pointers are numbered in the order in which the fingers came down, not by SDL's own ids: 777
    // is pointer 0 and 555 is pointer 1.
    EXPECT_TRUE(EventSystem::IsPointerOverUI(1));
    Mouse(SDL_MOUSEBUTTONUP, 32, 18, SDL_TOUCH_MOUSEID);
    Finger(SDL_FINGERUP, 555, 0.1f, 0.1f);
    EXPECT_EQ(clicks, 2);
}

TEST_F(UiOnScreen, TypingAndPastingReachAFieldWhichScrollsToItsCaret)
{
    Show(R"({"name": "It", "size": [100, 40], "Graphic": {}, "InputField": {},
             "children": [{"name": "Text", "Label": {"alignment": "left"}}]})");
    Mouse(SDL_MOUSEBUTTONDOWN, 160, 90);
    Mouse(SDL_MOUSEBUTTONUP, 160, 90);
    EXPECT_TRUE(SDL_IsTextInputActive());
    Send(SDL_TextInputEvent{SDL_TEXTINPUT, 0, 0, "番茄"});
    SDL_SetClipboardText("                    H");
    Send(SDL_KeyboardEvent{SDL_KEYDOWN, 0, 0, 1, 0, 0, 0, {SDL_SCANCODE_V, SDLK_v, KMOD_LCTRL, 0}});

    EXPECT_EQ(Get<InputField>("It").Text(), "番茄                    H");
    EXPECT_TRUE(Input::GetKeyDown(Key::V));
    // The field spans columns 110 to 210. Twenty blanks push the first two characters out on the
    // left, where they must be clipped, and leave only the H near the right edge.
    EXPECT_EQ(Count(Black, 0, 185), 185 * 180);
    EXPECT_GT(Count(White, 185, 208), 20);
}

// Minimising and entering the background both mean a pause, but listeners hear of it once.
TEST_F(UiOnScreen, TheClientHearsOfPausesAndLowMemory)
{
    Component* const owner = &SceneObject::Create("Boot").GetTransform();
    std::string heard;
    Lifecycle::OnPause.AddListener([&](bool isPaused) { heard += isPaused ? "pause " : "resume "; }, owner);
    Lifecycle::OnLowMemory.AddListener([&] { heard += "low "; }, owner);
    Send(WindowEvent(SDL_WINDOWEVENT_MINIMIZED));
    for (const Uint32 type : {SDL_APP_WILLENTERBACKGROUND, SDL_APP_LOWMEMORY, SDL_APP_DIDENTERFOREGROUND})
        Send(SDL_CommonEvent{type, 0});
    EXPECT_EQ(heard, "pause low resume ");
}

TEST_F(UiOnScreen, AFocusIsLostAfterHalfASecondAndTheClickThatFetchesItPressesNothing)
{
    Show(R"({"name": "It", "anchor": "fill", "Graphic": {}, "Button": {}})");
    int clicks = 0;
    Get<Button>("It").onClick.AddListener([&] { ++clicks; });
    const auto click = [&]
    {
        Mouse(SDL_MOUSEBUTTONDOWN, 160, 90);
        Mouse(SDL_MOUSEBUTTONUP, 160, 90);
    };
    const auto tell = [&](SDL_WindowEventID what) { Send(WindowEvent(what)); };
    // The loss is noticed when events are polled, so a poll follows the frames. Telling an event
    // runs a frame too: 2 here means three frames since the loss, which is still too soon, and 3
    // means four, which is enough.
    const auto hasFocusAfter = [&](int frames)
    {
        Run(frames);
        screen->PollEvents();
        return Lifecycle::HasFocus;
    };

    EXPECT_TRUE(hasFocusAfter(8)) << "what the window never had is not lost";
    tell(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_TRUE(hasFocusAfter(2));
    tell(SDL_WINDOWEVENT_FOCUS_GAINED);
    click();
    EXPECT_EQ(std::exchange(clicks, 0), 1) << "whoever was interrupted for a moment plays on";
    EXPECT_TRUE(hasFocusAfter(8));
    tell(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(hasFocusAfter(3));

    SDL_Event fetched{.window = WindowEvent(SDL_WINDOWEVENT_FOCUS_GAINED)};
    // Pushed without a frame, so the next poll finds the focus and the press together. That click
    // only fetches the window; the one after it counts.
    SDL_PushEvent(&fetched);
    click();
    EXPECT_TRUE(Lifecycle::HasFocus);
    EXPECT_EQ(clicks, 0);
    click();
    EXPECT_EQ(clicks, 1);

    // A slow frame may lie between the two, or some quick ones.
    for (const auto& [frames, seconds] : {std::pair(1, 0.25), std::pair(5, 0.01)})
    {
        tell(SDL_WINDOWEVENT_FOCUS_LOST);
        EXPECT_FALSE(hasFocusAfter(8));
        SDL_PushEvent(&fetched);
        screen->PollEvents();
        // Moves the clock on after the focus has been polled. One step of 0.25 s and five of 0.01
        // s must both still count as the same fetching click.
        for (int frame = 0; frame < frames; ++frame)
            Clock::NextFrame(seconds);
        click();
        EXPECT_EQ(clicks, 1) << frames << " frames";
    }

    // Some desktops tell of the focus just after the click, and not every window manager does at all.
    for (const bool isFinger : {false, true})
    {
        tell(SDL_WINDOWEVENT_FOCUS_LOST);
        EXPECT_FALSE(hasFocusAfter(8));
        const auto press = [&]
        {
            if (!isFinger)
                return click();
            Finger(SDL_FINGERDOWN, 1, 0.5f, 0.5f);
            Finger(SDL_FINGERUP, 1, 0.5f, 0.5f);
        };
        // No focus event comes first, so the press itself has to bring the focus back, and it must
        // not click. The late event then changes nothing.
        press();
        EXPECT_TRUE(Lifecycle::HasFocus);
        tell(SDL_WINDOWEVENT_FOCUS_GAINED);
        // The count goes on through both rounds: the mouse round starts at 1 and ends at 2, and
        // the finger round starts from there.
        EXPECT_EQ(clicks, isFinger ? 2 : 1);
        press();
        EXPECT_EQ(clicks, isFinger ? 3 : 2);
    }
}

TEST_F(UiOnScreen, OnlyAGameThatIsPlayedKeepsTheScreenFromLocking)
{
    const SavedValue neverSleeps(Application::neverSleeps);
    Application::neverSleeps = true;
    const auto mayLock = [&]
    {
        // The setting reaches SDL during polling, so each question has to poll first.
        screen->PollEvents();
        return SDL_IsScreenSaverEnabled() == SDL_TRUE;
    };
    EXPECT_FALSE(mayLock());
    Lifecycle::SetPaused(true);
    EXPECT_TRUE(mayLock());
    Lifecycle::SetPaused(false);
    EXPECT_FALSE(mayLock());
    // A game whose time stands still counts as not being played, just like a paused one.
    Clock::SetTimeScale(0);
    EXPECT_TRUE(mayLock());
}

} // namespace
} // namespace brigade
