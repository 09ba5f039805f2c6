/*
 * Drives an Animator through a JSON controller and checks its states, poses, events and failures.
 * The fixture stores the controller and a clip as loose assets, and Make instantiates a small
 * model from them, leaving animator and log pointing at the newest one. Tests set parameters, let
 * frames pass with Run and read back the state or a bone's transform. The expected numbers rest on
 * frames of 0.125 s and on a state advancing already in the frame that enters it. EventLog gathers
 * events and the reports of StateLogger in one list, so that their order can be compared.
 */
#include "platform/animation/Animator.h"
#include "platform/animation/AnimationEventHandler.h"
#include "platform/animation/StateMachineBehaviour.h"
#include "platform/assets/LooseAssets.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Fields.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;

// Keeps events in order of arrival and can run a reaction from inside the delivery. StateLogger
// writes to the same list, so the animated object must carry this component.
class EventLog : public Component, public AnimationEventHandler
{
public:
    void OnAnimationEvent(const AnimationEvent& event) override
    {
        // A zero parameter is left off: Lift stays "Lift", while Chop with 7 becomes "Chop7".
        lines.push_back(event.intParameter ? event.name + std::to_string(event.intParameter) : event.name);
        // The reaction runs from a copy, because it may clear react or destroy this component
        // while it is still executing.
        if (const auto reaction = react)
            reaction();
    }

    std::vector<std::string> lines;
    std::function<void()> react;
};

class StateLogger : public StateMachineBehaviour
{
public:
    void Describe(Fields& fields) override { fields("label", mLabel); }
    void OnStateEnter(SceneObject& animated) override
    {
        animated.GetComponent<EventLog>()->lines.push_back("+" + mLabel);
    }
    void OnStateExit(SceneObject& animated) override
    {
        animated.GetComponent<EventLog>()->lines.push_back("-" + mLabel);
    }

private:
    std::string mLabel;
};

class Gazer : public Component, public AnimatorIKHandler
{
public:
    void OnAnimatorIK() override
    {
        GetComponent<Animator>()->SetLookAtWeight(weight, 0.5f, 1, 0, 0.5f);
        GetComponent<Animator>()->SetLookAtPosition(position);
    }

    Vector3 position;
    float weight = 1;
};

// Transitions are tried from the top. Dead's unconditional way to itself comes first, so nothing
// below it is reached once Dead is entered. Dead also stands above Throw and wins when both
// triggers are set. The last one has no condition and leads back to Idle when nothing above it
// holds.
constexpr const char* Cook = R"({
    "bools": ["Run", "Cut"], "triggers": ["Throw", "Dead"], "floats": {"CutSpeed": 1, "Sp": 0}, "ints": {"Level": 2},
    "states": {
        "Idle": {},
        "Run": "anim/run.clip",
        "Dance": {"loop": true, "tracks": {"Body": {"rotation.y": [[0, 0], [1, 360]], "interpolation": "linear"}}},
        "Cut": {"length": 0.5, "loop": true, "speed": "CutSpeed", "events": [[0, "Lift"], [0.25, "Chop", 7]]},
        "Throw": {"length": 0.25, "tracks": {"Arm": {"position.x": [0, 8]}, "Knife": {"active": [1, 0]}},
                  "events": [[0.25, "Thrown"]], "behaviours": {"StateLogger": {"label": "throw"}}},
        "Dead": {"length": 0.125}
    },
    "transitions": [
        {"from": "Dead", "to": "Dead"},
        {"to": "Dead", "if": "Dead"},
        {"to": "Throw", "if": "Throw", "fade": 0},
        {"to": "Cut", "if": "Cut !Run"},
        {"to": "Run", "if": "Run", "fade": 0.5},
        {"to": "Dance", "if": "Sp>1.5 Level!=3", "fade": 0},
        {"to": "Idle", "fade": 0.25}
    ],
    "layers": [{"weight": 0, "states": {"Carry": {"tracks": {"Arm": {"position.x": -4}}}, "Toss": {}},
                "transitions": [{"to": "Toss", "if": "Throw"}]}]
})";

