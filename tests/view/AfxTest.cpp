/*
 * Tests the players that run timed clips on a figure: toggled nodes, effects, scale curves,
 * materials and sounds, next to its animations. The fixture packs small made-up assets, opens them
 * and builds a figure from a blueprint; a test then starts a clip from a record, runs frames and
 * looks at the scene. A frame lasts 0.125 seconds, and the expected values are counted in such
 * frames. Clips end by their own time, by the end of the animation, by a new animation, or when
 * the player is cleared or disabled, and each must put back what it changed.
 */
#include "framework/sound/AudioManager.h"
#include "platform/animation/Animator.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/Blueprint.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Scene.h"
#include "support/Tone.h"
#include "view/ViewComponents.h"
#include "view/afx/AFXUIBehaviour.h"

#include "PB_AFXData.pb.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

namespace brigade
{

namespace
{

using namespace PB_AFXData;

// Reads a record from protobuf text format. A text that does not parse fails the test and is
// printed, but the test goes on with the record as it is.
template <class Record>
Record AfxRecord(const std::string& text)
{
    Record record;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &record)) << text;
    return record;
}

/// A figure whose animations all last half a second: four frames.
class EffectPlayer : public SceneTest
{
protected:
    EffectPlayer()
    {
        // Comes before the first figure, whose blueprint names AFXUIBehaviour.
        RegisterViewComponents();
        // The states last 9 seconds here and 0.5 in the overriding controller below. A player that
        // took the base length would wait 72 frames instead of 4, and the timing tests would fail.
        assets.Add("Fx/@fx/Base.controller", R"({"triggers": ["Wave", "UIIdle", "UIShowIdle", "UIWin", "UIWin_B"],
            "states": {"Wave": {"length": 9}, "UIIdle": {"length": 9}, "UIShowIdle": {"length": 9},
                       "UIWin": {"length": 9}, "UIWin_B": {"length": 9}},
            "transitions": [{"to": "Wave", "if": "Wave"}, {"to": "UIIdle", "if": "UIIdle"}, {"to": "UIWin", "if": "UIWin"},
                            {"to": "UIShowIdle", "if": "UIShowIdle"}, {"to": "UIWin_B", "if": "UIWin_B"}]})");
        assets.Add("Fx/@fx/Short.clip", R"({"length": 0.5})");
        assets.Add("Fx/@fx/Figure.controller", R"({"base": "Fx/@fx/Base.controller", "overrides": {
            "Wave": "Fx/@fx/Short.clip", "UIIdle": "Fx/@fx/Short.clip", "UIShowIdle": "Fx/@fx/Short.clip",
            "UIWin": "Fx/@fx/Short.clip", "UIWin_B": "Fx/@fx/Short.clip"}})");
        assets.Add("Fx/@fx/Spark.model", R"({"name": "Spark", "ParticleSystem": {}})");
        // The gloss equals the number in the file name, so Shown can tell the materials apart by
        // it.
        for (const int gloss : {1, 2, 3})
            assets.Add(fmt::format("Fx/@fx/{}.mat", gloss), fmt::format(R"({{"_Gloss": {}}})", gloss));
        assets.Add("Fx/@fx/Beep.wav", Tone(0.25));
        assets.Add("Data/@Afx/UI/Afx_Broken.bytes", "\xFF\xFF");
        // Keys and values pair up by index: the first Greet means Wave with the hat, the second
        // UIWin, and NoValue has no partner. The figure is called Figure(Clone), so the file is
        // found without the suffix.
        assets.Add("Data/@Afx/UI/Afx_Figure.bytes", AfxRecord<PB_AFX>(R"(
            afxKeys: ["Greet", "Greet", "NoValue"]
            afxValues { name: "Wave" actives { name: "Hat" active: true duration: 9 } }
            afxValues { name: "UIWin" })")
                                                        .SerializeAsString());
        assets.Open();
        player = &NewFigure("Figure(Clone)");
    }

    static AFXUIBehaviour& NewFigure(std::string_view name)
    {
        // Layer, offset and the hand's scale of 3 differ from the defaults so that effects reveal
        // whether they take them over. With randomMin and randomMax both 2, the number of idles
        // between two shows is fixed. Body and Arm each have a renderer, for changes with and
        // without children.
        const std::string text = fmt::format(R"({{"name": "{}", "layer": 5, "position": [10, 0, 0],
            "Animator": {{"controller": "Fx/@fx/Figure.controller"}}, "AFXUIBehaviour": {{"randomMin": 2, "randomMax": 2}},
            "children": [{{"name": "Hat", "active": false}}, {{"name": "Hand", "position": [0, 1, 0], "scale": 3}},
                         {{"name": "Body", "shapes": [{{"ball": 1}}], "children": [{{"name": "Arm", "shapes": [{{"ball": 1}}]}}]}}]}})",
                                             name);
        return *Blueprint::Parse(text)->Instantiate().GetComponent<AFXUIBehaviour>();
    }

    // The path is relative to the figure and must exist, as the result of Find is dereferenced.
    Transform& Node(std::string_view path) const { return *player->GetTransform().Find(path); }
    bool WearsHat() const { return Node("Hat").Object().ActiveSelf(); }
    bool IsIn(std::string_view state) const
    {
        return player->AfxAnimator->GetCurrentAnimatorStateInfo(0).IsName(state);
    }

    /// The number of the material that a node shows; 0 for its own.
    int Shown(std::string_view path) const
    {
        const auto material = Node(path).GetComponent<MeshRenderer>()->SharedMaterial();
        return material == Material::Default() ? 0 : static_cast<int>(material->GetFloat("_Gloss"));
    }

    /// Whether the hat is on now and after each of the next frames.
    std::string HatOverFrames(int frames)
    {
        // The first sign is taken before any frame, so the text is one longer than the number of
        // frames.
        std::string seen(1, WearsHat() ? '#' : '.');
        for (int i = 0; i < frames; ++i)
        {
            Run();
            seen += WearsHat() ? '#' : '.';
        }
        return seen;
    }

    CapturedLog log;
    PackedAssets assets;
    // Belongs to the scene. A test may point it at another figure, and the helpers then look at
    // that one.
    AFXUIBehaviour* player = nullptr;
};

