#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

/// One step of movement that waits in a chef's queue.
struct PredictionLogicData
{
    int clientFrame = 0; ///< the step it was meant for
    bool executeDone = false;
    FPVector axisOriginal; ///< as received
    FPVector axis;         ///< as applied
    bool executeExtra = false;
};

/// One step of movement that the view has predicted.
struct PredictionViewData
{
    int predictionViewFrame = 0;
    Vector3 predictionAxis;
    float predictionSpeed = 0;
    Vector3 predictionOffset;
};

} // namespace brigade
