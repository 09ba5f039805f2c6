#pragma once

#include "platform/scene/Handle.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Slider.h"

namespace brigade
{

/// A developers' panel whose three sliders tune the battle camera. Each shows its value in a label below it.
class GamePlayerControl : public Component
{
public:
    Handle<Slider> CameraHeightSlider;
    Handle<Slider> CameraFoV;
    Handle<Slider> CameraEulerAngleX;

    // Each applies its slider's value, and writes it into the label if there is one.
    void OnCameraHeightChang(Label* label);
    void OnCameraFoVChange(Label* label);
    void OnCameraEulerAngleXChange(Label* label);

protected:
    void Describe(Fields& fields) override;
    void Start() override;

private:
    void Wire(const Handle<Slider>& slider, float value, float lowest, float highest,
              void (GamePlayerControl::*onChange)(Label*));
};

} // namespace brigade
