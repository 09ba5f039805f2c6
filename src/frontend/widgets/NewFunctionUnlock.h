#pragma once

#include "framework/ui/TweenUtil.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/scene/Fields.h"
#include "platform/ui/controls/Button.h"

#include <functional>

namespace brigade
{

/// Flies the icon of a newly unlocked function to its button, and reveals that.
class NewFunctionUnlock : public Component
{
public:
    float BeforeMoveTime = 1, MoveTime = 1, AfterMoveTime = 1; ///< in seconds

    /// Starts from the origin of its parent, and calls when all three times are over.
    void Set(Button* target, std::function<void()> cb)
    {
        GetTransform().SetLocalPosition({});
        StartRoutine(Fly(target, std::move(cb)));
    }

protected:
    void Describe(Fields& fields) override
    {
        fields("BeforeMoveTime", BeforeMoveTime);
        fields("MoveTime", MoveTime);
        fields("AfterMoveTime", AfterMoveTime);
    }

private:
    Routine<> Fly(Handle<Button> target, std::function<void()> callBack)
    {
        co_await WaitSeconds(BeforeMoveTime);
        if (target)
            mTargetPosition = target->GetTransform().Position();
        TweenUtil::PosMoveToTarget(GetTransform(), MoveTime, mTargetPosition, {}, false);
        co_await WaitSeconds(MoveTime);
        if (target)
            LuaUtils::SetCanvasGroupAlpha(&target->GetTransform(), 1);
        co_await WaitSeconds(AfterMoveTime);
        if (callBack)
            callBack();
    }

    Vector3 mTargetPosition;
};

} // namespace brigade
