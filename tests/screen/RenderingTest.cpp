/*
 * Draws small scenes on a screen and checks single pixels, draw calls and log lines, then feeds
 * the quality governor with made-up frame times and no screen at all. Scenes are JSON texts handed
 * to Make, and the fixture's main camera turns a world point into the pixel to look at. A changed
 * object or setting shows in the next capture, so a test can walk through several states, often
 * building on the one before. Application settings and shader globals outlive a test, hence the
 * saved values and the clearing.
 */
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/render/Camera.h"
#include "platform/render/CameraEffect.h"
#include "platform/render/Graphics.h"
#include "platform/render/Light.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ModelIcon.h"
#include "platform/render/ParticleSystem.h"
#include "platform/render/RenderPipeline.h"
#include "screen/DebugWindow.h"
#include "support/CapturedLog.h"
#include "support/ScreenTest.h"

#include <imgui.h>

#include <functional>
#include <stdexcept>
#include <string>

namespace brigade
{

namespace
{

constexpr Color Black{0, 0, 0, 1}, White{1, 1, 1, 1}, Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

/// A camera looks along +Z at the origin, 18 pixels to the unit, on black.
class Rendering : public ScreenTest
{
protected:
    // Each call captures a new frame, so it sees what changed since the last one, and comparing
    // two points draws twice. The projection is that of the fixture's camera, even when others
    // draw too. In the default view (2, 0, 0) lies 36 pixels right of the middle of the 320 by 180
    // picture, at (196, 90); fractions are cut off.
    Color At(Vector3 point)
    {
        const Vector3 pixel = camera.WorldToScreenPoint(point);
        return screen->Capture().GetPixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    /// An unlit square of 2 by 2, with more members.
    static MeshRenderer& Sheet(const std::string& members)
    {
        // The members are pasted in front of a comma, so they must be at least one whole JSON
        // member, without outer braces.
        return *Make(R"({)" + members + R"(, "shapes": [{"quad": 2}], "material": {"shader": "Unlit"}})")
                    .GetComponent<MeshRenderer>();
    }

    static Color PixelOf(const RenderTexture& source, int x, int y)
    {
        // The copy has the size of the source, so x and y count the target's own pixels.
        Texture pixels(source.Width(), source.Height());
        Graphics::Instance().ReadPixels(&source, pixels);
        return pixels.GetPixel(x, y);
    }

    // Initialised after the ScreenTest base and before the test body, so a test can still change
    // it ahead of its first frame.
    Camera& camera = *Make(R"({"position": [0, 0, -10],
                               "Camera": {"isMain": true, "isOrthographic": true, "backgroundColor": "#000000"}})")
                          .GetComponent<Camera>();
};

// Lets a test write an image effect as a lambda. It must be set before a frame is drawn, as
// calling an empty std::function throws, and what it captures by reference must live as long as
// frames are drawn.
struct ScriptedEffect : CameraEffect
{
    std::function<void(RenderTexture&, RenderTexture&)> draw;
    Texture screenshot{8, 8};

    bool OnRenderImage(RenderTexture& source, RenderTexture& destination) override
    {
        draw(source, destination);
        return true;
    }