// Sign i shows the hat at i × 0.125 seconds. A clip from 0.2 for 0.55 ends at 0.75, so it is on at
// 0.25 to 0.625, signs 2 to 5, and already off at 0.75. A duration of 0.00001 still shows once, a
// shorter positive one not at all, and a negative one until the next frame. The flagged clips end
// with the animation at 0.5, sign 4; one that would start at 0.7 never does.
TEST_F(EffectPlayer, ClipsRunByTheirTimesAndEndWithTheAnimationWhenFlagged)
{
    const std::pair<const char*, const char*> cases[] = {
        {"duration: 0.25", "##......"},
        {"startTime: 0.2 duration: 0.55", "..####.."},
        {"duration: 0.00001", "#......."},
        {"duration: 0.000009", "........"},
        {"duration: -1", "#......."},
        {"startTime: -1 duration: 9", "........"},
        {"duration: 9", "########"},
        {"duration: 9 stopAtAnimationStop: true", "####...."},
        {"duration: 9 stopAtAnimationEnd: true", "####...."},
        {"startTime: 0.7 duration: 9 stopAtAnimationEnd: true", "........"},
    };
    for (const auto& [timing, expected] : cases)
    {
        // The plain scene player, which plays nothing after the end.
        player->SetEnabled(false);
        auto& plain = player->Object().AddComponent<AFXSceneBehaviour>();
        plain.PlayAnimation(AfxRecord<PB_AFXAnimation>(
            fmt::format(R"(name: "Wave" actives {{ name: "Hat" active: true {} }})", timing)));
        EXPECT_EQ(HatOverFrames(7), expected) << timing;
        // Disabling ends clips that still run, such as those of 9 seconds, and so gives the next
        // case a bare head to start from.
        plain.SetEnabled(false);
        EXPECT_FALSE(WearsHat()) << timing;
    }
}

