#pragma once

#include "battle/kitchen/ConveyAction.h"
#include "battle/kitchen/Countdowns.h"
#include "battle/kitchen/Station.h"

namespace brigade
{

/// Swallows anything, from any team. What a belt brings first slides to the centre, and can be saved until then.
class StationBin final : public Station
{
public:
    StationBin() : Station(ContainerType::Bin, InteractiveAuthority::All) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;
    bool CheckMultiContainer() const override { return true; }
    bool CanTakeOut(AbstractMoveable* content, bool exchange) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void PutMoveContent(AbstractMoveable* content, int handler) override;
    void TakeContent(AbstractMoveable* content, int handler) override;
    void ShowTips(AbstractContainer* other) override;

private:
    void OnMoveFinishedHandle(AbstractMoveable* content);

    ConveyAction mConveyAction;
    Countdowns mDropping;
};

} // namespace brigade
