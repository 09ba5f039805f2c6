#include "battle/entities/Character.h"

namespace brigade
{

FP Character::DegreeOf(FPVector direction)
{
    // A very short vector comes out of normalising well longer than 1, which Acos would refuse.
    const FP angle = FPMath::Acos(FPMath::Clamp(direction.Z, -1, 1));
    return direction.X > 0 ? angle : 360 - angle;
}

void Character::TurnBy(FP degrees)
{
    FP angle = Angle() + degrees;
    if (angle > 360)
        angle -= 360;
    else if (angle < 0)
        angle += 360;
    SetAngle(angle);
}

} // namespace brigade
