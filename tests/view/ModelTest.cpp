/*
 * Builds small models from blueprint text and checks the components on them that find attachment
 * points, body positions and materials. Each test asks a component for a point, a path or a
 * material and compares the answer with the object or name in the blueprint. The material tests
 * also start kitchens, since the variant depends on the local player's team and on observing, and
 * read the log for missing assets.
 */
#include "platform/render/MeshRenderer.h"
#include "platform/scene/Blueprint.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"
#include "support/battle/Kitchen.h"
#include "view/ViewComponents.h"
#include "view/model/BindPointGroup.h"
#include "view/model/CustomBindPos.h"
#include "view/model/MaterialConfig.h"

#include <algorithm>

namespace brigade
{

namespace
{

// Registers the view components before a test body runs, so that blueprints can refer to them by
// name.
class ModelComponents : public SceneTest
{
protected:
    ModelComponents() { RegisterViewComponents(); }

    // The component must sit on the model's root; a missing one would be dereferenced as null. The
    // reference stays usable after the call because the instantiated object, not the parsed
    // blueprint, owns it.
    template <class T>
    static T& Make(std::string_view model)
    {
        return *Blueprint::Parse(model)->Instantiate().GetComponent<T>();
    }
};

TEST_F(ModelComponents, BindPointsAreTheLastOfTheirNameOutsideNestedModels)
{
    auto& group = Make<BindPointGroup>(R"({"name": "VFXPoint", "PlayerBindPoint": {}, "children": [
        {"name": "AttachPoint"},
        {"name": "Arm", "children": [{"name": "AttachPoint"}, {"name": "Npc"}]},
        {"name": "Pot", "UtensilBindPoint": {}, "children": [{"name": "AttachPoint"}, {"name": "KnifePoint"}]}]})");
    Transform& root = group.GetTransform();

    // Two points of this name belong to the group, and the later one under Arm wins. The one in
    // Pot is left to Pot's own group.
    EXPECT_EQ(group.GetPoint("AttachPoint"), root.Find("Arm/AttachPoint"));
    EXPECT_EQ(root.Find("Pot")->GetComponent<BindPointGroup>()->GetPoint("AttachPoint"), root.Find("Pot/AttachPoint"));
    // VFXPoint is just the root's own name, KnifePoint lies inside the nested Pot, Npc exists
    // under Arm but is no point of this group, and the last name differs in case.
    for (const char* const absent : {"VFXPoint", "KnifePoint", "Npc", "attachpoint"})
        EXPECT_EQ(group.GetPoint(absent), nullptr) << absent;

    // A part that was swapped out in this frame no longer counts.
    root.Find("Arm")->Object().Destroy();
    Transform& head = SceneObject::Create("head", &root).GetTransform();
    // Refreshing after both changes drops Arm's point, so the direct child is found again, and
    // picks up the new head.
    group.RefreshBindPoint();
    EXPECT_EQ(group.GetPoint("AttachPoint"), root.Find("AttachPoint"));
    EXPECT_EQ(group.GetPoint("head"), &head);
}

TEST_F(ModelComponents, BodyPositionsFallBackOnTheRootAndAShotIsAwaitedOnce)
{
    auto& body = Make<CustomBindPos>(R"({"name": "Root", "CustomBindPos": {"head": "H", "body": "B", "custom10": "C"},
                                         "children": [{"name": "H"}, {"name": "B"}, {"name": "C"}, {"name": "Pivot"}]})");
    using enum BodyPos;
    // Head gives B as Body does, even though the blueprint names H for it. Pivot is found by its
    // child's name without an entry, while Foot and None have neither and give the root.
    for (const auto& [position, name] :
         {std::pair{Head, "B"}, {Body, "B"}, {Custom10, "C"}, {Pivot, "Pivot"}, {Foot, "Root"}, {None, "Root"}})
        EXPECT_EQ(body.calc_pos(position).Object().Name(), name) << static_cast<int>(position);

    std::string calls;
    body.onAnimShoot = [&] { calls += 'S'; };
    body.onAnimReload = [&] { calls += 'R'; };
    // The shoot callback is used up by the first event, so the second shot adds nothing, while the
    // reload callback stays: S, R, nothing, R.
    for (const char* const name : {"AttrShoot", "AttrReload", "AttrShoot", "AttrReload"})
        AnimationEventHandler::Send(body.Object(), {.name = name});
    EXPECT_EQ(calls, "SRR");
}

