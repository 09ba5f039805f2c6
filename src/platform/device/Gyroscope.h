#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// The attitude sensor. Its driver reads the settings here and fills in the attitude.
struct Gyroscope
{
    static inline bool enabled = false;
    static inline float updateInterval = 0; ///< in seconds

    /// Degrees about each axis, from 0 up to 360.
    static inline Vector3 attitude;
};

} // namespace brigade
