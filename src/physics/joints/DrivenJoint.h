#pragma once

#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

struct JointMotor
{
    bool isEnabled = false;
    FP speed;     ///< the target
    FP maxEffort; ///< the maximum force or torque
};

/// A joint with a motor that moves the bodies against each other.
class DrivenJoint : public AnchoredJoint
{
public:
    const JointMotor& Motor() const { return mMotor; }
    void SetMotor(const JointMotor& motor);
    /// The motor's force or torque in the last step.
    FP MotorEffort(FP invDt) const { return invDt * mMotorImpulse; }

protected:
    DrivenJoint(const AnchoredJointDef& def, const JointMotor& motor) : AnchoredJoint(def), mMotor(motor) {}

    /// Takes the row that the motor drives for this step.
    void StartMotor(const SolverData& data, const Row& row);
    void RunMotor(const SolverData& data);

    // Valid during one step.
    Row mDriven;
    FP mDrivenMass;

private:
    JointMotor mMotor;
    FP mMotorImpulse; ///< accumulated, for warm starting
};

} // namespace brigade::physics
