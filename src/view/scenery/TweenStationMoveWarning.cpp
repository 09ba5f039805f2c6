/*
 * Moves, turns and scales a model part along curves while a warning lasts. A warning of the
 * matching type saves the rest pose and books a delayed Rest; Update then poses the part each
 * frame until Rest puts the saved pose back. Components on the same object share its transform, so
 * one ends the shake of the other type before it saves the pose.
 */
#include "view/scenery/TweenStationMoveWarning.h"

#include "core/Clock.h"
#include "platform/scene/Transform.h"
#include "view/base/BattleDelays.h"
#include "view/scenery/TweenAnimCurveAsset.h"

#include <utility>

namespace brigade
{

void TweenStationMoveWarning::Describe(Fields& fields)
{
    fields("mStepType", mStepType, {"Start", "End"});
    fields("AnimData", AnimData);
}

void TweenStationMoveWarning::OnStationMoveWarning(int stepType, int warningTime)
{
    if (stepType != static_cast<int>(mStepType))
        return;

    // In the middle of a shake, also of the other type, the pose is no rest pose.
    for (TweenStationMoveWarning* const sibling : Object().GetComponents<TweenStationMoveWarning>())
        if (sibling->mStepType != mStepType)
            sibling->Rest();
    // A repeated warning during a shake keeps the saved pose and the running time; saving again
    // would make a shaken pose the rest pose.
    if (!std::exchange(mBegin, true))
    {
        mInitPos = GetTransform().LocalPosition();
        mInitEuler = GetTransform().LocalEulerAngles();
        mInitScale = GetTransform().LocalScale();
    }
    BattleDelays::Instance()->Add(*this, warningTime, [this] { Rest(); });
}

void TweenStationMoveWarning::Rest()
{
    // With no shake running, the saved pose may be outdated or never set, and must not be written
    // to the transform.
    if (!std::exchange(mBegin, false))
        return;

    mBeginTime = 0;
    GetTransform().SetLocalPosition(mInitPos);
    GetTransform().SetLocalEulerAngles(mInitEuler);
    GetTransform().SetLocalScale(mInitScale);
}

void TweenStationMoveWarning::Update()
{
    if (!mBegin || !AnimData)
        return;
    mBeginTime += Clock::DeltaTime();
    const TweenAnimCurveAsset& shake = *AnimData;
    const auto at = [this](const AnimationCurve& curve) { return curve.Evaluate(mBeginTime); };
    // Each frame starts from the saved pose, so offsets do not add up: with a rest x of 2 and a
    // curve value of 0.1, x is 2.1 however many frames pass.
    GetTransform().SetLocalScale(mInitScale * at(shake.ScaleCurve));
    GetTransform().SetLocalPosition(
        mInitPos + Vector3{at(shake.PositionXCurve), at(shake.PositionYCurve), at(shake.PositionZCurve)});
    GetTransform().SetLocalEulerAngles(
        mInitEuler + Vector3{at(shake.RotationXCurve), at(shake.RotationYCurve), at(shake.RotationZCurve)});
}

} // namespace brigade
