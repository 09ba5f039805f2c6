/*
 * Checks how JSON texts for models, materials, clips and icons become meshes, scene objects and
 * shared assets, and what is logged when a text is wrong. A test hands texts to LooseAssets under
 * a path and loads them through AssetSource, or parses a blueprint, mesh or icon directly. It then
 * compares the result and often the lines in CapturedLog. Where lines are counted, the order of
 * loads matters, since some messages come only the first time.
 */
#include "platform/animation/Animator.h"
#include "platform/assets/LooseAssets.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ModelIcon.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/RawImage.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

#include <string>

namespace brigade
{

namespace
{

class Model : public SceneTest
{
protected:
    // The result of Parse is dereferenced unchecked, so the text must be valid. The object stays
    // in the scene after the blueprint pointer is gone.
    static SceneObject& Make(std::string_view text) { return Blueprint::Parse(text)->Instantiate(); }
    // The added brackets let one string hold several shapes parted by commas, as when a broken
    // shape is put behind a good box.
    static std::shared_ptr<Mesh> MeshOf(const std::string& shapes)
    {
        return Mesh::Read(*Json::Parse("[" + shapes + "]"));
    }

    CapturedLog log;
    LooseAssets assets;
};

/// Negative for a mesh that is inside out.
float VolumeOf(const Mesh& mesh)
{
    const auto corner = [&](std::size_t i) { return mesh.Vertices()[mesh.Indices()[i]].position; };
    float volume = 0;
    // Three indices make a triangle, which spans a tetrahedron with the origin. Its signed volume
    // is a triple product divided by six; in a closed mesh the parts outside cancel, so it does
    // not matter where the origin lies.
    for (std::size_t i = 0; i < mesh.Indices().size(); i += 3)
        volume += Dot(corner(i), Cross(corner(i + 1), corner(i + 2))) / 6;
    return volume;
}

} // namespace

TEST_F(Model, ShapesAreClosedAndWhereTheyAreSaidToBe)
{
    assets.Add(
        "Cube.model",
        R"({"position": [0, 1, 0], "children": [{"shapes": [{"box": 1}]}, {"active": false, "shapes": [{"box": 9}]}]})");
    // A disc of radius 1 and height 2 has a volume of about 6.28 and stands on its origin, so the
    // turn about x moves its centre from y = 1 to z = 1. The second copy of the repeated box is
    // (2, 0, 0) turned by 90 degrees about y and raised by 4, which gives (0, 4, -2); the bounds
    // of both are centred at (1, 2, -1). The inactive box in Cube.model would add 729 * 8 to the
    // last case.
    const struct
    {
        const char* shape;
        float volume;
        // The centre of the bounds, not of the mass: 1.5 for the cone of height 3, whose mass is
        // centred at 0.75.
        Vector3 centre;
    } cases[] = {
        {R"({"box": [1, 2, 3], "position": [1, 0, 0]})", 6, {1, 0, 0}},
        {R"({"box": 2, "round": 5})", 3.9f, {}},
        {R"({"ball": [1, 2, 1], "sides": 64})", 8.38f, {}},
        {R"({"disc": [1, 2], "rotation": [90, 0, 0]})", 6.2f, {0, 0, 1}},
        {R"({"cone": [1, 3]})", 3.1f, {0, 1.5f, 0}},
        {R"({"ring": [2, 0.5]})", 8, {}},
        {R"({"capsule": 0.5, "from": [1, 1, 1], "to": [1, -3, 1]})", 3.6f, {1, -1, 1}},
        {R"({"prism": [[0, 0], [0, 2], [2, 0]], "depth": 3})", 6, {1, 1, 0}},
        {R"({"box": 1, "position": [2, 1, 0], "mirror": true})", 2, {0, 1, 0}},
        {R"({"box": 1, "position": [2, 0, 0], "repeat": 2, "spin": [0, 90, 0], "step": [0, 4, 0]})", 2, {1, 2, -1}},
        {R"({"scale": 2, "shapes": [{"model": "Cube.model"}]})", 8, {0, 2, 0}},
    };
    for (const auto& [shape, volume, centre] : cases)
    {
        const auto mesh = MeshOf(shape);
        // Flat faces cut into round shapes, hence the tolerance. A mirrored box that came out
        // inside out would give 1 - 1 = 0 instead of 2.
        EXPECT_NEAR(VolumeOf(*mesh), volume, volume * 0.04f) << shape;
        EXPECT_LT(Length(mesh->Bounds().centre - centre), 0.01f) << shape;
    }
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(Model, LeavesOutWhatIsBroken)
{
    assets.Add("Loop.model", R"({"children": [{"model": "Loop.model"}, {"model": "Loop.model"}]})");
    assets.Add("Loop.mat", R"({"base": "Loop.mat"})");
    for (const std::string broken :
         {R"({"bal": 1})", R"({"box": [1, 2]})", R"({"ball": 1, "color": "#12"})", R"({"ball": 1, "pattern": 77})",
          R"({"repeat": 2000000000})", "7", R"({"model": "Loop.model"})"})
    {
        // The count below is for one broken shape alone. Even Loop.model, which holds itself
        // twice, may add only one line.
        log.lines.clear();
        EXPECT_NEAR(VolumeOf(*MeshOf(R"({"box": 1}, )" + broken)), 1, 0.01f) << broken;
        EXPECT_EQ(log.lines.size(), 1u) << broken;
    }

    const auto loop = AssetSource::Load<Blueprint>("Loop.model");
    EXPECT_EQ(loop->Instantiate().GetTransform().ChildCount(), 2);
    EXPECT_FALSE(loop->HasActive("Camera"));
    EXPECT_TRUE(AssetSource::Load<Material>("Loop.mat"));
    // Asking for the wrong type fails, but that must not spoil the path: the same file still loads
    // as a Blueprint afterwards.
    EXPECT_FALSE(AssetSource::Load<Material>("Loop.model"));
    EXPECT_TRUE(AssetSource::Load<Blueprint>("Loop.model"));
}

TEST_F(Model, NamesTheLineOfAMistake)
{
    int file = 0;
    for (const auto& [text, line] : {std::pair("{\n\"name\": \"Pot\"\n\n\"scale\": 2}", "line 2: Missing a comma"),
                                     {"{\n\"scale\": [1\n2, 3]}", "line 2: Missing a comma"},
                                     {"{\n\"name\":\nPot}", "line 3: Invalid value"}})
    {
        const std::string path = "Torn" + std::to_string(++file) + ".model";
        assets.Add(path, text);
        EXPECT_FALSE(AssetSource::Load<Blueprint>(path));
        EXPECT_THAT(log.lines.back().text, testing::AllOf(testing::HasSubstr(path), testing::HasSubstr(line)));
    }
}

TEST_F(Model, NamesEachMisspeltKeyOfAFileOnceAndLoadsTheRest)
{
    assets.Add("Walk.clip", R"({"lenght": 2, "tracks": {"Arm": {"positon.x": 1, "position.y": 3}}})");
    assets.Add("Cook.controller", R"({"bools": ["Run"], "states": {"Idle": {}, "Run": {"clip": "Walk.clip", "sped": 2}},
                                      "transitions": [{"to": "Run", "if": "Run", "fad": 1}, {"two": "Idle"}]})");
    assets.Add("Lid.model", R"({"scael": 9, "scale": 2})");
    assets.Add("Tin.mat", R"({"tilling": 2, "_Glos": 1, "_Glow": 1, "_OutlineWidth": 0.1, "_Color": "#FF0000"})");
    assets.Add("Pot.model", R"({"postion": [1, 2, 3], "rotation": [0, 90, 0], "note": {"name": "none of ours"},
        "Camera": {"fieldOfVeiw": 3}, "Animator": {"controller": "Cook.controller"},
        "shapes": [{"box": 1, "name": "side", "sides": 4}], "material": {"base": "Tin.mat", "_Gloss": 1, "shadr": "Lit"},
        "children": [{"name": "Lid", "model": "Lid.model", "color": "#FF0000", "material": {}},
                     {"name": "Arm", "Animation": {"clip": {"loop": true, "lop": true}}},
                     {"Camera": {"isMain": "yes", "fieldOfView": 30}},
                     {"components": [{"type": "Whisk", "speed": 3}]}]})");

    assets.Add("Lid.icon", R"({"modl": "Lid.model", "pitch": 9, "active": true, "color": "#FF0000", "children": [
        {"color": "#00FF00", "scal": 2, "shapes": [{"ball": 1}]}, {"active": false, "scale": 2}]})");
    EXPECT_EQ(AssetSource::Load<ModelIcon>("Lid.icon")->pitch, 9);

    const auto pot = AssetSource::Load<Blueprint>("Pot.model");
    SceneObject& made = pot->Instantiate();
    EXPECT_EQ(made.GetTransform().Find("Lid")->LocalScale().x, 2);
    made.GetComponent<Animator>()->SetBool("Run", true);
    Run(20);
    EXPECT_EQ(made.GetTransform().Find("Arm")->LocalPosition().y, 3);

    std::vector<std::string> keys;
    // Cuts from the first quotation mark to the last, so a message may quote nothing but the key.
    // Lines without a mark are skipped before the position is used.
    for (const auto& line : log.lines)
        if (const auto quote = line.text.find('"'); line.text.starts_with("Nothing reads"))
            keys.push_back(line.text.substr(quote, line.text.rfind('"') + 1 - quote));
    EXPECT_THAT(keys, testing::UnorderedElementsAre("\"lenght\"", "\"positon.x\"", "\"sped\"", "\"fad\"", "\"scael\"",
                                                    "\"postion\"", "\"note\"", "\"fieldOfVeiw\"", "\"shadr\"",
                                                    "\"lop\"", "\"tilling\"", "\"_Glos\"", "\"modl\"", "\"scal\""));
    // Fourteen keys and three other messages make 17 lines. The "speed" of the unknown class gets
    // no line of its own.
    EXPECT_EQ(log.lines.size(), keys.size() + 3)
        << "the transition without a \"to\", the value that is no bool, and the class that nobody knows";

    // The list of keys is not gathered again, so this expects 14 + 5 = 19 lines: misspelt keys are
    // not reported a second time.
    pot->Instantiate();
    EXPECT_EQ(log.lines.size(), keys.size() + 5) << "only the wrong value and the unknown class again";
}

