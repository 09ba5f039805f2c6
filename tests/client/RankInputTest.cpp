#include "client/input/RankInputHelper.h"
#include "support/UiScene.h"

namespace brigade
{
namespace
{

class RankInput : public UiSceneTest
{
protected:
    RankInput()
    {
        model.GetTransform().SetLocalEulerAngles({0, 100, 0});
        helper.startThreshold = 10;
        helper.OnRayCastHit = [this](const std::string&) { ++taps; };
        helper.SetMode(&model);
    }

    /// The yaw of an object after one drag event of so many pixels to the right.
    float YawAfter(float pixels, const SceneObject& turned)
    {
        helper.OnBeginDrag({.position = {500, 0}, .delta = {}});
        helper.OnDrag({.position = {500 + pixels, 0}, .delta = {}});
        return turned.GetTransform().LocalEulerAngles().y;
    }

    void Tap(float moved, int framesHeld)
    {
        Point(Kind::PointerDown, {500, 300});
        Run(framesHeld);
        Point(Kind::PointerUp, {500 + moved, 300});
    }

    SceneObject& model = SceneObject::Create("Model");
    SceneObject& reward = SceneObject::Create("Reward", &model.GetTransform());
    RankInputHelper& helper =
        ShowOnCanvas(R"({"Graphic": {}})").GetTransform().GetChild(0)->Object().AddComponent<RankInputHelper>();
    int taps = 0;
};

TEST_F(RankInput, TurnsWithinItsLimitUntilItIsADisplay)
{
    for (const auto& [pixels, yaw] : {std::pair{-30, 130},
                                      {-31, 130},
                                      {-29, 159},
                                      {59, 100}, // within the limit
                                      {70, 30},
                                      {5, 30},
                                      {-5, 30},
                                      {-20, 50}}) // one event can leap it
        EXPECT_NEAR(YawAfter(pixels, model), yaw, 0.01) << pixels;

    helper.SetRewardId(0);
    EXPECT_NEAR(YawAfter(-200, model), 250, 0.01);
    helper.SetRewardId(7);
    EXPECT_NEAR(YawAfter(-90, reward), 90, 0.01);
    EXPECT_NEAR(YawAfter(-90, model), 250, 0.01);
}

TEST_F(RankInput, ReachesItsLimitPixelByPixel)
{
    for (int pixel = 0; pixel < 70; ++pixel)
        YawAfter(1, model);
    EXPECT_NEAR(model.GetTransform().LocalEulerAngles().y, 40, 0.02);
}

TEST_F(RankInput, OnlyAShortTapOnTheSpotCounts)
{
    EventSystem::DragThreshold = 50;
    for (const auto& [moved, frames, total] : {std::tuple{8, 0, 1}, {12, 0, 1}, {0, 5, 1}, {0, 1, 2}})
    {
        Tap(moved, frames);
        EXPECT_EQ(taps, total) << moved << " " << frames;
    }
    EventSystem::DragThreshold = EventSystem::DefaultDragThreshold;

    model.Destroy();
    Tap(0, 0);
    EXPECT_EQ(taps, 2);
}

} // namespace
} // namespace brigade