TEST_F(EffectPlayer, PlaysTheFirstEntryOfItsFileAndOtherwiseTheBareAnimation)
{
    player->PlayAnimation("UIIdle", true);
    EXPECT_TRUE(IsIn("UIIdle"));

    // The second Greet would lead to UIWin without a hat, so Wave with the hat proves that the
    // first entry wins.
    player->PlayAnimation("Greet", false);
    Run();
    EXPECT_TRUE(IsIn("Wave"));
    EXPECT_TRUE(WearsHat());

    // The hat was due for 9 seconds, so its time cannot be what removed it.
    player->PlayAnimation("NoValue", false);
    EXPECT_FALSE(WearsHat()) << "a new animation ends the clips of the last";

    // Broken has a file that does not parse and Unknown has none; both must fall back to the plain
    // animation.
    for (const char* const name : {"Broken", "Unknown"})
    {
        player = &NewFigure(name);
        player->PlayAnimation("UIWin", false);
        Run();
        EXPECT_TRUE(IsIn("UIWin")) << name;
    }
}

TEST_F(EffectPlayer, EffectsFollowTheirBoneAsAskedAndComeBackFromThePoolFree)
{
    struct Case
    {
        const char* flags;
        Vector3 position; ///< after the hand has moved up by 1 and turned by 90 degrees
        float yaw;
    };
    // All take the same instance in turn.
    const Case cases[] = {
        {"positionByBone: true", {11, 2, 0}, 10},
        {"", {11, 1, 0}, 10},
        {"rotationByBone: true", {11, 1, 0}, 100},
        {"positionByBone: true rotationByBone: true", {10, 2, -3}, 100},
    };
    // The hand starts at 10,1,0, and the offset of 1 puts the effect at 11,1,0, not multiplied by
    // the hand's scale. Following the position alone adds the move: 11,2,0. Following the rotation
    // alone adds 90 to the yaw of 10. With both, the offset is scaled by 3 and turned with the
    // hand, from 3,0,0 to 0,0,-3, which gives 10,2,-3.
    for (const Case& c : cases)
    {
        // The last case left the hand raised and turned; it must be back before PlayFx, which
        // places the effect by it.
        Node("Hand").SetLocalPosition({0, 1, 0});
        Node("Hand").SetLocalEulerAngles({});
        player->PlayFx(
            AfxRecord<PB_AFXEffect>(fmt::format(R"(name: "Fx/@fx/Spark.model" attachBone: "Hand" duration: 9 {}
            position {{ x: 1 }} rotation {{ y: 10 }} scale {{ x: 2 y: 2 z: 2 }})",
                                                c.flags)));
        // Asks for an active system, since instances waiting in the pool are inactive.
        const auto* const spark = SceneManager::FindComponent<ParticleSystem>([](const ParticleSystem& system)
                                                                              { return system.IsActiveAndEnabled(); });
        ASSERT_NE(spark, nullptr);
        Node("Hand").SetLocalPosition({0, 2, 0});
        Node("Hand").SetLocalEulerAngles({0, 90, 0});
        Run();

        EXPECT_NEAR(Length(spark->GetTransform().Position() - c.position), 0, 1e-3) << c.flags;
        EXPECT_NEAR(spark->GetTransform().EulerAngles().y, c.yaw, 1e-2) << c.flags;
        EXPECT_EQ(spark->GetTransform().LocalScale().x, 2);
        EXPECT_EQ(spark->Object().Layer(), 5);
        // Returns the instance to the pool. If it kept following the hand, the second case would
        // end at a height of 2 instead of 1.
        player->Clear();
        EXPECT_FALSE(spark->IsActiveAndEnabled());
    }
}

