/*
 * Renders small scenes with the image effects and checks single pixels of the captured picture.
 * MakeCamera puts the effect under test on the main camera, MakeSquare adds something bright to
 * work on, and Beside reads a pixel relative to the middle. The square reaches 18 pixels to either
 * side, so 16 lies just inside its edge and 20 just outside, which is where most effects show.
 */
#include "frontend/ComponentClasses.h"
#include "frontend/effects/UPostProccessing.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshRenderer.h"
#include "support/ScreenTest.h"

#include <string>

namespace brigade
{
namespace
{

/// The front end's effects with the sample's shaders. The camera sees 18 pixels to the unit, on slate.
class ImageEffects : public ScreenTest
{
protected:
    // Slate is the camera's background #336699: 0x33 is 51, and 51 / 255 = 0.2. Change both
    // together.
    static constexpr Color Slate{0.2f, 0.4f, 0.6f, 1}, Paper{1, 1, 1, 1};

    ImageEffects()
    {
        // Must come before a scene is made, since the blueprints name these components as text.
        RegisterFrontendComponents();
        assets.AddFolder(BRIGADE_SAMPLE_ASSETS);
    }

    // The members are pasted in front of "Camera", so they must end with a comma or be empty.
    static SceneObject& MakeCamera(const std::string& members)
    {
        return Make(R"({"position": [0, 0, -10], )" + members +
                    R"("Camera": {"isMain": true, "isOrthographic": true, "backgroundColor": "#336699"}})");
    }

    /// A white square, 36 pixels wide, in the middle.
    static SceneObject& MakeSquare() { return Make(R"({"shapes": [{"quad": 2}], "material": {"shader": "Unlit"}})"); }

    /// So many pixels from the middle of the picture.
    Color Beside(int x, int y = 0) { return screen->Capture().GetPixel(160 + x, 90 + y); }

    /// A lookup table that turns (r, g, b) into (b, r, g).
    static std::shared_ptr<Texture> RotatingLut()
    {
        // Sixteen tiles of 16 by 16 side by side: the tile stands for blue, x for red and y for
        // green, counted down from full green in row 0. Slate (0.2, 0.4, 0.6) therefore comes out
        // as (0.6, 0.2, 0.4).
        auto lut = std::make_shared<Texture>(256, 16);
        for (int tile = 0; tile < 16; ++tile)
            for (int x = 0; x < 16; ++x)
                for (int y = 0; y < 16; ++y)
                    lut->SetPixel(16 * tile + x, y, {tile / 15.0f, x / 15.0f, (15 - y) / 15.0f, 1});
        return lut;
    }
};

TEST_F(ImageEffects, PostProcessingGradesTheColours)
{
    using Post = UPostProccessing;
    // Contrast 0.5 stretches the distance from 0.5 by half: 0.2 becomes 0.5 - 0.3 * 1.5 = 0.05.
    // Brightness 0.4 adds 0.2 to each channel, and saturation -1 leaves one grey. Half the
    // LutAmount lands midway between slate and the rotated colour. With the LUT switched on but no
    // texture set, the picture must stay as it was.
    const struct
    {
        const char* settings;
        bool hasLut;
        Color expected;
    } cases[] = {
        {R"("ImageFiltering": true)", false, Slate},
        {R"("ImageFiltering": true, "Contrast": 0.5)", false, {0.05f, 0.35f, 0.65f, 1}},
        {R"("ImageFiltering": true, "Brightness": 0.4)", false, {0.4f, 0.6f, 0.8f, 1}},
        {R"("ImageFiltering": true, "Saturation": -1)", false, {0.36f, 0.36f, 0.36f, 1}},
        {R"("LUT": true, "LutAmount": 1)", true, {0.6f, 0.2f, 0.4f, 1}},
        {R"("LUT": true, "LutAmount": 0.5, "LutDimension": 3)", true, {0.4f, 0.3f, 0.5f, 1}},
        {R"("LUT": true, "LutAmount": 1)", false, Slate},
        {R"("LUT": true, "LutAmount": 1, "LutDimension": 3)", false, Slate},
    };
    for (const auto& [settings, hasLut, expected] : cases)
    {
        SceneObject& camera =
            MakeCamera(R"("UPostProccessing": {"material": {"shader": "Shader/@shader/PostProcessing.shader"}, )" +
                       std::string(settings) + "},");
        camera.GetComponent<Post>()->SourceLut = hasLut ? RotatingLut() : nullptr;
        Run();
        EXPECT_THAT(Beside(0), IsColor(expected)) << settings;
        // The next row makes a main camera of its own, and this one must not remain beside it.
        camera.Destroy();
    }
}

TEST_F(ImageEffects, PostProcessingSpreadsTheLight)
{
    auto& post = *MakeCamera(R"("UPostProccessing": {"material": {"shader": "Shader/@shader/PostProcessing.shader"},
                                                     "BlurAmount": 0.3, "BloomThreshold": 0.6, "Offset": 6},)")
                      .GetComponent<UPostProccessing>();
    MakeSquare();
    Run();

