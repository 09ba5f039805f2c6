#pragma once

#include "physics/common/Transform.h"

namespace brigade::physics
{

/// The motion of a body's centre of mass and angle during one step, for continuous collision detection.
struct Sweep
{
    FPVector2 LocalCenter; ///< the centre of mass in the body's frame
    FPVector2 C0, C;       ///< the centre at the start and at the end
    FP A0, A;              ///< the angle in radians at the start and at the end
    FP Alpha0;             ///< the fraction of the step at which C0 and A0 hold

    /// The interpolated transform between the start (0) and the end (1).
    Transform GetTransform(FP beta) const;
    /// Advances the start to this fraction of the whole step.
    void Advance(FP alpha);
    /// Takes whole turns off both angles.
    void Normalize();
};

} // namespace brigade::physics
