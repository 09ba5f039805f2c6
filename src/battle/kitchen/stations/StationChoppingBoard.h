#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// Where chefs cut food by hand. Each chops at his own pace, and their chops add up.
class StationChoppingBoard final : public Station
{
public:
    StationChoppingBoard() : Station(ContainerType::ChoppingBoard) {}

    bool CheckWorking() const override { return !WorkingPlayers().empty(); }
    bool TryBeginWork(Player* player, bool valid) override;
    void StopWork(Player* player) override;
    /// The sum of the chops that fall in this step.
    FP CalcWorkSpeed(FP deltaTime) override;
    bool ExecuteWorkValue(FP speed) override;
    void WorkDone() override;
    /// Nobody takes away what another chef is cutting.
    bool CanTakeOut(AbstractMoveable* content, bool exchange) override;

protected:
    bool ShowSpecialTips(AbstractContainer* other) override;
};

} // namespace brigade
