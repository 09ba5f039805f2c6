#include "framework/device/Gyro.h"

#include "platform/device/Gyroscope.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <algorithm>

namespace brigade
{

void Gyro::Describe(Fields& fields)
{
    fields("min_y", min_y);
    fields("max_y", max_y);
}

void Gyro::Start()
{
    Gyroscope::enabled = true;
    Gyroscope::updateInterval = 0.1f;
}

void Gyro::LateUpdate()
{
    // The angle runs from 0 up to 360: the upper half of it is a turn to the other side.
    const float tilt = Gyroscope::attitude.y;
    Vector3 angles = GetTransform().LocalEulerAngles();
    if (tilt >= 0 && tilt <= 180)
        angles.y = std::min(tilt, max_y);
    else
        angles.y = std::max(tilt < 0 ? tilt + 360 : tilt, min_y + 360);
    GetTransform().SetLocalEulerAngles(angles);
}

void Gyro::OnDestroy()
{
    Gyroscope::enabled = false;
}

} // namespace brigade
