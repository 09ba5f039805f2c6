#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

class UtensilPlate;

/// Washes dirty plates by itself, one after the other. They become its contents only once they are clean.
class StationAutoSink final : public Station
{
public:
    StationAutoSink() : Station(ContainerType::Sink) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Rebuild2() override;
    bool CheckMultiContainer() const override { return !HasFilledContainerOnTop(); }
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void TakeContent(AbstractMoveable* content, int handler) override;
    void ClearContent() override;

    /// A chef may stand at the sink while it washes; that makes it no faster.
    bool TryBeginWork(Player* player, bool valid) override;
    void StopWork(Player* player) override;
    bool CheckCanWork() const override { return !mDirtyPlates.empty(); }
    FP CalcWorkSpeed(FP deltaTime) override;
    bool ExecuteWorkValue(FP speed) override;
    void WorkDone() override;

    /// The guids of the plates that wait, newest first; the last is being washed.
    std::span<const int> DirtyPlates() const { return mDirtyPlates; }

private:
    void Receive(UtensilPlate* plate, int handler);

    std::vector<int> mDirtyPlates;
    FP mLimitWash; ///< the washing that one plate needs
    FP mValueWash;
};

} // namespace brigade
