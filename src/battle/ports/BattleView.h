#pragma once

#include "core/Port.h"
#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// What local input asks of the presentation. The step never calls it.
class BattleView : public Port<BattleView>
{
public:
    /// A direction on the screen, turned by the camera's yaw into world space.
    virtual Vector3 CalcuCameraSpaceVector(Vector3 direction) { return direction; }

    /// The local chef's view predicts the interaction button.
    virtual void OnPredictionButtonADown() {}

    /// The local chef's view predicts the skill button.
    virtual void OnPredictionButtonBDown() {}

    /// The guid of the station that the local chef's view has selected; 0 for none.
    virtual int GetSelectedStation() { return 0; }
};

} // namespace brigade
