#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade::physics
{

struct TimeStep
{
    FP Dt, InvDt;
    FP DtRatio; ///< this step's length over the previous one's; scales the warm start
    int VelocityIterations = 0, PositionIterations = 0;
    bool WarmStarting = false;
};

/// Centre of mass and angle of a body while its island is solved.
struct Position
{
    FPVector2 Center;
    FP Angle;
};

struct Velocity
{
    FPVector2 V;
    FP W;
};

/// What the joints of an island work on. A body's place in both arrays is its index in the island.
struct SolverData
{
    TimeStep Step;
    physics::Position* Positions = nullptr;
    physics::Velocity* Velocities = nullptr;
};

} // namespace brigade::physics
