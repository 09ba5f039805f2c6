/*
 * Builds small objects from JSON models, lets frames pass and compares the transforms, materials,
 * switches and log lines that the scenery components leave behind. Time moves through Run and
 * FrameLoop::Run, except for the slot machine, which is handed its elapsed time directly. The
 * expected numbers agree with Run frames of an eighth of a second: 16 of them turn 40 degrees a
 * second into 80 degrees.
 */
#include "platform/animation/Animator.h"
#include "platform/render/Renderer.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/scene/Blueprint.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"
#include "view/art/FollowPosition.h"
#include "view/art/FollowRotation.h"
#include "view/art/SlotMachineControl.h"
#include "view/scenery/SceneryComponents.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

class Art : public SceneTest
{
protected:
    // Models name their components as text, so the names have to be registered before the first
    // Parse.
    Art() { RegisterSceneryComponents(); }

    static SceneObject& Make(std::string_view model) { return Blueprint::Parse(model)->Instantiate(); }
    static Material& MaterialOf(const SceneObject& object)
    {
        return *object.GetComponent<Renderer>()->SharedMaterial();
    }
};

TEST_F(Art, CurvesKeepTheirLastValueOrLoopAndStartOverWhenEnabled)
{
    Transform& once = Make(R"({"scale": 2, "UEff_ScaleCurves": {"mGraphIntensityMultiplier": 3}})").GetTransform();
    Transform& axes = Make(R"({"scale": 2, "UEff_ScaleCurves_NonUniform": {"mCurveX": 4}})").GetTransform();
    Transform& loop = Make(R"({"position": 1, "UEff_TranslateCurves": {"mIsLoap": true}})").GetTransform();
    // Twelve frames are 1.5 seconds. The plain curve holds its last value, 2 * 3 = 6, mCurveX
    // changes x alone, 2 * 4 = 8, and the looping one is half way through its second round, 1 +
    // 0.5.
    Run(12);
    EXPECT_FLOAT_EQ(once.LocalScale().x, 6);
    EXPECT_EQ(axes.LocalScale(), (Vector3{8, 2, 2}));
    EXPECT_FLOAT_EQ(loop.LocalPosition().y, 1.5F);

    // Off and on again restores the starting scale and restarts the curve, so half a second later
    // it is at 2 * 3 * 0.5 = 3.
    once.Object().SetActive(false);
    once.Object().SetActive(true);
    EXPECT_FLOAT_EQ(once.LocalScale().x, 2);
    Run(4);
    EXPECT_FLOAT_EQ(once.LocalScale().x, 3);
}

TEST_F(Art, ShaderCurvesLeaveASharedMaterialAsTheyFoundIt)
{
    // The outer brace is left open so that each object can append its own component. Objects with
    // this same material text share one material, which the test relies on.
    const std::string start = R"({"shapes": [], "material": {"_Cutoff": 0.25, "_TintColor": [0.5, 1, 1]})";
    SceneObject& bystander = Make(start + "}");
    SceneObject& own = Make(start + R"(, "UEff_ShaderColorGradient": {"mColor": [[1, 1, 1], [0.5, 0, 1]]}})");
    SceneObject& shared = Make(start + R"(, "UEff_ShaderKeywordCurves": {"mUseSharedMaterial": true}})");
    SceneObject& lacking = Make(start + R"(, "UEff_ShaderKeywordCurves": {"eShaderProperties": "_MaskPow"}})");
    Run(8);
    // The bystander has no curve; it shows 1 because shared writes to the material they have in
    // common.
    EXPECT_EQ(MaterialOf(bystander).GetFloat("_Cutoff"), 1);
    EXPECT_FALSE(MaterialOf(lacking).HasProperty("_MaskPow"));

    own.SetActive(false);
    shared.SetActive(false);
    // The gradient ends at (0.5, 0, 1) and multiplies the tint (0.5, 1, 1). The product stays on a
    // material of own's, away from the bystander.
    EXPECT_EQ(MaterialOf(own).GetColor("_TintColor"), (Color{0.25F, 0, 1, 1}));
    EXPECT_EQ(MaterialOf(bystander).GetColor("_TintColor"), (Color{0.5F, 1, 1, 1}));
    EXPECT_EQ(MaterialOf(bystander).GetFloat("_Cutoff"), 0.25F);
}

TEST_F(Art, SpinnersTurnForTheirTime)
{
    Transform& brief = Make(R"({"UEff_RotationAround": {"mRotationVector": [0, 40, 0]}})").GetTransform();
    Transform& endless =
        Make(R"({"UEff_RotationAround": {"mRotationVector": [0, 40, 0], "mLifeTime": 0}})").GetTransform();
    Transform& tumbling = Make(R"({"SelfRotate": {"Xspeed": 90}})").GetTransform();
    Run(16);
    // A lifetime of 0 means no end. The half turn about x is read from the forward direction,
    // because Euler angles can express it in two ways.
    EXPECT_NEAR(brief.EulerAngles().y, 40, 0.01);
    EXPECT_NEAR(endless.EulerAngles().y, 80, 0.01);
    EXPECT_NEAR(tumbling.Forward().z, -1, 0.01);
    brief.Object().SetActive(false);
    EXPECT_NEAR(brief.Forward().z, 1, 0.001);
}

