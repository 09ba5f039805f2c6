#pragma once

#include "physics/common/Transform.h"

namespace brigade::physics
{

/// The way of a body's centre of mass and angle through one step.
struct Sweep
{
    FPVector2 LocalCenter; ///< the centre of mass in the body's frame
    FPVector2 C0, C;       ///< the centre at the start and at the end
    FP A0, A;              ///< the angle in radians at the start and at the end
    FP Alpha0;             ///< the part of the step that lies before C0 and A0

    /// Where the body is at a time between the start (0) and the end (1).
    Transform GetTransform(FP beta) const;
    /// Moves the start on to this part of the whole step.
    void Advance(FP alpha);
    /// Takes whole turns off both angles.
    void Normalize();
};

} // namespace brigade::physics
