/*
 * Drives components of a scene frame by frame: a test sets an input, such as a tilt or the place
 * of an object, calls Run so that the components update, and compares the resulting transform. The
 * last test needs no frames and sends a point to the screen and back.
 */
#include "framework/device/Gyro.h"
#include "framework/ui/UIFollowingMenu.h"
#include "platform/device/Gyroscope.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"
#include "support/Scene.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

class SceneComponentsTest : public SceneTest
{
};

TEST_F(SceneComponentsTest, GyroTurnsWithinItsLimits)
{
    Gyro& gyro = SceneObject::Create("hall").AddComponent<Gyro>();
    gyro.GetTransform().SetLocalEulerAngles({5, 0, 0});
    // The tilt is held within 10 degrees to either side: 30 gives 10, while 300 is the same as -60
    // and gives 350. Exactly 180 still turns to the positive side.
    for (const auto& [tilt, angle] : std::initializer_list<std::pair<float, float>>{
             {30, 10}, {5, 5}, {0, 0}, {300, 350}, {200, 350}, {355, 355}, {-5, 355}, {180, 10}})
    {
        Gyroscope::attitude.y = tilt;
        Run();
        const Vector3 angles = gyro.GetTransform().LocalEulerAngles();
        EXPECT_NEAR(angles.y, angle, 1e-3f) << tilt;
        EXPECT_NEAR(angles.x, 5, 1e-3f);
    }
    EXPECT_TRUE(Gyroscope::enabled);
    gyro.Object().Destroy();
    Run();
    EXPECT_FALSE(Gyroscope::enabled);
}

TEST_F(SceneComponentsTest, UiFollowsAnObjectOfTheScene)
{
    Camera& main = SceneObject::Create("main").AddComponent<Camera>();
    main.isMain = true;
    main.fieldOfView = 8.5f;
    main.GetTransform().SetPosition({0, 0, -100});
    Camera& ui = SceneObject::Create("ui").AddComponent<Camera>();
    ui.isOrthographic = true;
    ui.orthographicSize = 540;
    Transform& canvas = SceneObject::Create("canvas").GetTransform();
    canvas.SetPosition({0, 100, 0});

    SceneObject& chef = SceneObject::Create("chef");
    auto& plate = SceneObject::Create("plate", &canvas).AddComponent<UIFollowingMenu>();
    Run();
    plate.SetFocus(&chef, &ui);
    const auto expectAt = [&](Vector3 place) {
        EXPECT_LT(Length(plate.GetTransform().LocalPosition() - place), 0.05f)
            << plate.GetTransform().LocalPosition().y;
    };
    expectAt({0, -100, 0});
    EXPECT_NEAR(plate.GetTransform().LocalScale().y, 0.925f, 1e-4f);

    // At the upper border of the one camera's view, and so of the other's.
    chef.GetTransform().SetPosition({0, 7.4314f, 0});
    Run();
    // Half the view height at distance 100 is 100 * tan(4.25 degrees) = 7.4314, which the other
    // camera shows at 540. The canvas lies at 100, so 440 is left.
    expectAt({0, 440, 0});

    chef.SetActive(false);
    Run();
    // While its target is inactive, the plate waits at this far place.
    expectAt({1000, 1000, 1000});
    chef.SetActive(true);
    Run();
    expectAt({0, 440, 0});

    main.Object().Destroy();
    chef.GetTransform().SetPosition({0, 0, 0});
    Run();
    // Without a main camera the plate keeps its last place, although the chef has moved.
    expectAt({0, 440, 0});
}

TEST_F(SceneComponentsTest, CameraPointsComeBack)
{
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({1, 2, 3});
    camera.GetTransform().SetEulerAngles({30, 40, 50});
    for (const bool isOrthographic : {false, true})
    {
        camera.isOrthographic = isOrthographic;
        const Vector3 point{4, 5, 16};
        EXPECT_LT(Length(camera.ScreenToWorldPoint(camera.WorldToScreenPoint(point)) - point), 1e-3f);
    }
}

} // namespace
} // namespace brigade