class AnimatorTest : public SceneTest
{
protected:
    AnimatorTest()
    {
        // The behaviour has to be registered before Make loads the controller that names it.
        StateMachineBehaviour::Register<StateLogger>();
        assets.Add("anim/cook.controller", Cook);
        assets.Add("anim/run.clip", R"({"length": 0.75, "loop": true,
            "tracks": {"Body": {"position.y": 2, "scale": 3}, "Body/Arm": {"position.x": 4}, "Tail": {"scale": 0}}})");
        Make(R"("anim/cook.controller")");
    }

    // The argument is pasted into the model as JSON, so a path brings its own quotes and a
    // controller can also be written inline. The log is attached only after Instantiate, so a
    // behaviour that ran during it would find no EventLog.
    void Make(const std::string& controller)
    {
        assets.Add("cook.model", R"({"Animator": {"controller": )" + controller + R"(}, "children": [
            {"name": "Body", "position": [0, 1, 0], "scale": 2, "children": [
                {"name": "Arm"}, {"name": "Head"}, {"name": "Knife", "active": false}]}]})");
        SceneObject& model = AssetSource::Load<Blueprint>("cook.model")->Instantiate();
        animator = model.GetComponent<Animator>();
        log = &model.AddComponent<EventLog>();
    }

    // A bare name is enough for a bone further down: "Arm" finds the one below Body.
    Transform& Bone(const char* path) const { return *AnimationRig::Locate(animator->GetTransform(), path); }
    float Reach() const { return Bone("Arm").LocalPosition().x; }
    bool IsIn(const char* state, int layer = 0) const
    {
        return animator->GetCurrentAnimatorStateInfo(layer).IsName(state);
    }

    LooseAssets assets;
    Animator* animator = nullptr;
    EventLog* log = nullptr;
};

TEST_F(AnimatorTest, TakesTheFirstTransitionThatHolds)
{
    // Throw does not loop, so Run, although true, has to wait for its 0.25 s to finish and shows
    // on the fourth frame. An unknown parameter such as Fly changes nothing.
    const struct
    {
        std::function<void()> act;
        const char* state;
    } steps[] = {
        {[] {}, "Idle"},
        {[&] { animator->SetFloat("Sp", 2); }, "Dance"},
        {[&] { animator->SetInteger(Animator::StringToHash("Level"), 3); }, "Idle"},
        {[&] { animator->SetBool("Cut", true); }, "Cut"},
        {[&] { animator->SetBool(std::string("Run"), true); }, "Run"},
        {[&] { animator->SetBool("Fly", true); }, "Run"},
        {[&] { animator->SetTrigger("Throw"); }, "Throw"},
        {[] {}, "Throw"},
        {[] {}, "Throw"},
        {[] {}, "Run"},
        {[&] { animator->SetTrigger("Dead"), animator->ResetTrigger("Dead"); }, "Run"},
        {[&] { animator->SetTrigger("Throw"), animator->SetTrigger("Dead"); }, "Dead"},
        {[] { Run(9); }, "Dead"},
    };
    for (const auto& step : steps)
    {
        step.act();
        Run();
        ASSERT_TRUE(IsIn(step.state)) << "step " << &step - steps;
    }
    EXPECT_TRUE(IsIn("Toss", 1));
}

TEST_F(AnimatorTest, FadesFromTheRestPoseAndLaysLayersOverIt)
{
    animator->SetBool("Run", true);
    Run(2);
    // Two frames are 0.25 s of the 0.5 s fade, which makes one half. The track's position is added
    // to the rest position, 1 + 2 / 2 = 2, while its scale multiplies the rest scale: halfway from
    // 2 to 2 * 3 = 6 is 4.
    EXPECT_EQ(Bone("Body").LocalPosition(), (Vector3{0, 2, 0}));
    EXPECT_EQ(Bone("Body").LocalScale(), (Vector3{4, 4, 4}));

    // An interrupted fade goes on from where it was.
    animator->SetBool("Run", false);
    Run();
    // The arm stood at 2, half of its 4, when the fade was interrupted. One frame of the 0.25 s
    // fade to Idle brings it halfway from there to 0.
    EXPECT_EQ(Reach(), 1);
    Run();
    EXPECT_EQ(Bone("Body").LocalScale(), (Vector3{2, 2, 2}));

    animator->SetBool("Run", true);
    animator->SetLayerWeight(1, 0.25f);
    // There is no layer 9, and the call has to pass without effect.
    animator->SetLayerWeight(9, 1);
    Run(5);
    // A layer blends towards its own value instead of adding it: 4 * 0.75 - 4 * 0.25 = 2. It has
    // no track for the body, which keeps its full 1 + 2 = 3.
    EXPECT_EQ(Reach(), 2);
    EXPECT_EQ(Bone("Body").LocalPosition().y, 3);
}

