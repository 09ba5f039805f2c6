#pragma once

#include "battle/stages/items/ItemMove.h"

namespace brigade
{

class StationHugeFood;

/// A moving item that refills its huge foods every few stops.
class ItemTrain final : public ItemMove
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    /// Finds its huge foods and listens to its mover.
    void AfterInit() override;
    void Rebuild() override { Announce(ItemType::Train); }
    void Rebuild2() override;
    void Clear() override;

    /// Null when the map has none for it.
    const PB_MapTrain* PbTrain() const { return mTrain.record; }

    /// Each counts once, however often the mover repeats it.
    void MovingAction() override;
    void StopAction() override;

private:
    /// What Clear resets.
    struct TrainLife
    {
        const PB_MapTrain* record = nullptr;
        int stopTimes = 0;
        bool hasStopped = false;
    };

    TrainLife mTrain;
    std::vector<StationHugeFood*> mHugeFoods;
};

} // namespace brigade
