/*
 * Exercises camera effects, texture previews, screen captures and the restaurant's scripts, floor,
 * camera and picking on small scenes written as JSON. Graphics calls go to a recorder, so an
 * effect is judged by the order of its passes more than by pixels. Scripted parts report through
 * Lua globals that the tests read back. A frame lasts a quarter of a second, so the counts given
 * to Run are also durations.
 */
#include "frontend/FrontendTest.h"
#include "frontend/effects/CaptureScreenshot.h"
#include "frontend/effects/RTManager.h"
#include "frontend/effects/UPostProccessing.h"
#include "frontend/restaurant/CameraMoveHandler.h"
#include "frontend/restaurant/OutlinePostEffect.h"
#include "frontend/restaurant/RestaurantManager.h"
#include "platform/render/Graphics.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{
namespace
{

/// Notes each blit as the destination's width and the pass.
struct RecordingGraphics : Plugged<Graphics>
{
    void Blit(const Texture&, RenderTexture& destination, const Material* material, int pass) override
    {
        // Without a material only the word copy is noted, which tells nothing of the target's
        // size.
        blits += material ? fmt::format("{}:{} ", destination.Width(), pass) : "copy ";
    }
    void Render(const Camera& camera, const Shader&) override { blits += fmt::format("mask{} ", camera.cullingMask); }
    void ReadPixels(const RenderTexture*, Texture&) override { ++reads; }

    std::string blits;
    int reads = 0;
};

class Scenery : public FrontendTest
{
protected:
    // Empties the record while returning it, so a result holds only what was noted since the last
    // call.
    std::string Draw(CameraEffect& effect)
    {
        RenderTexture source(1920, 1080), destination(1920, 1080);
        effect.OnRenderImage(source, destination);
        return std::exchange(graphics.blits, {});
    }

    RecordingGraphics graphics;
};

TEST_F(Scenery, PostProcessingBlursThroughSmallerTextures)
{
    auto& post = *Show(R"({"UPostProccessing": {"material": {}, "Bloom": true}})").GetComponent<UPostProccessing>();
    // Indexed by NumberOfPasses. One pass goes to half the width; more start at a quarter, halve
    // it further and then double it again, so 5 runs through 480, 240, 120, 240 and 480. At 0 and
    // 6 only the final pass is left.
    const char* const plans[] = {"",
                                 "960:0 ",
                                 "480:2 960:1 ",
                                 "480:2 240:1 480:1 ",
                                 "480:2 240:1 120:1 240:1 ",
                                 "480:2 240:1 120:1 240:1 480:1 ",
                                 ""};
    // The component's own field is the counter and stands at 7 afterwards, which blurs no more
    // than 6 does. The draws below therefore consist of the final pass alone.
    for (post.NumberOfPasses = 0; post.NumberOfPasses <= 6; ++post.NumberOfPasses)
        EXPECT_EQ(Draw(post), plans[post.NumberOfPasses] + std::string("1920:3 "));
    EXPECT_THAT(post.material->Keywords(), testing::ElementsAre("BLOOM"));

    // The strip is 16 tiles of 16 by 16 texels side by side. The white texel at x 35 and y 11 is
    // column 3 of tile 2, in row 4 counted from the opposite edge.
    post.SourceLut = std::make_shared<Texture>(256, 16);
    post.SourceLut->SetPixel(16 * 2 + 3, 15 - 4, {1, 1, 1, 1});
    Run();
    Draw(post);
    EXPECT_NEAR(post.material->GetTexture("_LutTex2D")->GetPixel(16 * 4 + 3, 16 * 1 + 4).r, 0.25, 0.01);
    // Dimension 3 selects pass 4 and a table that keeps the texel at full strength, while the flat
    // table above holds a quarter of it.
    post.LutDimension = 3;
    Run();
    EXPECT_EQ(Draw(post), "1920:4 ");
    EXPECT_EQ(post.material->GetTexture("_LutTex3D")->GetPixel(3, 4, 2).r, 1);
}

TEST_F(Scenery, AnOutlineIsABlurredMaskOverThePicture)
{
    auto& outline = *Show(R"({"Camera": {}, "children": [{"name": "Mask", "Camera": {"enabled": false}}],
        "OutlinePostEffect": {"PostMaterial": {}, "MainCamera": "", "MaskCamera": "Mask"}})")
                         .GetComponent<OutlinePostEffect>();
    EXPECT_EQ(Draw(outline), "");
    outline.DrawSimple = Shader::Find("Flat");
    // The mask has to be drawn before it is blurred, and the copy of the source has to come before
    // pass 1, or it would cover the outline. 1024 is bit 10 of the culling mask.
    EXPECT_EQ(Draw(outline), "mask1024 1920:0 1920:0 copy 1920:1 ");
}

