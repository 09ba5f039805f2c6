#pragma once

#include "battle/kitchen/stations/StationFlowerpot.h"

namespace brigade
{

/// A flowerpot that wilts without water, and loses its ripe ingredient then.
class StationDeciduousFlowerpot final : public StationFlowerpot
{
public:
    StationDeciduousFlowerpot() : StationFlowerpot(ContainerType::DeciduousFlowerpot) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Update(FP deltaTime) override;

    void StartWatering() { mIsWatering = true; }
    void StopWatering() { mIsWatering = false; }

protected:
    void ChangeFlowerState(FlowerpotState state) override;

private:
    void DrawThirst();

    struct Thirst
    {
        FP dryTime;
        FP needDryTime;  ///< until it wilts
        FP wateringTime; ///< adds up over several sprays
        FP needWateringTime;
    };

    Thirst mThirst;
    bool mIsWatering = false;
};

} // namespace brigade