    // Comes after the image effects, so the screenshot holds their result and not the bare scene.
    void OnPostRender() override { Graphics::Instance().ReadPixels(nullptr, screenshot); }
};

} // namespace

// Compares two paths to the same pixel: the projection that At computes and the one the meshes are
// drawn with. Perspective and a camera turned about all three axes would show a swapped axis or a
// wrong order of rotations.
TEST_F(Rendering, DrawsWhereTheCameraProjects)
{
    camera.isOrthographic = false;
    camera.GetTransform().SetLocalEulerAngles({10, -15, 5});
    Transform& parent =
        Make(R"({"children": [{"position": [1, 0, 0], "shapes": [{"ball": 0.4, "color": "#FF0000", "glow": 1}]}]})")
            .GetTransform();
    EXPECT_THAT(At({1, 0, 0}), IsColor(Red));

    // The child keeps its local (1, 0, 0), so it moves to (-7, 1, 2) and must be gone from its old
    // place.
    parent.SetLocalPosition({-8, 1, 2});
    EXPECT_THAT(At({1, 0, 0}), IsColor(Black));
    EXPECT_THAT(At({-7, 1, 2}), IsColor(Red));

    parent.GetChild(0)->Object().SetLayer(3);
    // Clears bit 3 alone: the camera still sees the other layers, and the ball vanishes only
    // because it was moved to layer 3.
    camera.cullingMask = ~(1 << 3);
    EXPECT_THAT(At({-7, 1, 2}), IsColor(Black));
}

TEST_F(Rendering, GivesFarThingsFewerSidesAtALowerQuality)
{
    Device::Current().hasSoftwareGraphics = true;
    // Turned so that the eight sides of the low detail reach less far to the right than the twelve.
    Make(R"({"rotation": [0, 22.5, 0], "shapes": [{"disc": [4, 1], "sides": 12, "color": "#FF0000", "glow": 1}]})");
    Make(R"({"position": [0, 2, 0], "shapes": [{"disc": [4, 1], "sides": 4, "color": "#00FF00", "glow": 1}]})");
    // With twelve sides a corner lies 7.5 degrees off the x axis and reaches 4 * cos(7.5°) = 3.97
    // to the right. With eight the nearest is 22.5 degrees off and reaches 3.70. The rim at 3.83
    // lies between them, so its colour tells which mesh was drawn.
    const Vector3 rim{3.83f, 0.5f, 0}, corner{-3.83f, 2.5f, 0};
    EXPECT_THAT(At(rim), IsColor(Red));
    screen->FixQualityLevel(1);
    EXPECT_THAT(At(rim), IsColor(Black));
    EXPECT_THAT(At(corner), IsColor(Green)) << "a square stays one";
    // Brings the disc from 18 to 22.5 pixels per unit without moving it. The full detail returns
    // at the same quality level, so the choice goes by size in the picture and not by distance
    // alone.
    camera.orthographicSize = 4;
    EXPECT_THAT(At(rim), IsColor(Red));
}

// The middle row crosses the left and the right edge of a tilted square. Pixels that are neither
// black nor full red are counted as blended: none at level 2, and at level 1 between one and three
// for each edge, so the edge is smoothed but not blurred.
TEST_F(Rendering, SmoothsEdgesWithoutSamplesAndKeepsThemSharp)
{
    Make(R"({"rotation": [0, 0, 14], "shapes": [{"quad": [5, 5], "color": "#FF0000", "glow": 1}]})");
    constexpr int Row = 90;
    const auto blendedPixels = [&](int level)
    {
        screen->FixQualityLevel(level);
        const Texture picture = screen->Capture();
        int count = 0;
        for (int x = 0; x < picture.Width(); ++x)
        {
            const float red = picture.GetPixel(x, Row).r;
            // Adds 1 for a blended pixel and 0 otherwise; the margins of 0.05 keep rounding from
            // being counted.
            count += red > 0.05f && red < 0.95f;
        }
        return count;
    };
    EXPECT_EQ(blendedPixels(2), 0);
    EXPECT_GE(blendedPixels(1), 2);
    EXPECT_LE(blendedPixels(1), 6);
}

// A scale of -1 on one axis reverses the winding of the triangles. If culling did not take that
// into account, the near faces would be dropped and one would look into the box.
TEST_F(Rendering, ShowsTheOutsideOfMirroredMeshes)
{
    // From within, the green core would be seen.
    const std::string shapes =
        R"("shapes": [{"box": 2, "color": "#FF0000", "glow": 1}, {"ball": 0.5, "color": "#00FF00", "glow": 1}])";
    Make(R"({"position": [-3, 0, 0], )" + shapes + "}");
    Make(R"({"position": [3, 0, 0], "scale": [-1, 1, 1], )" + shapes + "}");
    EXPECT_THAT(At({-3, 0, 0}), IsColor(Red));
    EXPECT_THAT(At({3, 0, 0}), IsColor(Red));
}

// The objects differ only in their tint, which must travel with each instance for both to share a
// call. The box at the origin has no colour of its own and takes the object's; the one above stays
// green in both.
TEST_F(Rendering, DrawsEqualMeshesInOneCallAndTintsOnlyWhatHasNoColor)
{
    const std::string shapes =
        R"("shapes": [{"box": 1, "glow": 1}, {"box": 1, "position": [0, 2, 0], "color": "#00FF00", "glow": 1}])";
    Make(R"({"position": [-3, 0, 0], "color": "#FF0000", )" + shapes + "}");
    SceneObject& blue = Make(R"({"color": "#0000FF", )" + shapes + "}");
    EXPECT_THAT(At({-3, 0, 0}), IsColor(Red));
    EXPECT_THAT(At({0, 0, 0}), IsColor(Blue));
    EXPECT_THAT(At({0, 2, 0}), IsColor(Green));
    EXPECT_EQ(screen->DrawCalls(), 2) << "the meshes, and the copy to the window";

    // With _Cover at 1 the object's colour also replaces a shape's own colour. The block belongs
    // to one renderer, so the green box of the other object must stay as it is.
    blue.GetComponent<Renderer>()->PropertyBlock().SetFloat("_Cover", 1);
    EXPECT_THAT(At({0, 2, 0}), IsColor(Blue));
    EXPECT_THAT(At({-3, 2, 0}), IsColor(Green));
}

// The red sheet is nearer to the camera, so it goes over the blue one: half of red plus half of
// blue gives (0.5, 0, 0.5).
TEST_F(Rendering, BlendsFromBackToFrontUnlessOrdered)
{
    Sheet(R"("position": [0, 0, -1], "color": [1, 0, 0, 0.5])");
    MeshRenderer& back = Sheet(R"("color": "#0000FF")");
    EXPECT_THAT(At({}), IsColor({0.5f, 0, 0.5f, 1}));

    // One place later in the queue outweighs the distance, and the farther sheet is drawn last. It
    // can cover the nearer one only because blended sheets leave no depth behind.
    back.OwnMaterial()->renderQueue = 3001;
    EXPECT_THAT(At({}), IsColor(Blue));
    // Still drawn last, blue is now added to the half red that lies on black: (0.5, 0, 0) + (0, 0,
    // 1).
    back.OwnMaterial()->SetShader(Shader::Find("Additive"));
    EXPECT_THAT(At({}), IsColor({0.5f, 0, 1, 1}));
}

// The small ball stands in front of the large one. At x = 0.65 its own outline would fall on the
// large ball, but the place must stay green, as it lies inside the common silhouette. Beyond the
// large ball the line covers 2.13 and has ended before 2.5.
TEST_F(Rendering, OutlinesOnlyTheSilhouette)
{
    SceneObject& pot = Make(R"({"material": {"shader": "Outline", "_OutlineWidth": 0.3, "_Glow": 1},
                                "shapes": [{"ball": 2, "color": "#00FF00"}, {"ball": 0.5, "position": [0, 0, -2], "color": "#00FF00"}]})");
    pot.GetComponent<Renderer>()->PropertyBlock().SetColor("_OutlineColor", Red);
    EXPECT_THAT(At({2.13f, 0, 0}), IsColor(Red));
    EXPECT_THAT(At({0.65f, 0, 0}), IsColor(Green, 0.1f));
    EXPECT_THAT(At({2.5f, 0, 0}), IsColor(Black));

    // A material need not state a width.
    camera.orthographicSize = 0.25f;
    // The view is now half a unit high, 360 pixels to the unit, and centred on the ball's edge at
    // x = 2. The checked point is 9 pixels outside it, so the shader's default width must be above
    // zero. The red still comes from the property block, which outlasts the change of material.
    camera.GetTransform().SetPosition({2, 0, -10});
    pot.GetComponent<Renderer>()->SetSharedMaterial(std::make_shared<Material>(Shader::Find("Outline")));
    EXPECT_THAT(At({2.025f, 0, 0}), IsColor(Red));
}

// Textures and meshes are changed after they have been drawn, so a copy kept from an earlier frame
// would show at once as the old colour or shape.
TEST_F(Rendering, FollowsChangesOfTexturesAndMeshes)
{
    const auto texture = std::make_shared<Texture>(16, 16);
    // Rows 0 to 7 become red and rows 8 to 15 green, with row 0 at the bottom.
    for (int i = 0; i < 256; ++i)
        texture->SetPixel(i % 16, i / 16, i < 128 ? Red : Green);
    MeshRenderer& sheet = Sheet(R"("scale": 2)");
    sheet.OwnMaterial()->SetMainTexture(texture);
    EXPECT_THAT(At({0, -1, 0}), IsColor(Red));
    // The sheet reaches from -2 to 2, so y = -1 reads the texture at 0.25, in the red half. The
    // offset makes it 1.75, which repeats to 0.75 and lands in the green half.
    sheet.OwnMaterial()->SetTextureOffset("_MainTex", {0, 1.5f});
    EXPECT_THAT(At({0, -1, 0}), IsColor(Green));

    std::ranges::fill(texture->Pixels(), Color32::Of(Blue));
    // Pixels() is written directly, and Apply is what hands the new content on to the drawing.
    texture->Apply();
    EXPECT_THAT(At({0, -1, 0}), IsColor(Blue));

    for (const float x : {2.0f, -3.0f})
    {
        sheet.OwnMesh()->SetVertices(std::vector<Vector3>{{x, 0, 0}, {x + 1, 0, 0}, {x, 1, 0}});
        // Index 7 points past the three vertices. That triangle must be left out without taking
        // the valid one with it. The new vertices bring no texture coordinates, which does not
        // matter on a texture that is blue throughout.
        sheet.OwnMesh()->SetTriangles(std::vector{0, 1, 2, 0, 1, 7});
        EXPECT_THAT(At({2 * x + 0.5f, 0.5f, 0}), IsColor(Blue));
        EXPECT_THAT(At({0, -1, 0}), IsColor(Black));
    }
}

// At 45 degrees a ball 3 in front of the wall throws its shadow 3 to the side: from -4 to -1, from
// 0 to 3, and to -3 once the sun is turned the other way. Each step changes one thing that the
// cached shadow map depends on.
TEST_F(Rendering, KeepsShadowsTrueThroughTheCache)
{
    // The sun shines along the view, turned a little: shadows fall on the wall 3 to the right of their casters.
    Light& sun = *Make(R"({"rotation": [0, 45, 0], "Light": {"floorShade": 0}})").GetComponent<Light>();
    Make(R"({"shapes": [{"box": [18, 10, 0.1]}]})");
    SceneObject& caster = Make(R"({"position": [-4, 0, -3], "shapes": [{"ball": 1}]})");
    // Compares with the same column of the wall 4 higher, which no shadow reaches, so the general
    // brightness does not matter.
    const auto isShaded = [&](float x) { return At({x, 0, 0}).r < At({x, 4, 0}).r - 0.1f; };

    for (int frame = 0; frame < 3; ++frame)
        EXPECT_TRUE(isShaded(-1));
    // Three calls leave room for the wall, the ball and the copy to the window, and none for a
    // shadow map.
    EXPECT_EQ(screen->DrawCalls(), 3) << "what stands still is not drawn into the shadow map again";

    caster.GetTransform().SetLocalPosition({0, 0, -3});
    EXPECT_FALSE(isShaded(-1));
    EXPECT_TRUE(isShaded(3));

    // A long rest must neither refresh the map now and then nor keep it from following the sun
    // afterwards.
    for (int frame = 0; frame < 130; ++frame)
        screen->Draw();
    EXPECT_EQ(screen->DrawCalls(), 3);
    sun.GetTransform().SetLocalEulerAngles({0, -45, 0});
    EXPECT_TRUE(isShaded(-3));
    caster.SetActive(false);
    EXPECT_FALSE(isShaded(-3));
    // The shadow has to be possible again, or the last check would pass because the caster is
    // hidden and not because shadows are off.
    caster.SetActive(true);
    sun.shadows = LightShadows::None;
    EXPECT_FALSE(isShaded(-3));
}

// The target shows 4 units on 16 pixels, so the sheet of 2 by 2 covers the middle 8 by 8: pixel
// (8, 8) is on it and (1, 1) beside it.
TEST_F(Rendering, DrawsIntoTargetsWithOwnOrReplacedShaders)
{
    Sheet(R"("position": [0, 0, 2.5], "color": [1, 0, 0, 0.5])");
    Camera& second =
        *Make(R"({"Camera": {"isOrthographic": true, "orthographicSize": 2, "nearClipPlane": 0, "farClipPlane": 10,
                                          "targetTexture": {"width": 16, "height": 16}}})")
             .GetComponent<Camera>();
    const RenderTexture& target = *second.targetTexture;
    screen->Draw();
    EXPECT_THAT(PixelOf(target, 8, 8), IsColor({1, 0, 0, 0.5f}));
    EXPECT_EQ(PixelOf(target, 1, 1).a, 0);

    second.SetEnabled(false);
    // A disabled camera still draws when asked directly. The sheet is 2.5 away in a range from 0
    // to 10, which the depth shader shows as 0.25.
    second.RenderWithShader(*Shader::Find("Depth"));
    EXPECT_THAT(PixelOf(target, 8, 8), IsColor({0.25f, 0.25f, 0.25f, 1}));

    // Clearing only the depth leaves the colour of the target alone, so the blue put there by hand
    // must survive wherever nothing is drawn.
    second.clearFlags = CameraClearFlags::Depth;
    Graphics::Instance().Clear(second.targetTexture.get(), Blue);
    second.RenderWithShader(*Shader::Find("Flat"));
    EXPECT_THAT(PixelOf(target, 8, 8), IsColor(White));
    EXPECT_THAT(PixelOf(target, 1, 1), IsColor(Blue));
}

// What stands before the first #pass is shared by the passes, which is how the second can use
// _Wash. They are then numbered from 0, and the third fails to compile on purpose.
TEST_F(Rendering, RunsImageEffects)
{
    assets.Add("Grade.shader", R"(uniform vec4 _Wash;
#pass
uniform sampler3D _Table;
uniform float _Amount;
void main()
{
    result = texture(_MainTex, uv);
#ifdef TABLE
    result = mix(result, texture(_Table, result.rgb), _Amount);
#endif
}
#pass blend
void main() { result = _Wash; }
#pass
does not compile)");
    Material material(AssetSource::Load<Shader>("Grade.shader"));
    const auto table = std::make_shared<Texture>(2, 2, 2);
    // The table turns a colour into a place: blue is (0, 0, 1), so it looks up exactly this texel
    // and comes out green.
    table->SetPixel(0, 0, 1, Green);
    material.SetTexture("_Table", table);
    material.SetFloat("_Amount", 1);

    camera.backgroundColor = Blue;
    auto& effect = camera.Object().AddComponent<ScriptedEffect>();
    std::vector<int> passes{0};
    effect.draw = [&](RenderTexture& source, RenderTexture& destination)
    {
        // The list is captured by reference, so a test changes the next frame by assigning to it.
        for (const int pass : passes)
            Graphics::Instance().Blit(source, destination, &material, pass);
    };
    EXPECT_THAT(At({}), IsColor(Blue));
    material.EnableKeyword("TABLE");
    EXPECT_THAT(At({}), IsColor(Green));

    Shader::Globals().SetColor("_Wash", {0.5f, 0, 0, 0.5f});
    passes = {0, 1};
    // The blended pass adds its colour in whole and keeps 1 - alpha of what is there: 0.5 of red,
    // and half of the green from pass 0.
    EXPECT_THAT(At({}), IsColor({0.5f, 0.5f, 0, 1}));
    EXPECT_THAT(effect.screenshot.GetPixel(7, 7), IsColor({0.5f, 0.5f, 0, 1}));
    Shader::Globals().Clear();

    CapturedLog log;
    // A broken pass, tried twice, and a number beyond the last pass must leave the picture as the
    // camera drew it and add one log line in all, not one for each blit.
    passes = {2, 2, 9};
    EXPECT_THAT(At({}), IsColor(Blue));
    EXPECT_EQ(log.lines.size(), 1u);
}

// Settings and levels run in opposite directions: a higher setting is finer, a higher level
// coarser. The level is 2 minus the setting and stops at 0, so setting 3 gives 0 like setting 2.
TEST_F(Rendering, IsNeverFinerThanThePlayerWishes)
{
    const SavedValue quality(Application::qualityLevel);
    for (const auto& [setting, level] : {std::pair(0, 2), {1, 1}, {2, 0}, {3, 0}})
    {
        Application::qualityLevel = setting;
        EXPECT_EQ(screen->QualityLevel(), level) << setting;
    }
    Application::qualityLevel = 1;
    // Setting 1 allows level 1 at best. The coarser of the two wins, here 4.
    screen->FixQualityLevel(4);
    EXPECT_EQ(screen->QualityLevel(), 4) << "a slow machine may still lower it";
}

TEST_F(Rendering, SimpleShadersDrawNoPatterns)
{
    camera.orthographicSize = 0.5f;
    Make(R"({"shapes": [{"box": [8, 8, 0.1], "pattern": "bricks"}]})");
    // Compares the height of a joint with a place 1/7 above it in the same column; a plain wall
    // gives the same brightness at both.
    const auto hasJoints = [&] { return At({0.1f, 2.0f / 7, 0}).r < At({0.1f, 3.0f / 7, 0}).r - 0.01f; };
    EXPECT_TRUE(hasJoints());
    const SavedValue detail(Application::maxShaderLod);
    Application::maxShaderLod = 200;
    EXPECT_FALSE(hasJoints());
}

// Zero means no limit, and a limit above the window's 320 pixels does not enlarge the picture. The
// effect draws nothing and only notes the width of the source it is given.
TEST_F(Rendering, LimitsTheWidthOfThePicture)
{
    const SavedValue limit(Application::maxRenderWidth);
    auto& effect = camera.Object().AddComponent<ScriptedEffect>();
    int width = 0;
    effect.draw = [&](RenderTexture& source, RenderTexture& /*destination*/) { width = source.Width(); };
    for (const auto& [most, expected] : {std::pair(0, 320), {200, 200}, {1000, 320}})
    {
        Application::maxRenderWidth = most;
        screen->Draw();
        EXPECT_EQ(width, expected);
    }
}

// The ball is tiny and far from the origin, yet its icon reaches beyond 1.6 units: the model is
// centred and scaled to fit. The blue comes from the icon, not the model. The corner at (1.8, 1.8)
// is outside the round shape and must be transparent.
TEST_F(Rendering, DrawsIconsOfModelsAsSprites)
{
    assets.Add("Berry.model", R"({"position": [5, 5, 5], "shapes": [{"ball": 0.01, "sides": 16, "glow": 1}]})");
    assets.Add("Berry.icon", R"({"model": "Berry.model", "color": "#0000FF", "size": 400})");
    Make(R"({"SpriteRenderer": {"sprite": "Berry.icon"}})");
    camera.backgroundColor = Red;
    EXPECT_THAT(At({1.6f, 0, 0}), IsColor(Blue));
    EXPECT_THAT(At({1.8f, 1.8f, 0}), IsColor(Red));
}

// A particle of size 6 is a disc of radius 3: (2, 0) is on it, while (2.8, 2.8) is about 3.96 from
// the middle and so outside.
TEST_F(Rendering, DrawsParticlesBehindMeshesAndOverlaysInFront)
{
    auto& particles = SceneObject::Create("Steam").AddComponent<ParticleSystem>();
    particles.size = {6, 6};
    particles.shape = ParticleShape::Disc;
    particles.Emit(1);
    Make(R"({"position": [0, 0, -2], "shapes": [{"ball": 1, "color": "#FF0000", "glow": 1}]})");
    EXPECT_THAT(At({}), IsColor(Red));
    EXPECT_THAT(At({2, 0, 0}), IsColor(White));
    EXPECT_THAT(At({2.8f, 2.8f, 0}), IsColor(Black));

    Make(R"({"position": [0, 50, 0], "Camera": {"isOrthographic": true, "clearFlags": "depth", "depth": 1}})");
    // The ball is 90 away from the second camera, much farther than the red one is from the first.
    // It still comes out in front, because depth is cleared between the cameras and colour is not.
    Make(R"({"position": [0, 50, 90], "shapes": [{"ball": 0.5, "color": "#00FF00", "glow": 1}]})");
    EXPECT_THAT(At({}), IsColor(Green));
    EXPECT_THAT(At({2, 0, 0}), IsColor(White));
}

TEST_F(Rendering, ShowsStandInsAndLogsEachLossOnce)
{
    CapturedLog log;
    // Two copies ask for the same three missing assets, so a loss that is logged for each use
    // would give six lines. The scale of 1e39 is beyond the largest float, about 3.4e38; that
    // child must neither cover the others nor add a line.
    for (int copy = 0; copy < 2; ++copy)
        Make(R"({"children": [{"position": [-3, 0, 0], "scale": 3, "model": "Lost.model"},
                              {"shapes": [{"box": 2}], "material": "Lost.mat"},
                              {"position": [3, 0, 0], "shapes": [{"box": 2}], "material": {"_MainTex": "Lost.png"}},
                              {"scale": 1e39, "shapes": [{"box": 2}]}]})");
    for (const float x : {-3.0f, 0.0f, 3.0f})
        EXPECT_GT(At({x, 0.5f, 0}).g, 0.3f) << x;
    EXPECT_EQ(log.lines.size(), 3u);
}

// With a pipeline plugged in, the sheet in front of the camera is not drawn unless the pipeline
// does it. The plug is declared after the pipeline and so is released before it is destroyed.
TEST_F(Rendering, LetsAPipelineDrawTheFrame)
{
    struct Plain : RenderPipeline
    {
        void Render() override { Graphics::Instance().Clear(nullptr, Red); }
    } pipeline;
    const ScopedPlug<RenderPipeline> plug(pipeline);
    Sheet(R"("color": "#0000FF")");
    EXPECT_THAT(At({}), IsColor(Red));
}

// The window is handed to nobody; that it exists is enough for it to be drawn.
TEST_F(Rendering, HostsDebugWindowsWithChineseGlyphs)
{
    struct Switches : DebugWindow
    {
        bool hasGlyph = false;

        void OnGUI() override
        {
            hasGlyph = ImGui::GetFont()->FindGlyphNoFallback(u'开') != nullptr;
            ImGui::GetForegroundDrawList()->AddRectFilled({0, 0}, {20, 20}, IM_COL32(255, 0, 0, 255));
        }
    } window;
    const Texture picture = screen->Capture();
    EXPECT_TRUE(window.hasGlyph);
    // ImGui counts y from the top and GetPixel from the bottom, so a square at ImGui's origin
    // appears in the upper rows.
    EXPECT_THAT(picture.GetPixel(10, picture.Height() - 10), IsColor(Red));
    EXPECT_THAT(picture.GetPixel(10, 10), IsColor(Black));
}

// The exception leaves a window and a group open. The next frame must begin cleanly all the same,
// which is why one frame is drawn before the picture is taken.
TEST_F(Rendering, DebugWindowsSurviveAnExceptionAndShowOverAPipeline)
{
    struct Faulty : DebugWindow
    {
        void OnGUI() override
        {
            ImGui::GetForegroundDrawList()->AddRectFilled({0, 160}, {20, 180}, IM_COL32(255, 0, 0, 255));
            ImGui::Begin("Faulty");
            ImGui::BeginGroup();
            throw std::runtime_error("burnt");
        }
    } window;
    RenderPipeline pipeline;
    const ScopedPlug<RenderPipeline> plug(pipeline);
    CapturedLog log;
    screen->Draw();
    EXPECT_THAT(screen->Capture().GetPixel(10, 10), IsColor(Red));
    EXPECT_TRUE(log.Has(LogLevel::Error, "burnt"));
}

TEST(QualityGovernor, StepsDownWhileSlowAndUpWhenThereIsTime)
{
    QualityGovernor governor;
    // The governor keeps its state between the runs, so each expectation starts from the level
    // where the last one ended.
    const auto run = [&](int frames, const std::function<double(int)>& seconds)
    {
        for (int frame = 0; frame < frames; ++frame)
            governor.Report(seconds(frame));
        return governor.Level();
    };
    EXPECT_EQ(run(100, [](int frame) { return frame % 5 == 0 ? 1 : 0.02; }), 0) << "spikes do not count";
    // The time depends on the level, as on a real machine: 0.1 s at level 0, 0.05 at level 1, and
    // 0.025 at level 2, where it must settle.
    EXPECT_EQ(run(14, [&](int) { return std::array{0.1, 0.05, 0.025, 0.02, 0.01}[governor.Level()]; }), 2);
    EXPECT_EQ(run(100, [](int) { return 1; }), 4);
    EXPECT_EQ(run(40, [](int) { return 0.005; }), 0);
    for (int frame = 0; frame < 30; ++frame)
        governor.Report(0.005, 2);
    EXPECT_EQ(governor.Level(), 2) << "the best that is allowed";
}

// Starts at the coarsest level and has to climb to 1 and stay there. Level 0 would take more than
// three times as long, and not even one frame may be spent on trying it.
TEST(QualityGovernor, StaysAtTheBestLevelThatFits)
{
    // Of a kitchen without a graphics card.
    constexpr std::array Times{0.086, 0.0251, 0.0214, 0.019, 0.0175};
    QualityGovernor governor(true);
    std::array<int, Times.size()> frames{};
    for (int frame = 0; frame < 1000; ++frame)
    {
        governor.Report(Times[governor.Level()]);
        // Counted after the report, so this is the level that the next frame would be drawn with.
        ++frames[governor.Level()];
    }
    EXPECT_EQ(frames[0], 0) << "seen as a stutter";
    EXPECT_GT(frames[1], 900);
}

// Levels below 3 are too slow here, so a try goes from 3 to 2 and back, which makes two changes.
// More than four in the first 1000 frames means several tries; at most two in the next 1000 means
// no more than one.
TEST(QualityGovernor, TriesAHigherLevelMoreRarelyTheMoreOftenThatFails)
{
    QualityGovernor governor(true);
    EXPECT_EQ(governor.Level(), 4);
    const auto changes = [&](int frames)
    {
        int count = 0;
        for (int frame = 0, level = governor.Level(); frame < frames; ++frame, level = governor.Level())
        {
            governor.Report(governor.Level() < 3 ? 0.04 : 0.01);
            count += governor.Level() != level;
        }
        return count;
    };
    EXPECT_GT(changes(1000), 4);
    EXPECT_LE(changes(1000), 2);

    // A level that lasts ends the caution.
    for (int frame = 0; frame < 5000; ++frame)
        governor.Report(0.01);
    EXPECT_EQ(governor.Level(), 0);
    // The fall from 0 back to 3 takes three single steps, so more than four changes need a fresh
    // try soon after it.
    EXPECT_GT(changes(1000), 4);
}

} // namespace brigade