TEST_F(Scenery, APreviewHandsItsModelsBack)
{
    AddResource(10001028, "UI/Stage.model",
                R"({"RTRoot": {}, "children": [{"name": "Eye", "Camera": {"enabled": false}}]})");
    assets.Open();
    Transform& home = Show(R"({"RawImage": {}, "children": [{"name": "A"}, {"name": "B"}]})").GetTransform();
    RawImage& image = *home.GetComponent<RawImage>();
    RTManager previews;
    // With a width of 0 the height of 300 is not used either: the texture gets 1024 rows.
    EXPECT_EQ(previews.CreatRt(SceneManager::Find("A"), 2, 90, &image, 0, 300), 1);
    EXPECT_EQ(Get<Transform>("A").Position(), (Vector3{10, -100.6f, 0}));
    EXPECT_TRUE(Get<Camera>("Eye").Enabled() && Get<Camera>("Eye").targetTexture == image.texture);
    EXPECT_EQ(image.texture->Height(), 1024);

    // Showing B sends A home. The repeated call finds B already on the stage and must not take the
    // stage for B's home, or ReleaseRt could not bring it back.
    previews.ResetRt(1, SceneManager::Find("B"), 1, 0);
    previews.ResetRt(1, SceneManager::Find("B"), 1, 0);
    EXPECT_EQ(Get<Transform>("A").Parent(), &home);
    // Scale and angle are set, not accumulated: two calls leave 2 and 90, not 4 and 180. The scale
    // to restore remains the 1 from before the preview.
    previews.ResetRt(1, SceneManager::Find("B"), 2, 90);
    previews.ResetRt(1, SceneManager::Find("B"), 2, 90);
    EXPECT_EQ(Get<Transform>("B").LocalScale(), (Vector3{2, 2, 2}));
    EXPECT_NEAR(Get<Transform>("B").LocalEulerAngles().y, 90, 0.01);
    previews.ReleaseRt(1);
    EXPECT_EQ(Get<Transform>("B").LocalScale(), (Vector3{1, 1, 1}));
    // Id 1 is released by now, so this call must leave A at home.
    previews.ResetRt(1, SceneManager::Find("A"), 1, 0);
    EXPECT_EQ(home.ChildCount(), 2);
    EXPECT_FALSE(image.Enabled());
    EXPECT_EQ(previews.CreatRt(nullptr, 1, 0, &image, 64, 32), 2);
    EXPECT_EQ(image.texture->Height(), 32);
}

TEST_F(Scenery, ANewCaptureCancelsTheEndOfTheOneBefore)
{
    AddResource(10002100, "UI/Shot.model", R"({"anchor": "fill", "RawImage": {}})");
    StartScripts("calls = '' function CaptureScreenShotOver() calls = calls .. 'o' end function CaptureScreenShotEnd() "
                 "calls = calls .. 'e' end");
    const Transform& layer = *ShowUiRoot().LoadingCanvas();
    // Six frames are 1.5 seconds, too short for the first capture to end. Were its end not
    // cancelled, it would fall into the second round and add another 'e'.
    for (int capture = 0; capture < 2; ++capture, Run(6))
    {
        Lua("CaptureScreenshot.Instance:Init() CaptureScreenshot.Instance:Init()");
        // Init and OnPostRender both run twice per round, yet each round reads the screen once.
        for (int frame = 0; frame < 2; ++frame)
            CaptureScreenshot::Instance()->GetComponent<CameraEffect>()->OnPostRender();
    }
    ASSERT_EQ(layer.ChildCount(), 1);
    EXPECT_EQ(layer.GetChild(0)->GetComponent<RawImage>()->texture->Width(), 1280);
    Run(4);
    EXPECT_EQ(Lua<std::string>("return calls"), "ooe");
    EXPECT_EQ(layer.ChildCount(), 0);
    EXPECT_EQ(graphics.reads, 2);
}

