#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// A giant ingredient. Each chef cuts off his own portion, which lands in his hands.
class StationHugeFood final : public Station
{
public:
    enum class HugeFoodState : int
    {
        FULL = 0,
        HALF = 1,
        TINY = 2,
        NOTHING = 3,
    };

    StationHugeFood() : Station(ContainerType::HugeFood) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Rebuild2() override;
    void SetMoveEvent() override;
    bool CheckWorking() const override { return !WorkingPlayers().empty(); }
    bool TryBeginWork(Player* player, bool valid) override;
    /// The chef keeps what he has cut so far.
    void StopWork(Player* player) override;
    FP CalcWorkSpeed(FP deltaTime) override;
    bool ExecuteWorkValue(FP speed) override;
    /// Serves the chefs whose portion is cut off; the others go on.
    void WorkDone() override;

    HugeFoodState CurState() const { return mLife.state; }
    /// Makes the food whole again; all progress is lost.
    void ResetHugeFood();

protected:
    bool ShowEmptyHandTips(AbstractContainer* other) override;
    bool ShowSpecialTips(AbstractContainer* other) override;

private:
    struct Cut
    {
        const Player* player;
        FP value;
    };

    Cut* FindCut(const Player* player);
    bool HasCutPortion(const Player* player);
    void SetCurState(HugeFoodState state);
    void SetMoving(bool moving);
    void OnSyncProgress(const Player* player);
    void ShowProgress(const Player* player, FP percent);
    void Dismiss(Player* player);
    void GivePortion(Player* player);
    void Shrink();
    void OnStopAllWorker();

    struct Life
    {
        HugeFoodState state = HugeFoodState::FULL;
        int outputTotal = 0; ///< portions since the last refill
        int outputStep = 0;  ///< portions since it last shrank
        int stateIndex = 0;
        bool moving = false;
    };

    Life mLife;
    std::vector<Cut> mCuts;
    std::vector<const Player*> mWorkedPlayers; ///< began and got no portion yet; outlasts a refill
};

} // namespace brigade
