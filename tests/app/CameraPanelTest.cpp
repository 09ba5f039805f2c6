/*
 * Ties a panel of three sliders to the battle camera and checks both directions: the sliders first
 * take over the camera's values, then drive it. The battle comes first because the camera instance
 * is read from it, and one frame has to pass before the sliders hold their starting values.
 */
#include "client/states/GamePlayerControl.h"
#include "platform/render/Camera.h"
#include "support/app/AppTest.h"
#include "view/camera/CameraControl.h"

namespace brigade
{
namespace
{

class CameraPanel : public AppTest
{
protected:
    // The label sits on the slider's own object, so the test can read the shown number under the
    // slider's name.
    static Slider& AddSlider(const std::string& name)
    {
        SceneObject& object = SceneObject::Create(name);
        object.AddComponent<RectTransform>();
        object.AddComponent<Label>();
        return object.AddComponent<Slider>();
    }
};

TEST_F(CameraPanel, StartsAtTheCamerasValuesAndTunesThem)
{
    Start().EnterBattle(1001);
    CameraControl& camera = *CameraControl::Instance();
    const float fieldOfView = camera.CameraComponent->fieldOfView;
    const Vector3 angles = camera.GetTransform().EulerAngles();

    auto& panel = SceneObject::Create("Panel").AddComponent<GamePlayerControl>();
    panel.CameraHeightSlider = &AddSlider("HeightSlider");
    panel.CameraFoV = &AddSlider("FieldOfViewSlider");
    panel.CameraEulerAngleX = &AddSlider("PitchSlider");
    app->Frame();
    EXPECT_FLOAT_EQ(panel.CameraFoV->Value(), fieldOfView);
    EXPECT_NEAR(panel.CameraEulerAngleX->Value(), angles.x, 0.01);

    panel.CameraHeightSlider->SetValue(7.9f);
    panel.CameraFoV->SetValue(100);
    panel.CameraEulerAngleX->SetValue(40);
    // The text drops the fraction while the camera keeps it: 7.9 reads "7". The field of view
    // stops at 90 although 100 was set.
    EXPECT_EQ(app->TextOf("HeightSlider"), "7");
    EXPECT_FLOAT_EQ(camera.Height, 7.9f);
    EXPECT_FLOAT_EQ(camera.CameraComponent->fieldOfView, 90);
    EXPECT_NEAR(camera.GetTransform().EulerAngles().x, 40, 0.01);
    EXPECT_NEAR(camera.GetTransform().EulerAngles().y, angles.y, 0.01);
}

} // namespace
} // namespace brigade