TEST_F(Scenery, TheRestaurantsModuleRunsUntilItIsDestroyed)
{
    // The module checks the manager from the script's side. On a row of three cells the path from
    // x 0 to x 2 has the middle cell second, linked to both neighbours and with the first as its
    // parent. The grid id packs both numbers: 3 * 65536 + 5 = 196613. The last call hides the
    // children that are not listed; the listed Lamp has no node, which does no harm.
    assets.Add("@Lua/manager/restaurant/restaurant_manager.lua.txt", R"(
        local class = {}
        function class.new() return setmetatable({}, {__index = class}) end
        function class:initialize(manager)
            self.time = 0
            local floor = manager:GenerateAStarUtil(3, 1, true)
            for x = 0, 2 do floor:SetNodePassable(x, 0, true) end
            path = floor:FindPath(0, 0, 2, 0)
            assert(path[2] == floor:GetNode(1, 0) and path[2].parentNode == path[1] and #path[2].links == 2)
            assert(manager:GenerateGridUID(3, 5) == 196613)
            assert(#manager:GetComponent('FurnitureBindPos'):GetPointArray('Cha') == 1)
            manager:ControlSceneObjectSubNode(manager.transform, false, 'Cha0,Lamp')
        end
        function class:on_update(seconds) self.time = self.time + seconds lived = self.time end
        function class:on_destroy() ends = (ends or 0) + 1 end
        return class)");
    StartScripts();
    Show(R"({"RestaurantManager": {}, "FurnitureBindPos": {}, "children": [{"name": "Cha0"}, {"name": "Table"}]})");
    Run();
    EXPECT_TRUE(SceneManager::Find("Cha0") && !SceneManager::Find("Table"));
    // Destroyed twice before a frame runs, the module must still hear on_destroy once. The frame
    // after that must not reach on_update, so lived stays at 0.25.
    RestaurantManager::Instance()->Destroy();
    RestaurantManager::Instance()->Destroy();
    Run();
    Lua("assert(lived == 0.25 and ends == 1)");
    // Its cells outlive the floor.
    Lua("collectgarbage() path[2]:SetPassable(false) assert(#path[2].links == 0 and tostring(path[3]) == '(X = 2, Y = "
        "0)')");
}

TEST_F(Scenery, ScriptsHearOfAFloorsCellsAndRewriteThem)
{
    StartScripts();
    Give("restaurant", SceneObject::Create("Restaurant").AddComponent<RestaurantManager>());
    // The unit's listener hears the change to false and is removed before the change back. The
    // heuristic's listener hears the first SetPassable, with the parameter given to AddHeuristic,
    // but not the second, which makes two entries. Cut down to its first link, the cell no longer
    // leads to the last one, so the path is empty.
    Lua(R"(local floor, heard = restaurant:GenerateAStarUtil(3, 1), {}
           for x = 0, 2 do floor:SetNodePassable(x, 0, true) end
           local cell, last = floor:GetNode(1, 0), floor:GetNode(2, 0)
           local function listen(what) table.insert(heard, what or 'unit') end

           local unit = floor:AddUnit(1, 0, true)
           unit:AddIsPassableChange(listen)
           unit.IsPassable = false
           unit:RemoveIsPassableChange(listen)
           unit.IsPassable = true
           cell:AddHeuristic(listen, last)
           cell:SetPassable(true)
           cell:RemoveHeuristic(listen)
           cell:SetPassable(true)
           assert(#heard == 2 and heard[1] == 'unit' and heard[2] == last)
           assert(cell.aStarNodeParam == last and #last.links == 1)

           cell.links = {cell.links[1]}
           assert(#cell.links == 1 and #floor:FindPath(cell, last) == 0)
           cell.aStarCallback:InvokeHeuristic(cell)
           cell.units, cell.parentNode = {}, last
           assert(cell.unitCount == 0 and cell.parentNode == last)
           -- A cell of another floor could end before this one.
           local other = restaurant:GenerateAStarUtil(1, 1):GetNode(0, 0)
           assert(not pcall(function() cell.parentNode = other end)))");
}

TEST_F(Scenery, TheRestaurantsCameraPansAndZoomsWithinItsBounds)
{
    StartScripts();
    SceneObject& rig = Show(R"({"position": [-46, 20, 46], "Camera": {"isMain": true, "fieldOfView": 10},
                                "CameraMoveHandler": {"AblePanMove": true, "AbleZoom": true}})");
    Give("rig", rig);
    Lua("pans = '' rig:GetComponent('CameraMoveHandler').PanMoveAction = function(on) pans = pans .. (on and 1 or 0) "
        "end");
    Drag({640, 360}, {128, 0});
    EXPECT_EQ(Lua<std::string>("return pans"), "10");
    EXPECT_NEAR(rig.GetTransform().Position().x, -48.5, 0.001);
    rig.GetComponent<CameraMoveHandler>()->SetPosition({-100, 20, 100});
    EXPECT_EQ(rig.GetTransform().Position(), (Vector3{-51, 20, 51}));

    const SavedValue<bool> touch(Input::TouchSupported);
    Input::TouchSupported = true;
    // The fingers begin 1000 pixels apart. Closing in by 100 widens the view from 10 to 11
    // degrees; another 890 would give 19.9, but the view stops at 16.
    Point(Kind::PointerDown, {100, 100}, 0);
    Point(Kind::PointerDown, {1100, 100}, 1);
    Point(Kind::PointerMove, {1000, 100}, 1);
    EXPECT_NEAR(Camera::Main()->fieldOfView, 11, 0.001);
    Point(Kind::PointerMove, {110, 100}, 1);
    EXPECT_EQ(Camera::Main()->fieldOfView, 16);
    // A wider view has narrower bounds: the camera stood at the limit of -51 and is drawn in by
    // the zoom.
    EXPECT_EQ(rig.GetTransform().Position().x, -49.125f);
}

TEST_F(Scenery, TheRestaurantsCameraNeverJumpsToTheFinger)
{
    const SavedValue<bool> touch(Input::TouchSupported);
    Input::TouchSupported = true;
    // The button is centred on (640, 460) and covers y from 435 to 485.
    ShowOnCanvas(R"({"name": "Button", "at": [0, 100], "size": 50, "Image": {}, "Button": {}})");
    const Transform& rig = Show(R"({"position": [-46, 20, 46], "Camera": {"isMain": true, "fieldOfView": 10},
                                    "CameraMoveHandler": {"AblePanMove": true, "AbleZoom": true}})")
                               .GetTransform();
    const auto moveTo = [&](Vector2 position)
    {
        const Vector3 start = rig.Position();
        Point(Kind::PointerMove, position, 0);
        return Length(rig.Position() - start);
    };
    Point(Kind::PointerDown, {600, 360}, 0);
    const float step = moveTo({601, 360});
    // While two fingers are down the first one wanders to (640, 400). Once the second is lifted
    // the pan has to go on from there and not from (601, 360).
    Point(Kind::PointerDown, {800, 360}, 1);
    moveTo({640, 400});
    Point(Kind::PointerUp, {800, 360}, 1);
    EXPECT_NEAR(moveTo({641, 400}), step, 0.001);

    // At y 484 the finger is still on the button and the camera rests. At 486 it is off again, and
    // the pan must not make up for the 26 pixels since 460.
    moveTo({641, 460});
    EXPECT_EQ(moveTo({641, 484}), 0) << "the button is there";
    EXPECT_LT(moveTo({641, 486}), 5 * step);
}

TEST_F(Scenery, APanEndsWhereverTheFingerIsLifted)
{
    StartScripts();
    const SavedValue<bool> touch(Input::TouchSupported);
    Input::TouchSupported = true;
    ShowOnCanvas(R"({"name": "Button", "at": [0, 100], "size": 50, "Image": {}, "Button": {}})");
    Give("rig", Show(R"({"Camera": {"isMain": true}, "CameraMoveHandler": {"AblePanMove": true}})"));
    Lua("pans = '' rig:GetComponent('CameraMoveHandler').PanMoveAction = function(on) pans = pans .. (on and 1 or 0) "
        "end");
    // The first and third drags start on free ground and end on the button, and each reports 1 and
    // 0. The second starts at 450, already on the button, and reports nothing.
    for (const float start : {360, 450, 360})
    {
        Point(Kind::PointerDown, {640, start}, 0);
        Point(Kind::PointerMove, {640, start + 10}, 0);
        Point(Kind::PointerMove, {640, 460}, 0);
        Point(Kind::PointerUp, {640, 460}, 0);
        Run();
    }
    EXPECT_EQ(Lua<std::string>("return pans"), "1010") << "the second drag stayed on the button";

    Input::TouchSupported = false;
    Point(Kind::PointerDown, {640, 360});
    Point(Kind::PointerMove, {640, 370});
    // The handler is inactive when the mouse button goes up. Once active again, it has to notice
    // within a frame that the pan is over and report the 0.
    Lua("rig:SetActive(false)");
    Point(Kind::PointerUp, {640, 370});
    Lua("rig:SetActive(true)");
    Run();
    EXPECT_EQ(Lua<std::string>("return pans"), "101010") << "the mouse was released while the camera was off";
}

TEST_F(Scenery, ACaptureEndsWithItsCamera)
{
    AddResource(10002100, "UI/Shot.model", R"({"anchor": "fill", "RawImage": {}})");
    StartScripts("ends = 0 function CaptureScreenShotOver() end function CaptureScreenShotEnd() ends = ends + 1 end");
    const Transform& layer = *ShowUiRoot().LoadingCanvas();
    SceneObject& camera = Show(R"({"Camera": {}, "CaptureScreenshot": {}})");
    CaptureScreenshot::Instance()->Init();
    camera.GetComponent<CameraEffect>()->OnPostRender();
    ASSERT_EQ(layer.ChildCount(), 1);
    // The end of the capture must not depend on the camera: two seconds later the picture is gone
    // and the scripts were told exactly once.
    camera.Destroy();
    Run(8);
    EXPECT_EQ(layer.ChildCount(), 0);
    EXPECT_EQ(Lua<int>("return ends"), 1);
}

TEST_F(Scenery, TheRestaurantFindsWhatIsUnderThePointer)
{
    Show(R"({"position": [3, 10, -10], "rotation": [45, 0, 0], "Camera": {"isMain": true}})");
    const Vector3 floor = RestaurantManager::GetPlanePoint(0, 640, 360);
    EXPECT_NEAR(floor.x, 3, 0.001);
    EXPECT_NEAR(floor.y, 0, 0.001);
    EXPECT_NEAR(floor.z, 0, 0.001);
    // This pixel lies off the centre because the central ray meets the floor at z 0 too and could
    // not tell the two planes apart.
    EXPECT_NEAR(RestaurantManager::GetPlanePoint(2, 900, 100).z, 0, 0.001);

    // This box stands halfway along the ray but not on the Building layer, so it must not shield
    // the table. The table is about 14 units away, within the reach of 20 and beyond that of 10.
    Show(R"({"position": [3, 5, -5], "BoxCollider": {}})");
    SceneObject& table = Show(R"({"position": [3, 0, 0], "layer": "Building", "BoxCollider": {}})");
    Point(Kind::PointerMove, {640, 360});
    EXPECT_EQ(RestaurantManager::Raycast(nullptr, 20, "Building", "Unknown"), &table);
    EXPECT_EQ(RestaurantManager::Raycast(nullptr, 10, "Building", "Unknown"), nullptr);
}

TEST_F(Scenery, AMenuFollowsANodeAndShrinksWithAWiderView)
{
    StartScripts();
    Give("eye", Show(R"({"Camera": {"isMain": true, "fieldOfView": 8.5}})").GetTransform());
    Give("menu", Show(R"({"UIFollowingMenu": {}})"));
    // The scale depends on the camera's field of view, here 0.925 for 8.5 degrees, and is read
    // after a frame has run.
    Lua("menu:GetComponent('UIFollowingMenu'):SetFocus(eye, Camera.main)");
    Run();
    EXPECT_NEAR(Lua<float>("return menu.transform.localScale.x"), 0.925, 0.001);
}

} // namespace
} // namespace brigade