TEST_F(Model, NamesTheFileOfAShapeThatIsLeftOut)
{
    assets.Add("Common/@common/Colors.palette", "{}");
    assets.Add("Lid.model", R"({"shapes": [{"ball": 1, "colr": "#FF0000"}]})");
    assets.Add("Jar.model", R"({"shapes": [{"model": "Lid.model"}, {"ball": 2, "color": "rde"}]})");
    assets.Add("Shelf.scene", R"({"children": [{"model": "Jar.model", "Camera": {"backgroundColor": "bleu"}}]})");
    assets.Add("Jar.icon", R"({"shapes": [{"ball": 3, "color": "rde"}]})");
    AssetSource::Load<Blueprint>("Shelf.scene")->InstantiateScene();
    AssetSource::Load<ModelIcon>("Jar.icon");

    ASSERT_EQ(log.lines.size(), 4u);
    // The slash and the space pin the whole file name. Messages must name the file that holds the
    // mistake, not one that refers to it, and the innermost model comes first.
    for (std::size_t i = 0; const char* const file : {"/lid.model ", "/jar.model ", "/shelf.scene ", "/jar.icon "})
        EXPECT_THAT(log.lines[i++].text, testing::HasSubstr(file));
}

TEST_F(Model, BeginsAsAnotherAndChangesIt)
{
    assets.Add("Common/@common/Colors.palette", R"({"red": "#FF0000"})");
    assets.Add("Pot.model",
               R"({"name": "Pot", "position": [1, 2, 3], "scale": 2, "Camera": {"depth": 4, "fieldOfView": 10},
                                "children": [{"name": "Lid", "color": "#00FF00", "shapes": [{"ball": 1}]}]})");
    // Values given here replace those of Pot.model singly: the scale becomes 3, not 2 * 3, and the
    // Camera gets a new depth but keeps its field of view of 10. The colour is the palette's red
    // with an alpha of 0.5.
    const auto blueprint =
        Blueprint::Parse(R"({"model": "Pot.model", "scale": 3, "color": "red/0.5", "Camera": {"depth": 5}})");
    EXPECT_TRUE(blueprint->HasActive("MeshRenderer"));
    blueprint->Disable("Camera");

    SceneObject& pot = blueprint->Instantiate();
    EXPECT_EQ(pot.Name(), "Pot");
    ASSERT_EQ(pot.GetComponents<Camera>().size(), 1u);
    EXPECT_EQ(pot.GetComponent<Camera>()->depth, 5);
    EXPECT_EQ(pot.GetComponent<Camera>()->fieldOfView, 10);
    EXPECT_FALSE(pot.GetComponent<Camera>()->Enabled());
    EXPECT_TRUE(Make(R"({"model": "Pot.model"})").GetComponent<Camera>()->Enabled());
    EXPECT_EQ(
        Make(R"({"model": "Pot.model", "sortingOrder": 2})").GetComponentsInChildren<Renderer>().at(0)->sortingOrder,
        2);
    EXPECT_EQ(pot.GetComponentsInChildren<Renderer>().at(0)->PropertyBlock().GetColor("_Color"),
              (Color{1, 0, 0, 0.5f}));

    pot.GetTransform().SetLocalPosition({});
    blueprint->Place(pot.GetTransform());
    EXPECT_EQ(pot.GetTransform().LocalToWorld(), Affine::Of({1, 2, 3}, {}, {3, 3, 3}));
}

TEST_F(Model, SharesAssetsUntilOneIsOwned)
{
    assets.Add("Wood.mat", R"({"_Gloss": 0.5, "keywords": ["WET"]})");
    constexpr std::string_view text =
        R"({"shapes": [{"box": 1}], "material": {"base": "Wood.mat", "shader": "Outline"}})";
    // Two separate parses must end up with the same mesh and material. This has to be compared
    // before the first renderer takes its own copies below.
    auto& first = *Make(text).GetComponent<MeshRenderer>();
    auto& second = *Make(text).GetComponent<MeshRenderer>();
    auto& copy = *Blueprint::Of(first.Object())->Instantiate().GetComponent<MeshRenderer>();
    for (const MeshRenderer* const other : {&second, &copy})
    {
        EXPECT_EQ(other->SharedMesh(), first.SharedMesh());
        EXPECT_EQ(other->SharedMaterial(), first.SharedMaterial());
    }
    EXPECT_EQ(first.SharedMaterial()->GetShader().ShaderName(), "Outline");
    EXPECT_TRUE(first.SharedMaterial()->IsKeywordEnabled("WET"));

    first.OwnMaterial()->SetFloat("_Gloss", 1);
    first.OwnMesh()->Clear();
    EXPECT_EQ(first.OwnMaterial(), first.OwnMaterial());
    EXPECT_EQ(second.SharedMaterial()->GetFloat("_Gloss"), 0.5f);
    EXPECT_FALSE(second.SharedMesh()->Indices().empty());

    // Once a shared material is set again, OwnMaterial has to make a new copy. Handing out the
    // shared one would let later changes reach the second renderer.
    first.SetSharedMaterial(second.SharedMaterial());
    EXPECT_NE(first.OwnMaterial(), second.SharedMaterial());
}

TEST_F(Model, CachedPlacementFollowsEveryChangeAbove)
{
    Transform& top =
        Make(R"({"children": [{"position": [1, 0, 0], "children": [{"position": [0, 0, 1]}]}]})").GetTransform();
    Transform& leaf = *top.GetChild(0)->GetChild(0);
    // Reaches the same world point in two ways, through the matrix and through TransformPoint.
    // Calling it between the changes is part of the test: it reads the matrix, so the next change
    // meets one that has already been worked out.
    const auto error = [&] { return Length(leaf.LocalToWorld().Point({1, 2, 3}) - leaf.TransformPoint({1, 2, 3})); };
    EXPECT_LT(error(), 1e-4f);
    top.SetLocalEulerAngles({10, 20, 30});
    EXPECT_LT(error(), 1e-4f);
    top.SetLocalScale({1, 2, 3});
    EXPECT_LT(error(), 1e-4f);
    leaf.SetParent(&top, false);
    EXPECT_LT(error(), 1e-4f);
    auto& rectangle = top.Object().AddComponent<RectTransform>();
    EXPECT_LT(error(), 1e-4f);
    rectangle.anchoredPosition = {5, 6};
    EXPECT_LT(error(), 1e-4f);
}

TEST_F(Model, ImagesKeepTheirRowsAndSurviveDamage)
{
    // The sides differ and the one coloured pixel is off centre, so swapped sides or flipped rows
    // would show in the comparison.
    Texture picture(2, 3);
    picture.SetPixel(1, 0, {1, 0, 0, 1});
    const std::string file = picture.EncodeToPng();
    const auto sprite = Sprite::Parse(file);
    EXPECT_TRUE(std::ranges::equal(sprite->Pixels(), picture.Pixels()));

    for (std::size_t length = 0; length < file.size() / 2; ++length)
        EXPECT_FALSE(picture.LoadImage(file.substr(0, length)));
    EXPECT_EQ(picture.Height(), 3);

    assets.Add("Torn.png", file.substr(0, file.size() / 2));
    for (int copy = 0; copy < 2; ++copy)
        EXPECT_EQ(AssetSource::Load<Sprite>("Torn.png")->GetPixel(0, 0).a, 1);
    EXPECT_EQ(log.lines.size(), 1u);
    EXPECT_TRUE(log.Has(LogLevel::Warning, "torn.png"));
}

TEST_F(Model, OnlyAPictureThatIsNamedGetsAStandIn)
{
    const auto textureOf = [](SceneObject& object) { return object.GetComponent<RawImage>()->texture; };
    EXPECT_TRUE(textureOf(Make(R"({"RawImage": {"texture": "Lost.png"}})")));
    EXPECT_TRUE(Make(R"({"SpriteRenderer": {"sprite": "Lost.png"}})").GetComponent<Renderer>()->PrepareMesh());
    // A null texture is no mistake, so nothing takes its place, and a copy made through
    // Blueprint::Of has to stay empty too.
    SceneObject& empty = Make(R"({"RawImage": {"texture": null}})");
    EXPECT_FALSE(textureOf(empty));
    EXPECT_FALSE(textureOf(Blueprint::Of(empty)->Instantiate()));
}

TEST_F(Model, AnIconIsNeverHuge)
{
    EXPECT_EQ(ModelIcon::Read(*Json::Parse(R"({"size": 99999, "shapes": [{"ball": 1}]})"))->Width(), 1024);
}

} // namespace brigade