    // Blur carries light over the edge: the inside falls below 0.9, and the outside rises above
    // slate's red of 0.2.
    post.Blur = true;
    EXPECT_LT(Beside(16).r, 0.9);
    EXPECT_GT(Beside(20).r, 0.3);

    // Only what is brighter than the threshold glows.
    post.Bloom = true;
    // Blur is still on here, yet the inside is full white again. Slate's strongest channel is 0.6,
    // no brighter than the threshold, so far from the square nothing changes.
    EXPECT_THAT(Beside(16), IsColor(Paper));
    EXPECT_GT(Beside(20).r, 0.25);
    EXPECT_THAT(Beside(100), IsColor(Slate));

    post.Blur = post.Bloom = false;
    post.ChromaticAberration = post.Vignette = true;
    // Red and blue are shifted in opposite directions: two pixels outside the square, its red
    // shows on the right and its blue on the left. The vignette darkens only towards the corners
    // and is checked there.
    EXPECT_THAT(Beside(20), IsColor({1, Slate.g, Slate.b, 1}));
    EXPECT_THAT(Beside(-20), IsColor({Slate.r, Slate.g, 1, 1}));
    EXPECT_LT(Beside(155, 85).b, 0.1);
}

// Two equal squares, of which only the one on the BuildingOutline layer may get a green rim.
TEST_F(ImageEffects, OnlyWhatIsOnItsLayerIsOutlined)
{
    MakeCamera(R"("children": [{"name": "Mask", "Camera": {"enabled": false}}],
                  "OutlinePostEffect": {"MainCamera": "", "MaskCamera": "Mask", "DrawSimple": "Shader/@shader/Flat.shader",
                                        "PostMaterial": {"shader": "Shader/@shader/Outline.shader"}},)");
    MakeSquare();
    Make(
        R"({"position": [4, 0, 0], "layer": "BuildingOutline", "shapes": [{"quad": 2}], "material": {"shader": "Unlit"}})");
    // Four units are 72 pixels, so this square ends at 90 and pixel 91 is its rim. Its middle
    // stays white, and the plain square has slate right beside its edge.
    EXPECT_THAT(Beside(72 + 19), IsColor({0, 1, 0, 1}));
    EXPECT_THAT(Beside(72), IsColor(Paper));
    EXPECT_THAT(Beside(19), IsColor(Slate));
}

// The clip moves the value from 0 to 0.5, half a texture width or 4 of the 8 texels, so red and
// blue must change places.
TEST_F(ImageEffects, AClipScrollsTheSecondMaterial)
{
    const auto stripes = std::make_shared<Texture>(8, 1);
    for (int x = 0; x < 8; ++x)
        stripes->SetPixel(x, 0, x < 4 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1});
    stripes->Apply();
    MakeCamera("");
    SceneObject& belt =
        Make(R"({"shapes": [{"quad": 2}], "materials": [{"shader": "Unlit"}, {"shader": "Unlit"}], "UVAnim": {},
        "Animator": {"controller": {"states": {"Run": {"length": 1, "tracks": {"": {"value": [[0, 0], [1, 0.5]]}}}}}}})");
    belt.GetComponent<MeshRenderer>()->SharedMaterials()[1]->SetMainTexture(stripes);
    const Color left = Beside(-9), right = Beside(9);
    // If both sides had the same colour, the exchange below would prove nothing.
    ASSERT_NE(left, right);
    Run(6);
    EXPECT_THAT(Beside(-9), IsColor(right));
    EXPECT_THAT(Beside(9), IsColor(left));
}

} // namespace
} // namespace brigade
