#pragma once

#include "battle/map/movers/MoveTypes.h"
#include "platform/scene/Component.h"
#include "platform/scene/VectorMath.h"

#include <memory>

namespace brigade
{

struct TweenAnimCurveAsset;

/// Shakes a part of a moving station's model while its mover warns of a start or of an end.
class TweenStationMoveWarning final : public Component
{
public:
    /// Shakes for so many milliseconds of battle time, when the warning is of its own type.
    void OnStationMoveWarning(int stepType, int warningTime);
    /// Ends a shake that is running.
    void Rest();
    void SetAnimDataData(std::shared_ptr<TweenAnimCurveAsset> data) { AnimData = std::move(data); }

protected:
    void Describe(Fields& fields) override;
    void Update() override;

private:
    MoveSystemStepType mStepType = MoveSystemStepType::Start;
    std::shared_ptr<TweenAnimCurveAsset> AnimData;
    bool mBegin = false;
    float mBeginTime = 0; ///< seconds since the warning
    Vector3 mInitPos;
    Vector3 mInitScale;
    Vector3 mInitEuler;
};

} // namespace brigade
