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
    mDrivenMass = row.Mass();
    mMotorImpulse *= mMotor.IsEnabled ? WarmStart(data) : FP::Zero;
    row.Push(data, mMotorImpulse);
}

void DrivenJoint::RunMotor(const SolverData& data)
{
    if (!mMotor.IsEnabled)
        return;
    const FP strongest = data.Step.Dt * mMotor.MaxEffort;
    const FP impulse = mMotorImpulse + mDrivenMass * (mMotor.Speed - mDriven.Speed(data));
    mDriven.PushTo(data, mMotorImpulse, FPMath::Clamp(impulse, -strongest, strongest));
}

} // namespace brigade::physics