TEST_F(Art, MoveAnimStopsAtTheEndOrTurnsRound)
{
    Transform& once = Make(R"({"MoveAnim": {"endPos": [10, 0], "speed": 3}})").GetTransform();
    Transform& loop = Make(R"({"MoveAnim": {"endPos": [10, 0], "speed": 3, "loop": true}})").GetTransform();
    std::vector<float> places{0};
    while (places.size() < 8)
    {
        FrameLoop::Run(0.005);
        // Frames without a move add nothing; the clock check ends the loop if movement stops too
        // early.
        if (loop.LocalPosition().x != places.back())
            places.push_back(loop.LocalPosition().x);
        ASSERT_LT(Clock::Time(), 1);
    }
    // A step that would stop just short runs on to the end: from 6 to 10 instead of 9, and back
    // from 4 to 0 instead of 1.
    EXPECT_THAT(places, testing::ElementsAre(0, 3, 6, 10, 7, 4, 0, 3));
    EXPECT_EQ(once.LocalPosition().x, 10);
}

TEST_F(Art, FollowersStayPutWhenTheirTargetIsGone)
{
    SceneObject& target = Make(R"({"position": [1, 0, 0], "rotation": [0, 30, 0]})");
    SceneObject& follower = Make("{}");
    follower.AddComponent<FollowPosition>().SetFollowTarget(&target.GetTransform(), {0, 2, 0});
    follower.AddComponent<FollowRotation>().SetFollowTarget(&target.GetTransform(), {0, 15, 0});
    EXPECT_NEAR(follower.GetTransform().EulerAngles().y, 45, 0.01);
    target.GetTransform().SetPosition({5, 0, 0});
    Run();
    target.Destroy();
    Run(2);
    EXPECT_EQ(follower.GetTransform().Position(), (Vector3{5, 2, 0}));
}

TEST_F(Art, AnimationEventsSwitchObjectsAndCountIdleLoops)
{
    // Equal bounds take chance out of the test. The events with 7 and -1 match no entry of
    // activeObject and must be passed over; the one with 0 shows the hat.
    SceneObject& model = Make(R"({"children": [{"name": "Hat", "active": false}],
        "Animator": {"controller": {"triggers": ["Yawn", "Pose3"], "states": {"Rest": {},
            "ShowIdle": {"length": 1, "loop": true, "events": [[0.5, "AddCount"]]},
            "Yawn": {"length": 9, "events": [[0.1, "Active", 7], [0.1, "Active", -1], [0.1, "Active", 0]],
                     "behaviours": {"AnimatiorRandomControl": {"parameterName": "Pose", "minValue": 3, "maxValue": 3}}}},
            "transitions": [{"to": "Yawn", "if": "Yawn"}]}},
        "RandomAnimTrigger": {"triggerName": "Yawn", "rMin": 2, "rMax": 2},
        "AnimationSetActive": {"activeObject": ["Hat"]}})");
    const SceneObject& hat = model.GetTransform().Find("Hat")->Object();
    // After 1.375 seconds one AddCount has come, at 0.5. The second, at 1.5, completes the count
    // of 2 and sets off Yawn.
    Run(11);
    EXPECT_FALSE(hat.ActiveSelf());
    Run(6);
    EXPECT_TRUE(hat.ActiveSelf());
    EXPECT_TRUE(model.GetComponent<Animator>()->GetBool("Pose3"));
}

TEST_F(Art, RandomAnimReportsWhatItCannotPlay)
{
    // Must exist before Make, since the error is written while the object is being set up.
    const CapturedLog log;
    Make(R"({"RandomAnim": {"rAnimStr": "Sway", "rMax": 1}})");
    EXPECT_TRUE(log.Has(LogLevel::Error, "RandomAnim null, Sway, 1"));
}

TEST_F(Art, SlotMachineShowsItsResultAndThenFinishesOnce)
{
    auto& machine = *Make(R"({"SlotMachineControl": {"renderB": "Reel"},
        "children": [{"name": "Reel", "SpriteRenderer": {}}]})")
                         .GetComponent<SlotMachineControl>();
    std::vector<Team> finished;
    machine.Init(4000, [&](Team team) { finished.push_back(team); });
    const auto cherry = std::make_shared<Sprite>(1, 1);
    machine.Play({nullptr, cherry}, Team::TeamB);
    machine.OnUpdate(1999);
    // Ignored while the first game runs: neither its missing sprites nor its team show up below.
    machine.Play({}, Team::TeamA);
    EXPECT_EQ(machine.renderB->sprite, nullptr);
    machine.OnUpdate(1300);
    EXPECT_EQ(machine.renderB->sprite, cherry);
    EXPECT_TRUE(machine.IsPlaying());
    machine.OnUpdate(1);
    machine.OnUpdate(5000);
    EXPECT_EQ(finished, std::vector{Team::TeamB});
}

} // namespace

} // namespace brigade
