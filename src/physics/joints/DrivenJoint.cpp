/*
 * Drives one row towards a target speed with limited effort. StartMotor must precede RunMotor in
 * each step, as it stores the row and its mass.
 */
#include "physics/joints/DrivenJoint.h"

namespace brigade::physics
{

void DrivenJoint::SetMotor(const JointMotor& motor)
{
    mMotor = motor;
    WakeBodies();
}

void DrivenJoint::StartMotor(const SolverData& data, const Row& row)
{
    mDriven = row;
    mDrivenMass = row.EffectiveMass();
    mMotorImpulse *= mMotor.isEnabled ? WarmStartFactor(data) : FP::Zero;
    row.ApplyImpulse(data, mMotorImpulse);
}

void DrivenJoint::RunMotor(const SolverData& data)
{
    if (!mMotor.isEnabled)
        return;
    const FP maxImpulse = data.Step.Dt * mMotor.maxEffort;
    const FP impulse = mMotorImpulse + mDrivenMass * (mMotor.speed - mDriven.RelativeVelocity(data));
    // The limit applies to the step's total, not to each iteration: a step of 0.5 and an effort of
    // 10 allow -5 to 5.
    mDriven.SetAccumulatedImpulse(data, mMotorImpulse, FPMath::Clamp(impulse, -maxImpulse, maxImpulse));
}

} // namespace brigade::physics
