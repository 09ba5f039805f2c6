/*
 * Connects three sliders with the battle camera. Start has Wire give each slider its range and the
 * camera's present value, and only then a listener. After that, a moved slider runs its handler,
 * which updates the label, changes the camera and calls InitCameraSceneEdge.
 */
#include "client/states/GamePlayerControl.h"

#include "platform/render/Camera.h"
#include "platform/scene/Fields.h"
#include "view/camera/CameraControl.h"

namespace brigade
{

namespace
{

// The label drops the fraction but the caller gets the full value: 7.8 shows as "7".
float ShowSliderValue(const Slider& slider, Label* label)
{
    if (label)
        label->text = std::to_string(static_cast<int>(slider.Value()));
    return slider.Value();
}

} // namespace

void GamePlayerControl::Describe(Fields& fields)
{
    fields("CameraHeightSlider", CameraHeightSlider);
    fields("CameraFoV", CameraFoV);
    fields("CameraEulerAngleX", CameraEulerAngleX);
}

void GamePlayerControl::Start()
{
    const CameraControl& camera = *CameraControl::Instance();
    Wire(CameraHeightSlider, camera.Height, 5, 12, &GamePlayerControl::OnCameraHeightChang);
    // Without a camera component there is no start value, so this slider stays unwired.
    if (camera.CameraComponent)
        Wire(CameraFoV, camera.CameraComponent->fieldOfView, 0, 90, &GamePlayerControl::OnCameraFoVChange);
    Wire(CameraEulerAngleX, camera.GetTransform().EulerAngles().x, 0, 90,
         &GamePlayerControl::OnCameraEulerAngleXChange);
}

void GamePlayerControl::Wire(const Handle<Slider>& slider, float value, float lowest, float highest,
                             void (GamePlayerControl::*onChange)(Label*))
{
    if (!slider)
        return;
    // The range first, or the value would be clamped to the old one.
    slider->minValue = lowest;
    slider->maxValue = highest;
    // A camera height of 14 puts the slider at 12, but the camera keeps its 14 until the slider is
    // moved, since no listener is attached yet.
    slider->SetValue(value);
    const std::vector<Label*> labels = slider->Object().GetComponentsInChildren<Label>();
    // The first label found is used; without one the value is just not shown.
    const Handle<Label> label = labels.empty() ? nullptr : labels.front();
    ShowSliderValue(*slider, label.Get());
    // The float is ignored because the handlers read the slider themselves.
    slider->onValueChanged.AddListener([this, onChange, label](float) { (this->*onChange)(label.Get()); }, this);
}

void GamePlayerControl::OnCameraHeightChang(Label* label)
{
    CameraControl& camera = *CameraControl::Instance();
    camera.SetHeight(ShowSliderValue(*CameraHeightSlider, label));
    camera.InitCameraSceneEdge();
}

void GamePlayerControl::OnCameraFoVChange(Label* label)
{
    CameraControl& camera = *CameraControl::Instance();
    // Without a camera component the label is not updated either.
    if (camera.CameraComponent)
        camera.CameraComponent->fieldOfView = ShowSliderValue(*CameraFoV, label);
    camera.InitCameraSceneEdge();
}

void GamePlayerControl::OnCameraEulerAngleXChange(Label* label)
{
    CameraControl& camera = *CameraControl::Instance();
    // Starts from the present angles so that y and z survive the change of x.
    Vector3 angles = camera.GetTransform().EulerAngles();
    angles.x = ShowSliderValue(*CameraEulerAngleX, label);
    camera.GetTransform().SetEulerAngles(angles);
    camera.InitCameraSceneEdge();
}

} // namespace brigade
