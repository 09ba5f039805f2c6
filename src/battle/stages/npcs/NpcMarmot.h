#pragma once

#include "battle/stages/npcs/Npc.h"

namespace brigade
{

/// The keeper of the bonfires: its behaviour tree walks it between the food baskets and the fires.
class NpcMarmot final : public Npc
{
public:
    using Npc::Reset;
    void Reset(const PB_MapNpc* npc) override;
    /// Finds the bonfires that its record names, once the stations exist.
    void InitBonfire();
    void Update(FP deltaTime) override;
    void Clear() override;

    /// In the order of the record.
    std::span<AbstractContainer* const> TargetBonfires() const { return mTargetBonfires; }
    void SetTargetBonfires(std::vector<AbstractContainer*> bonfires) { mTargetBonfires = std::move(bonfires); }

    /// Walks, after getting down on all fours if it stood; zero stops it at once.
    void MoveInDirection(FPVector direction) override;
    void UpdateAxisMove() override;
    void CheckPlayerMove() override;
    bool DealClick(Station* target) override;
    void DoDealClick() override;

private:
    /// What Clear resets.
    struct MarmotLife
    {
        bool isRun = false;
        FPVector waitToMove;     ///< the direction that it was last told; zero to stand
        FP putTakeAnimationTime; ///< milliseconds
        FP downAnimationTime;    ///< milliseconds
    };

    bool CanReach(const Station* station) const;
    bool Transfer(Station& station, bool valid);

    MarmotLife mMarmot;
    std::vector<AbstractContainer*> mTargetBonfires;
};

} // namespace brigade