TEST_F(ModelComponents, TheLocalTeamTakesTheFirstVariantOfAMaterialExceptForAnObserver)
{
    const auto& config = Make<MaterialConfig>(
        R"({"MaterialConfig": {"_themeType": "Japan", "_normalMaterial": "Desk", "_highlightMaterial": "Bright"}})");
    const auto path = [](const std::string& name) { return "Environment/@Japan/Materials/" + name + ".mat"; };
    // Without team variants the configured names are used as they are, whatever the team.
    EXPECT_EQ(config.GetMaterialPaths(false, Team::TeamB).normal, path("Desk"));
    EXPECT_EQ(config.GetMaterialPaths(false, Team::TeamB).highlight, path("Bright"));

    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Observer})
    {
        // Seat 1 plays for TeamB. As a player it sees its own team in the TeamA variant and the
        // opponents in TeamB's; as an observer it sees both teams under their own names.
        const Kitchen kitchen("A . B", {.ownSeat = 1, .mode = mode});
        const bool isObserving = mode == LockStepMode::Observer;
        EXPECT_EQ(config.GetMaterialPaths(true, Team::TeamB).normal, path(isObserving ? "Desk_TeamB" : "Desk_TeamA"));
        EXPECT_EQ(config.GetMaterialPaths(true, Team::TeamA).normal, path(isObserving ? "Desk_TeamA" : "Desk_TeamB"));
        // With variants the highlight path is built from the normal material's name plus a suffix,
        // so Bright is not used.
        EXPECT_EQ(config.GetMaterialPaths(true, Team::NoTeam).highlight, path("Desk_NoTeam_HighLight"));
    }
}

TEST_F(ModelComponents, AHighlightOutlinesTheModelInTheColourOfTheActionAndLeavesNoTrace)
{
    auto& config =
        Make<MaterialConfig>(R"({"shapes": [{"ball": 1}], "material": {"_Gloss": 0.5}, "MaterialConfig": {}})");
    const Renderer& renderer = *config.GetComponent<Renderer>();
    const auto own = renderer.SharedMaterial();

    // The second highlight comes without switching the first off. The material to restore must
    // therefore still be the model's own, not the outline from the first pass.
    for (const bool forbidden : {true, false})
    {
        config.OnHighlight(forbidden);
        EXPECT_EQ(renderer.SharedMaterial()->GetShader().ShaderName(), "Outline");
        EXPECT_EQ(renderer.SharedMaterial()->GetFloat("_Gloss"), 0.5F);
        EXPECT_EQ(renderer.PropertyBlock().GetColor("_OutlineColor").r, forbidden ? 1 : 0.22F);
    }
    config.OffHighlight();
    EXPECT_EQ(renderer.SharedMaterial(), own);
    // The colour sits in the property block, so restoring the material alone would leave it
    // behind.
    EXPECT_TRUE(renderer.PropertyBlock().Entries().empty());
}

TEST_F(ModelComponents, AMissingMaterialOrRendererIsLoggedAndHarmless)
{
    const CapturedLog log;
    auto& themed = Make<MaterialConfig>(
        R"({"shapes": [{"ball": 1}], "MaterialConfig": {"_themeType": "Space", "_normalMaterial": "Gone"}})");
    themed.LoadTheme(nullptr, false, Team::NoTeam);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Not Found Material: Environment/@Space/Materials/Gone.mat"));
    // The failed load leaves the renderer with the default material instead of none.
    EXPECT_EQ(themed.GetComponent<Renderer>()->SharedMaterial(), Material::Default());

    // This object has no renderer at all. Switching its highlight on and off must log that once in
    // total, naming the object by its path.
    auto& bare = SceneObject::Create("Lid", &SceneObject::Create("Bin").GetTransform()).AddComponent<MaterialConfig>();
    bare.OnHighlight(false);
    bare.OffHighlight();
    EXPECT_EQ(
        std::ranges::count_if(log.lines, [](const auto& line) { return line.text.ends_with("no render: Bin/Lid"); }),
        1);
}

} // namespace

} // namespace brigade
