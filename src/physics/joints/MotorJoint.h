#pragma once

#include "physics/joints/YieldingJoint.h"

namespace brigade::physics
{

struct MotorJointDef : JointDef
{
    MotorJointDef() : JointDef(JointType::MotorJoint) {}

    /// Holds the bodies as they stand now.
    void Initialize(Body& bodyA, Body& bodyB);

    FPVector2 LinearOffset; ///< where body B belongs, in the frame of body A
    FP AngularOffset;       ///< of body B less that of body A, in radians
    FP MaxForce = 1, MaxTorque = 1;
    FP CorrectionFactor = FP::EN1 * 3; ///< the fraction of the error that one step corrects
};

/// Drives body B to a position and an angle relative to body A.
class MotorJoint final : public YieldingJoint
{
public:
    explicit MotorJoint(const MotorJointDef& def)
        : YieldingJoint(def, def.LinearOffset, {}, def.MaxForce, def.MaxTorque, def.CorrectionFactor, def.AngularOffset)
    {
    }

    void SetOffsets(FPVector2 linear, FP angular);
};

} // namespace brigade::physics