TEST_F(EffectPlayer, ScaleCurvesReplaceTheScaleOverTheClipAndRestoreIt)
{
    // Key times are fractions of the clip, whose 2 seconds are 16 frames. The first frame shows
    // the curve at its start, 1, and the ninth at 1 second, half way, 5. Axes without keys become
    // 1 and not the hand's 3. By the sixteenth frame the clip is over and the old scale returns,
    // not the last key's 2.
    player->PlayScale(AfxRecord<PB_AFXScale>(R"(nodeName: "Hand" duration: 2
        scaleXKeys { time: 0 value: 1 } scaleXKeys { time: 0.5 value: 5 } scaleXKeys { time: 1 value: 2 })"));
    Run();
    EXPECT_EQ(Node("Hand").LocalScale(), (Vector3{1, 1, 1}));
    Run(8);
    EXPECT_EQ(Node("Hand").LocalScale(), (Vector3{5, 1, 1}));
    Run(7);
    EXPECT_EQ(Node("Hand").LocalScale(), (Vector3{3, 3, 3}));
}

TEST_F(EffectPlayer, ARecordOfAKeyKeepsAllOfIt)
{
    // The numbers all differ, so two fields swapped on the way would be noticed.
    const Keyframe key{0.5f, 2, 3, 4, 0.25f, 0.75f, WeightedMode::Both, 34};
    const Keyframe copy = AFXBehaviour::KeyframeToEngine(AFXBehaviour::KeyframeToPB(key));
    const auto all = [](const Keyframe& one)
    {
        return std::tuple(one.time, one.value, one.inTangent, one.outTangent, one.inWeight, one.outWeight,
                          one.weightedMode, one.tangentMode);
    };
    EXPECT_EQ(all(copy), all(key));
}

// The higher priority wins, and among equals the later change. The flag extends a change to the
// children, so Arm shows 1 while Body shows 2. A priority of -1 ranks below the renderer's own
// material: that change is never reverted here, yet both nodes end at 0.
TEST_F(EffectPlayer, ARendererShowsItsHighestAndLatestMaterialChange)
{
    const int high = player->ChangeMaterial("Body", false, "Fx/@fx/2.mat", 2);
    const int low = player->ChangeMaterial("Body", true, "Fx/@fx/1.mat", 1);
    const int later = player->ChangeMaterial("Body", false, "Fx/@fx/3.mat", 1);
    player->ChangeMaterial("Body", true, "Fx/@fx/3.mat", -1);
    EXPECT_EQ(Shown("Body"), 2);
    EXPECT_EQ(Shown("Body/Arm"), 1);

    // Reverting out of order uncovers the next best change each time: 3 under 2, then 1, then the
    // own material. An id works once.
    for (const auto& [reverted, shown] : {std::pair{high, 3}, {later, 1}, {low, 0}})
    {
        EXPECT_TRUE(player->RevertMaterial(reverted));
        EXPECT_FALSE(player->RevertMaterial(reverted));
        EXPECT_EQ(Shown("Body"), shown);
    }
    EXPECT_EQ(Shown("Body/Arm"), 0);
    EXPECT_EQ(player->ChangeMaterial("Tail", false, "Fx/@fx/1.mat", 1), -1);
}

TEST_F(EffectPlayer, AChangeByNameOutlastsAnimationsButNotThePlayer)
{
    const int first = player->ChangeMaterial("Body", false, "Fx/@fx/1.mat", 1);
    player->PlayAnimation("Wave", true, false);
    // Ten frames are 1.25 seconds, so the looping animation has come round twice.
    Run(10);
    EXPECT_EQ(Shown("Body"), 1);

    player->SetEnabled(false);
    EXPECT_EQ(Shown("Body"), 0);

    player->SetEnabled(true);
    player->ChangeMaterial("Body", false, "Fx/@fx/2.mat", 1);
    // If ids were reused, this stale one could take away the change just made.
    EXPECT_FALSE(player->RevertMaterial(first)) << "an id is never used again";
    EXPECT_EQ(Shown("Body"), 2);
}

TEST_F(EffectPlayer, AChangeRevertedWhileItWaitsNeverStarts)
{
    const auto record =
        AfxRecord<PB_AFXChangeMaterial>(R"(name: "Body" materials: "Fx/@fx/1.mat" startTime: 0.25 duration: 1)");
    EXPECT_TRUE(player->RevertMaterial(player->PlayChangeMaterial(record, 1)));
    // Three frames reach 0.375 seconds, past the start at 0.25, so a change that was still queued
    // would show by now.
    Run(3);
    EXPECT_EQ(Shown("Body"), 0);
}

TEST_F(EffectPlayer, ASoundEndsWithItsClipButSparesTheNextUserOfItsSource)
{
    const auto playing = []
    { return SceneManager::FindComponent<AudioSource>([](const AudioSource& source) { return source.IsPlaying(); }); };

    player->PlayAudio(AfxRecord<PB_AFXRandomAudio>("duration: 1"));
    EXPECT_EQ(playing(), nullptr);
    // The tone lasts 0.25 seconds, but the clip's 0.1 is over within one frame and must cut it
    // short.
    player->PlayAudio(AfxRecord<PB_AFXRandomAudio>(R"(audioPaths: "Fx/@fx/Beep.wav" duration: 0.1)"));
    EXPECT_NE(playing(), nullptr);
    Run();
    EXPECT_EQ(playing(), nullptr);

    player->PlayAudio(AfxRecord<PB_AFXAudio>(R"(audioPath: "Fx/@fx/Beep.wav" duration: 1)"));
    const AudioSource* const source = playing();
    // After 0.5 seconds the tone of 0.25 has run out while the clip of 1 second goes on. Its
    // source is idle, so PlaySound hands out the same one.
    Run(4);
    ASSERT_EQ(AudioManager::Instance()->PlaySound(AudioClip::Parse(Tone(9)), AudioSourceType::Effect, false, 0),
              source);
    // The clip ends at 1 second, within these frames. It must not stop the source, which now plays
    // the 9-second sound of another user.
    Run(8);
    EXPECT_EQ(playing(), source);
}

TEST_F(EffectPlayer, AFigureIdlesAndShowsOffInTurnAndKeepsTheMoodOfAWin)
{
    const auto nextStates = [this](int count)
    {
        std::vector<std::string> states;
        for (int i = 0; i < count; ++i)
        {
            // A round is four frames, the length of one animation. Looking after two samples it in
            // the middle, away from the changeover.
            Run(2);
            for (const char* const state : {"Wave", "UIIdle", "UIShowIdle", "UIWin", "UIWin_B"})
                if (IsIn(state))
                    states.push_back(state);
            Run(2);
        }
        return states;
    };

    player->PlayAnimation("Wave", false, false);
    // After a single Wave the figure idles twice, as the blueprint's range of 2 to 2 demands,
    // shows off once and begins again.
    EXPECT_THAT(nextStates(6), testing::ElementsAre("Wave", "UIIdle", "UIIdle", "UIShowIdle", "UIIdle", "UIIdle"));
    Run();
    player->PlayAnimation("Wave", true, false);
    EXPECT_THAT(nextStates(3), testing::ElementsAre("Wave", "Wave", "Wave"));
    Run();
    player->PlayAnimation("UIWin", false, false);
    // A win is followed by UIWin_B over and over in place of the usual idles.
    EXPECT_THAT(nextStates(5), testing::ElementsAre("UIWin", "UIWin_B", "UIWin_B", "UIWin_B", "UIWin_B"));
}

} // namespace

} // namespace brigade
