#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// One predicted move, which the simulation has yet to confirm.
struct PredictionViewData
{
    int PredictionViewFrame = 0; ///< the step that is expected to execute it
    Vector3 PredictionAxis;      ///< the local chef's stick direction; for other views the logic delta to repeat
    float PredictionSpeed = 0;   ///< the local chef's distance per step
    Vector3 PredictionOffset;    ///< how far the local chef's capsule really moved at the latest replay
};

} // namespace brigade
