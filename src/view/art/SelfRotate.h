#pragma once

#include "core/Clock.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Spins the object, and can keep it from following its parent.
class SelfRotate final : public Component
{
public:
    bool RotateWithParent = true; ///< without it, the object keeps its first orientation in the world and does not spin
    bool MoveWithParent = true;
    float Xspeed = 0, Yspeed = 0, Zspeed = 0; ///< degrees a second

protected:
    void Describe(Fields& fields) override
    {
        fields("RotateWithParent", RotateWithParent);
        fields("MoveWithParent", MoveWithParent);
        fields("Xspeed", Xspeed);
        fields("Yspeed", Yspeed);
        fields("Zspeed", Zspeed);
    }

    void Awake() override
    {
        _beginPos = GetTransform().Position();
        _beginEuler = GetTransform().EulerAngles();
        mLocalEuler = GetTransform().LocalEulerAngles();
        Update();
    }

    void Update() override
    {
        const Vector3 turn = Vector3{Xspeed, Yspeed, Zspeed} * Clock::DeltaTime();
        mLocalEuler = mLocalEuler + turn;
        if (RotateWithParent)
            GetTransform().SetLocalEulerAngles(mLocalEuler);
        else
            GetTransform().SetEulerAngles(_beginEuler + turn);
        if (!MoveWithParent)
            GetTransform().SetPosition(_beginPos);
    }

private:
    Vector3 _beginPos;
    Vector3 _beginEuler;
    Vector3 mLocalEuler; ///< kept here: angles read back from a rotation fold at 90 degrees about x
};

} // namespace brigade
