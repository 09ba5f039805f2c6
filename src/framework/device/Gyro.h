#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// Turns a scene object a little with the tilt of the phone.
class Gyro : public Component
{
public:
    float min_y = -10; ///< degrees about the vertical axis
    float max_y = 10;

protected:
    void Describe(Fields& fields) override;
    void Start() override;
    void LateUpdate() override;
    void OnDestroy() override;
};

} // namespace brigade
