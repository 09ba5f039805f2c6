#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// The sensor that tells how the device is held. Whoever reads the sensor looks at the wishes here and fills in the
/// answer.
struct Gyroscope
{
    static inline bool enabled = false;
    static inline float updateInterval = 0; ///< in seconds

    /// Degrees about each axis, from 0 up to 360.
    static inline Vector3 attitude;
};

} // namespace brigade
