#pragma once

#include "battle/ports/BattleView.h"

namespace brigade
{

/// The real side of BattleView: answers local input from the camera and the local chef's view.
class BattleViewBridge final : public BattleView
{
public:
    Vector3 CalcuCameraSpaceVector(Vector3 direction) override;
    void OnPredictionButtonADown() override;
    void OnPredictionButtonBDown() override;
    int GetSelectedStation() override;
};

} // namespace brigade