TEST_F(AnimatorTest, LeavesASpinByTheShorterWay)
{
    animator->SetFloat("Sp", 2);
    Run(7);
    animator->SetFloat("Sp", 0);
    Run();
    // Dance turns 45 degrees a frame, so seven frames reach 315, which is also -45. Halfway
    // through the fade to Idle that leaves -22.5, or 337.5; the longer way would give 157.5.
    EXPECT_NEAR(Bone("Body").LocalEulerAngles().y, 337.5f, 0.01);
}

TEST_F(AnimatorTest, SendsEachEventOnceAtTheSpeedOfItsState)
{
    animator->SetBool("Cut", true);
    // Five frames cover 0.625 s, more than one loop of 0.5 s, so the event at 0 comes a second
    // time.
    Run(5);
    EXPECT_THAT(std::exchange(log->lines, {}), ElementsAre("Lift", "Chop7", "Lift"));

    // At speed 0 no transition is taken either, so the trigger stays set until it is reset.
    animator->speed = 0;
    animator->SetTrigger("Throw");
    Run(9);
    EXPECT_TRUE(log->lines.empty());
    EXPECT_TRUE(animator->GetBool("Throw"));
    animator->ResetTrigger("Throw");

    animator->speed = 1;
    // One frame now spans 0.125 * 4e6 = 500,000 s, a million loops. Each event is still sent just
    // once, in order from where the clip stood, 0.125 s into its loop: first Chop, then Lift.
    animator->SetFloat("CutSpeed", 4e6f);
    Run();
    EXPECT_THAT(std::exchange(log->lines, {}), ElementsAre("Chop7", "Lift"));

    animator->SetBool("Cut", false);
    animator->SetTrigger("Throw");
    Run();
    EXPECT_TRUE(Bone("Knife").Object().ActiveSelf());
    // Throw can interrupt itself. The state is left and entered again after 0.125 s, so the first
    // round never reaches its Thrown at 0.25 s.
    animator->SetTrigger("Throw");
    Run(4);
    EXPECT_THAT(log->lines, ElementsAre("+throw", "-throw", "+throw", "Thrown", "-throw"));
    EXPECT_FALSE(Bone("Knife").Object().ActiveSelf());
}

TEST_F(AnimatorTest, PlaysAStateAtATimeAndStartsOverWhenPooled)
{
    EXPECT_FALSE(animator->Play("Toss", 0));
    EXPECT_TRUE(animator->Play("Throw", 0, 0.5f));
    // Asking for the state that is already playing does not rewind it. The arm is therefore posed
    // at the middle of 0 to 8, even though speed 0 keeps time from moving.
    animator->Play("Throw");
    animator->speed = 0;
    Run();
    EXPECT_EQ(Reach(), 4);

    animator->SetBool("Run", true);
    animator->SetLayerWeight(1, 1);
    animator->Object().SetActive(false);
    animator->Object().SetActive(true);
    // The pose and the parameters are back at their beginnings as soon as the object is active
    // again, without waiting for a frame.
    EXPECT_EQ(Reach(), 0);
    EXPECT_FALSE(animator->GetBool("Run"));
    EXPECT_EQ(animator->GetInteger("Level"), 2);
}

TEST_F(AnimatorTest, SurvivesWhatItsListenersDo)
{
    // The lambdas reach animator and log through the fixture, so each acts on the model that Make
    // has just built.
    const std::function<void()> reactions[] = {
        [&] { animator->SetController(nullptr); }, [&] { animator->Object().SetActive(false); },
        [&] { animator->Object().DestroyImmediate(); }, [&] { animator->Play("Throw"); },
        [&] { Bone("Arm").Object().Destroy(), log->react = nullptr; }};
    for (const auto& reaction : reactions)
    {
        CapturedLog errors;
        Make(R"("anim/cook.controller")");
        log->react = reaction;
        animator->SetBool("Cut", true);
        // At speed 4 a frame covers a whole loop of 0.5 s, so a reaction can strike while further
        // events of the same frame are still due.
        animator->SetFloat("CutSpeed", 4);
        Run(6);
        EXPECT_TRUE(errors.lines.empty());
        SceneManager::Clear();
    }
}

