#pragma once

#include "battle/map/bodies/PhysicsComponent.h"

namespace brigade
{

/// The circle of a chef or an NPC, moved by its velocity.
class PhysicsCharacterComponent final : public PhysicsComponent
{
public:
    using PhysicsComponent::PhysicsComponent;

    /// Builds the body at angle 0. Height and centre are only kept for the owner.
    void Initialize(FPVector pos, FP height, FP radius, FP mass, FPVector center);

    /// Sets the velocity to direction times speed: the one is not normalised, the other not capped.
    void Move(FPVector direction, FP speed);
    void Stop();

    FP Height() const { return mHeight; }
    FPVector Center() const { return mCenter; }
    FP Radius() const { return mRadius; }
    /// Does not resize the body.
    void SetRadius(FP radius) { mRadius = radius; }
    /// The last speed asked for, capped at MaxSpeed.
    FP Speed() const { return mSpeed; }
    void SetSpeed(FP speed) { mSpeed = FPMath::Min(speed, mMaxSpeed); }
    FP MaxSpeed() const { return mMaxSpeed; }
    void SetMaxSpeed(FP speed) { mMaxSpeed = speed; }
    /// The last direction asked for.
    FPVector MoveDirection() const { return mMoveDirection; }
    void SetMoveDirection(FPVector direction) { mMoveDirection = direction; }

private:
    FP mHeight;
    FP mRadius;
    FPVector mCenter;
    FP mSpeed;
    FP mMaxSpeed;
    FPVector mMoveDirection;
};

} // namespace brigade
