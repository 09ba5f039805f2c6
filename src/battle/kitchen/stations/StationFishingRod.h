#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// A rod whose lure hangs one unit to its right. After a while in a pond something bites, for a chef to pull out.
class StationFishingRod final : public Station
{
public:
    enum class FishingRodState : int
    {
        NONE = 0,
        START = 1,   ///< waits for a bite, while the lure lies in a pond
        WAITING = 2, ///< waits for a chef
        WORKING = 3, ///< the chef pulls
    };

    StationFishingRod() : Station(ContainerType::FishingRod) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void AfterInit() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    bool CanPut(AbstractMoveable*, int) override { return false; }
    bool CanExchange(AbstractMoveable*, int) override { return false; }
    bool TryBeginWork(Player* player, bool valid) override;
    void StopWork(Player* player) override;
    void WorkDone() override;

    FishingRodState FishingState() const { return mLife.state; }
    /// Whether something has bitten.
    bool AbleWork() const { return mLife.state == FishingRodState::WAITING; }
    /// How long a pull takes, in milliseconds.
    FP FishingWorkTime() const { return mLife.workTime; }
    /// How far the pull has come, in percent.
    FP PullProgress() const { return FP(100) - mLife.durationTime / mLife.workTime * 100; }
    /// The element of the pond in which the lure last lay.
    int CurElementId() const { return mLife.elementId; }
    FPVector GetFishingLuresPos() const;

protected:
    bool ShowEmptyHandTips(AbstractContainer* other) override;
    bool ShowSpecialTips(AbstractContainer* other) override;

private:
    void OnChangeState();
    bool CheckInFishpond();
    int FisherGuid() const;

    struct Life
    {
        FishingRodState state = FishingRodState::NONE;
        FP startTime;
        FP workTime;
        FP durationTime; ///< left in this state; 0 when it has no timer
        int elementId = 0;
    };

    Life mLife;
    std::vector<int> mFishponds; ///< guids
};

} // namespace brigade
