#pragma once

#include "physics/joints/AnchoredJoint.h"

namespace brigade::physics
{

struct JointMotor
{
    bool IsEnabled = false;
    FP Speed;     ///< that it aims at
    FP MaxEffort; ///< the force or torque that it may use for it
};

/// A joint with a motor that moves the bodies against each other.
class DrivenJoint : public AnchoredJoint
{
public:
    const JointMotor& GetMotor() const { return mMotor; }
    void SetMotor(const JointMotor& motor);
    /// What the motor used in the last step.
    FP GetMotorEffort(FP invDt) const { return invDt * mMotorImpulse; }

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
    FP mMotorImpulse; ///< kept for the next step
};

} // namespace brigade::physics
