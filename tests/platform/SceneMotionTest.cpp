/*
 * Plays animations, camera paths, timelines, constraints and swinging bones in a small scene and
 * compares the poses after a number of frames. Run advances by frames that fit 0.125 seconds, and
 * the bone test also uses finer steps through FrameLoop. The fixture makes a main camera before
 * each test, which the path and the timeline move or change.
 */
#include "platform/animation/Animation.h"
#include "platform/animation/CameraPath.h"
#include "platform/animation/MotionBone.h"
#include "platform/animation/RotationConstraint.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/render/Camera.h"
#include "platform/scene/Blueprint.h"
#include "platform/ui/CanvasGroup.h"
#include "support/Scene.h"

#include <algorithm>

namespace brigade
{
namespace
{

class SceneMotionTest : public SceneTest
{
protected:
    template <class T>
    static T& Make(const char* model)
    {
        return *Blueprint::Parse(model)->Instantiate().GetComponentsInChildren<T>().at(0);
    }

    Camera& camera = Make<Camera>(R"({"position": [0, 5, 0], "Camera": {"isMain": true, "fieldOfView": 40}})");
};

TEST_F(SceneMotionTest, AnAnimationPlaysItsClipOnceAndAgainFromTheSameRest)
{
    auto& animation = Make<Animation>(R"({"position": [1, 0, 0], "CanvasGroup": {},
        "Animation": {"clip": {"length": 0.5, "tracks": {"": {"position.x": [0, 4], "alpha": [0, 0.5]}}}}})");
    EXPECT_EQ(animation.GetComponent<CanvasGroup>()->alpha, 0);
    // The position is added to the rest at x = 1, so half the clip gives 1 + 2 = 3. If the second
    // pass took the end of the first as its rest, it would give 7.
    for (int pass = 0; pass < 2; ++pass)
    {
        Run(2);
        EXPECT_EQ(animation.GetTransform().Position().x, 3);
        Run(3);
        EXPECT_FALSE(animation.IsPlaying());
        EXPECT_EQ(animation.GetComponent<CanvasGroup>()->alpha, 0.5f);
        animation.Play();
    }
}

TEST_F(SceneMotionTest, ACameraPathPassesItsPointsAndReportsItsProgress)
{
    auto& path = Make<CameraPath>(R"({"CameraPath": {"points": [
        {}, {"position": [4, 2, 0], "rotation": [0, 90, 0]}, {"position": [4, 2, 8]}]}})");
    const Transform& eye = camera.GetTransform();
    path.points[0].position = eye.Position();
    path.Play(1);
    Run(2);
    EXPECT_NEAR(eye.EulerAngles().y, 45, 0.01);
    // Halfway to the second point on a Catmull-Rom curve whose first point counts twice. In z that
    // is (0 + 0 + 0 - 8) / 16 = -0.5, where a straight line would give 0.
    EXPECT_LT(Length(eye.Position() - Vector3{2, 3.5f, -0.5f}), 1e-4);

    path.Pause();
    Run(9);
    path.Resume();
    Run(2);
    EXPECT_EQ(path.Progress(), 0.5f);
    EXPECT_EQ(eye.Position(), (Vector3{4, 2, 0}));

    Run(9);
    EXPECT_EQ(path.Progress(), 1);
    path.Stop();
    EXPECT_EQ(eye.Position(), (Vector3{4, 2, 8}));

    // No points and no duration must still count as finished, without a division by zero.
    path.points.clear();
    path.Play(0);
    Run();
    EXPECT_EQ(path.Progress(), 1);
}

TEST_F(SceneMotionTest, ATimelineChainsItsClipsAndPutsEverythingBack)
{
    // The second cue ends at 0.28 and the first begins at 0.3, both between the frames at 0.25 and
    // 0.375. The earlier one has to be brought to its end first, so that the other starts from 1
    // and reaches 1 + 2 = 3.
    auto& timeline = Make<TimelinePlayer>(R"({"children": [{"name": "Gate"}], "TimelinePlayer": {"cues": [
        {"start": 0.3, "target": "Gate", "clip": {"length": 0.5, "tracks": {"": {"position.y": [0, 2]}}}},
        {"target": "Gate", "clip": {"length": 0.28, "tracks": {"": {"position.y": [0, 1]}}}},
        {"start": 0.5, "onMainCamera": true, "clip": {"tracks": {"": {"fieldOfView": [30, 20]}}}}]}})");
    const Transform& gate = *timeline.GetTransform().Find("Gate");
    timeline.Play();
    Run(3);
    EXPECT_EQ(camera.fieldOfView, 40);
    Run(5);
    EXPECT_EQ(gate.Position().y, 3);
    EXPECT_EQ(camera.fieldOfView, 25);
    Run(5);
    EXPECT_FALSE(timeline.IsPlaying());
    EXPECT_EQ(camera.fieldOfView, 20);

    // The timeline has already ended by itself, yet the end poses stay until Stop puts back the
    // old values.
    timeline.Stop();
    EXPECT_EQ(gate.Position().y, 0);
    EXPECT_EQ(camera.fieldOfView, 40);
}

TEST_F(SceneMotionTest, ARotationConstraintFollowsItsSourceAndNotItsParent)
{
    auto& shadow = Make<RotationConstraint>(R"({"rotation": [30, 0, 0], "children": [{"RotationConstraint": {}}]})");
    shadow.source = camera.GetTransform();
    camera.GetTransform().SetEulerAngles({0, 90, 0});
    Run();
    EXPECT_NEAR(shadow.GetTransform().Forward().x, 1, 1e-5);
    // Up stays up, so the parent's tilt of 30 degrees does not come through.
    EXPECT_NEAR(shadow.GetTransform().TransformPoint({0, 1, 0}).y, 1, 1e-5);
}

TEST_F(SceneMotionTest, AMotionBoneLagsSwingsBackAndKeepsOutOfColliders)
{
    auto& bone = Make<MotionBone>(R"({"children": [
        {"name": "Hat", "MotionBone": {"tip": [0, 1, 0], "colliders": ["Ball"]}},
        {"name": "Ball", "position": [0, 1, 0.2], "active": false, "MotionBoneCollider": {}}]})");
    Transform& body = *bone.GetTransform().Parent();
    const auto lean = [&] { return bone.GetTransform().Rotation() * Vector3{0, 1, 0}; };
    Run();
    body.SetPosition({50, 0, 0});
    FrameLoop::Run(0.01);
    // The jump of 50 leaves the bone behind, but its lean is held at 0.5, the sine of 30 degrees.
    EXPECT_NEAR(lean().x, -0.5f, 1e-3);

    float overshoot = 0;
    for (int i = 0; i < 400; ++i)
    {
        FrameLoop::Run(0.01);
        overshoot = std::max(overshoot, lean().x);
    }
    EXPECT_GT(overshoot, 0.05f);
    EXPECT_NEAR(lean().x, 0, 1e-3);

    // The ball was inactive so far to leave the swing alone. It lies at z = 0.2 beside the tip and
    // pushes it towards negative z.
    body.Find("Ball")->Object().SetActive(true);
    Run(9);
    EXPECT_LT(lean().z, -0.2f);
    bone.SetEnabled(false);
    EXPECT_EQ(bone.GetTransform().LocalRotation(), Quaternion());
}

} // namespace
} // namespace brigade