TEST_F(AnimatorTest, AnOverrideControllerReplacesClipsByName)
{
    // A clip is matched by its file name without folder and extension, so "run" stands for
    // anim/run.clip.
    Make(
        R"({"base": "anim/cook.controller", "overrides": {"run": {"length": 3, "tracks": {"Arm": {"position.x": 9}}}}})");
    animator->SetBool("Run", true);
    Run(4);
    EXPECT_EQ(Reach(), 9);
    EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).length, 3);
    EXPECT_EQ(animator->Controller()->Overrides().at(0).name, "run");

    animator->SetController(AssetSource::Load<AnimatorController>("anim/cook.controller"));
    EXPECT_EQ(Reach(), 0);
    // The override did not touch the base controller's own clip.
    EXPECT_EQ(animator->Controller()->Clips().at(0).clip->Length(), 0.75f);
}

TEST_F(AnimatorTest, LooksAtSomethingWithinItsReach)
{
    auto& gazer = animator->Object().AddComponent<Gazer>();
    gazer.position = {5, 1, 5};
    Run(3);
    // Seen from the body at (0, 1, 0), the target lies 45 degrees to the side. The body takes half
    // of that by its weight of 0.5, and the head, with a weight of 1, ends up facing the target.
    EXPECT_NEAR(Bone("Body").EulerAngles().y, 22.5f, 0.01);
    EXPECT_NEAR(Bone("Head").EulerAngles().y, 45, 0.01);

    gazer.position = {1, 1, -5};
    Run();
    // The target is now nearly behind, at about 169 degrees, and the clamp of 0.5 stops the head
    // at half of 180.
    EXPECT_NEAR(Bone("Head").EulerAngles().y, 90, 0.01);

    gazer.Destroy();
    Run();
    EXPECT_EQ(Bone("Head").Rotation(), Quaternion());
}

TEST(AnimationClip, InterpolatesAsItSaysUnlessAnObjectHasItsOwn)
{
    const auto clip = AnimationClip::Read(*Json::Parse(R"({"interpolation": "step", "tracks": {
        "Lamp": {"position.x": [0, 1]}, "Lift": {"position.x": [0, 1], "interpolation": "linear"}}})"));
    EXPECT_EQ(clip->Tracks().at(0).curve.Evaluate(0.25f), 0);
    EXPECT_EQ(clip->Tracks().at(1).curve.Evaluate(0.25f), 0.25f);
}

TEST_F(AnimatorTest, BrokenControllersAndClipsAreLoggedAndMoveNothing)
{
    assets.Add("anim/torn.clip", R"({"tracks": {"Arm": {"posi)");
    // This controller is its own base, so loading has to notice the circle instead of following it
    // forever.
    assets.Add("anim/self.controller", R"({"base": "anim/self.controller", "overrides": {}})");
    for (const char* controller : {
             R"("anim/none.controller")",
             R"("anim/self.controller")",
             R"("anim/run.clip")",
             R"([])",
             R"({"states": {}})",
             R"({"states": {"A": "anim/torn.clip"}})",
             R"({"states": {"A": {"length": 0}}})",
             R"({"states": {"A": {"tracks": {"Arm": {"colour": [0, 1]}}}}})",
             R"({"states": {"A": {"length": 1, "events": [[0.5]]}}})",
             R"({"states": {"A": {"speed": "Haste"}}})",
             R"({"states": {"A": {"behaviours": {"Nobody": {}}}}})",
             R"({"states": {"A": {}}, "transitions": [{"if": ""}]})",
             R"({"states": {"A": {}}, "transitions": [{"to": "B"}]})",
             R"({"floats": {"X": 0}, "states": {"A": {}}, "transitions": [{"to": "A", "if": "X>=1"}]})",
         })
    {
        CapturedLog errors;
        Make(controller);
        // Callers use the animator as usual even when its controller failed to load, so these
        // calls must do no harm.
        animator->SetTrigger("Throw");
        animator->Play("A");
        Run(2);
        EXPECT_FALSE(errors.lines.empty()) << controller;
        EXPECT_EQ(Reach(), 0);
    }
}

} // namespace
} // namespace brigade
