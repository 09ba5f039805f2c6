#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// Waters its flowerpots for a while once chefs, of any team, have cranked it long enough. Its working state tells
/// the phase: Working while it is cranked, Complete while it sprays.
class StationSpray final : public Station
{
public:
    StationSpray() : Station(ContainerType::Spray) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void AfterInit() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    bool ChangeWorkingState(KitchenUtensilState state) override;
    bool CheckWorking() const override { return !WorkingPlayers().empty(); }
    bool CanPut(AbstractMoveable*, int) override { return false; }
    bool CanExchange(AbstractMoveable*, int) override { return false; }
    bool TryBeginWork(Player* player, bool valid) override;
    /// The next chef goes on where this one stopped.
    void StopWork(Player* player) override;
    void WorkDone() override;

    /// The guids of the pots that it waters.
    std::span<const int> FlowerpotList() const { return mFlowerpotList; }

    /// How far the cranking has come, in percent.
    FP RollingProgress() const { return mDurationTime / mRollingTime * 100; }

private:
    /// Whether the phase ends in this step.
    bool Elapse(FP deltaTime, FP phaseLength);
    void SetWatering(bool watering);

    FP mRollingTime;
    FP mSprayingTime;
    FP mDurationTime; ///< spent in the current phase
    std::vector<int> mFlowerpotList;
};

} // namespace brigade
