#pragma once

#include "core/Clock.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Spins the object in its own space for a while after it is enabled, and turns it back when it is disabled.
class UEff_RotationAround final : public Component
{
public:
    Vector3 mRotationVector{0, 0, 1}; ///< degrees a second
    float mLifeTime = 1;              ///< seconds; 0 for ever

protected:
    void Describe(Fields& fields) override
    {
        fields("mRotationVector", mRotationVector);
        fields("mLifeTime", mLifeTime);
    }

    void OnEnable() override
    {
        mCurrentTime = 0;
        mRotation = GetTransform().LocalRotation();
    }

    void OnDisable() override { GetTransform().SetLocalRotation(mRotation); }

    void Update() override
    {
        if (mCurrentTime >= mLifeTime && mLifeTime >= 0.0001F)
            return;
        mCurrentTime += Clock::DeltaTime();
        const Quaternion turn = FromEuler(mRotationVector * Clock::DeltaTime());
        GetTransform().SetLocalRotation(Normalized(GetTransform().LocalRotation() * turn));
    }

private:
    float mCurrentTime = 0;
    Quaternion mRotation;
};

} // namespace brigade
